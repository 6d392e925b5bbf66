import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

const HOME = '/pages/home/index_new'
const COURSES = '/pages/new_class/index'
const CALM = 2500

test('code that a lost line kept from coming ahead of time comes with the tap', async () => {
  let lineHolds = true
  let lost = 0
  const phone = await site.open(HOME, {
    as: CLIENT,
    warmsUp: true,
    before: page =>
      page.route('**/assets/*', route =>
        lineHolds || !route.request().url().endsWith('.js') ? route.continue() : route.abort(),
      ),
  })
  phone.page.on('requestfailed', () => lost++)
  lineHolds = false
  await expect.poll(() => lost).toBeGreaterThan(0)
  await phone.page.waitForTimeout(CALM)
  lineHolds = true
  await phone.page.locator('.page.top nav').getByText('课程').tap()
  await phone.reaches(COURSES)
  await phone.settle()
  expect(await phone.text()).not.toContain('网络连接失败')
})

test('a phone that saves data fetches nothing ahead of its taps', async () => {
  const phone = await site.open(HOME, { as: CLIENT })
  const asked: string[] = []
  phone.page.on('request', request => asked.push(request.url()))
  await phone.page.waitForTimeout(CALM)
  expect(asked.filter(url => url.includes('/assets/'))).toEqual([])
})

test("the live home fetches a room's code ahead", async () => {
  const files: string[] = []
  const phone = await site.open('/pages/live_broadcast/index/index', {
    as: CLIENT,
    warmsUp: true,
    before: page => page.on('request', request => files.push(...(/\/assets\/.+/.exec(request.url()) ?? []))),
  })
  await phone.page.waitForFunction(() => ['rooms', 'warm'].every(name => performance.getEntriesByName(name).length))
  files.length = 0
  await phone.page.evaluate(() => (location.hash = '/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102'))
  await phone.sees('进入直播间')
  await phone.settle()
  expect(files).toEqual([])
})
