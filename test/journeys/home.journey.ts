import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

const HOME = '/pages/home/index_new'

test('pulling the home tab down asks only for its icons', async () => {
  const phone = await site.open(HOME, { as: CLIENT })
  await phone.sees('大家都在看')
  await phone.settle()
  const before = phone.requests('').length
  await phone.swipe([100, 200], [100, 520])
  await expect
    .poll(() =>
      phone
        .requests('')
        .slice(before)
        .map(({ fields }) => fields.column_type),
    )
    .toEqual(['1', '2'])
})

test('a banner takes a tap right after a swipe', async () => {
  const phone = await site.open(HOME)
  await phone.sees('活动预览')
  const finger = await phone.page.context().newCDPSession(phone.page)
  // With their own times the touches are a flick, however busy the machine is.
  const start = Date.now() / 1000
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ms: number, x?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, timestamp: start + ms / 1000, touchPoints: x ? [{ x, y: 300 }] : [] })
  await touch('touchStart', 0, 320)
  for (let step = 1; step <= 10; step++) await touch('touchMove', step * 10, 320 - step * 15)
  await touch('touchEnd', 105)
  await touch('touchStart', 200, 60)
  await touch('touchEnd', 250)
  await expect.poll(phone.route).not.toBe(HOME)
})

test('once 我的 has been opened, a restart brings the running lives, then the advert', async () => {
  const phone = await site.open(HOME, { as: CLIENT })
  await phone.tap('我的')
  await expect.poll(() => phone.stored('page_Setup')).toBe(1)
  await phone.tap('首页')
  await phone.page.reload()
  await phone.sees('今晚好好睡')
  await phone.tap('关闭')
  await phone.tap('查看活动')
  await phone.reaches('/pages/home/item_y')
})

test('on iOS the consent comes first; after the daily sign-in its banner is gone', async () => {
  const phone = await site.open(HOME, { as: CLIENT, search: { device: 'ios' } })
  await phone.sees('《隐私权政策》')
  expect(await phone.find('我的').count()).toBe(0)
  await phone.tap('同意并继续')
  await phone.find('我的').first().waitFor()

  await phone.tap('去签到')
  await phone.tap('签')
  await phone.find('已签到').last().waitFor()
  await phone.page.locator('.popup').waitFor({ state: 'detached' })
  await phone.tap('返回')
  await phone.reaches(HOME)
  await phone.find('去签到').waitFor({ state: 'detached' })
})
