import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'
import { withDevices } from './talking'

const HOME = '/pages/live_broadcast/index/index'
/** The show that the anchor has scheduled. */
const TITLE = '睡前十五分钟'

async function goOnAir(...controls: string[]) {
  const anchor = await site.open(HOME, { as: ANCHOR, before: withDevices })
  for (const control of controls) await anchor.tap(control)
  return anchor
}

test('a show that is begun on the live home is watched from there, resumed after a crash, and kept when it has ended', async () => {
  const client = await site.open(HOME, { as: CLIENT, before: withDevices })
  const crashed = await goOnAir('开播', '普通直播', '确定', '开始视频直播')
  await crashed.page.getByRole('radio', { name: TITLE }).tap()
  await crashed.tap('确定')
  await expect.poll(() => crashed.requests('begin_to_show').length).toBe(1)
  await client.swipe([180, 300], [180, 620])
  await client.tap(TITLE)
  await client.reaches('/pages/live_broadcast/livePlayer/livePlayer')

  await crashed.page.close()
  const anchor = await goOnAir('开播', '继续直播', '继续直播')
  await expect.poll(() => anchor.requests('begin_to_show').length).toBe(1)
  await client.page.goBack()
  await client.reaches(HOME)
  await client.sees('在线人数')

  await anchor.page.keyboard.press('Escape')
  await anchor.tap('退出')
  await anchor.tap('结束直播')
  // The open list has read itself anew.
  await expect.poll(() => client.find(TITLE).count()).toBe(0)

  const records = await site.open('/pages/live_broadcast/LiveNews/LiveNews?roomId=LiveRoom10000003&member_id=3', { as: ANCHOR })
  await records.tap(TITLE)
  await records.tap('观看记录')
  expect(await records.text()).toMatch(/林晓\s*直播/)
})
