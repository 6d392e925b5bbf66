import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, site } from './site'
import { withDevices } from './talking'

const ROOM = 'roomId=LiveRoom10000003'

test("an anchor's flash sale reaches a viewer, who buys at its price; taking it off the shelf takes its card away", async () => {
  const anchor = await site.open(`/pages/live_broadcast/livePusher/livePusher?type=2&${ROOM}&flowNumber=f3`, {
    as: ANCHOR,
    before: withDevices,
  })
  for (const control of ['开始视频直播', '确定']) await anchor.tap(control)
  await expect.poll(() => anchor.requests('begin_to_show').length).toBe(1)
  const viewer = await site.open(`/pages/live_broadcast/livePlayer/livePlayer?${ROOM}`, { as: CLIENT })
  await viewer.sees('进入直播间')

  await anchor.tap('商品')
  await anchor.tap('秒杀设置', 0)
  await anchor.type('请输入秒杀价格', '9.9')
  await anchor.type('请输入秒杀数量', '5')
  await anchor.type('请输入秒杀时间（分钟）', '10')
  await anchor.tap('发布')

  await viewer.sees('秒杀课程')
  for (const control of ['抢', '立即下单']) await viewer.tap(control)
  expect(await viewer.page.locator('[data-order]').innerText()).toBe('¥9.90')
  await viewer.tap('立即支付')
  await Promise.all([viewer.sees('支付成功'), viewer.tap('确认支付')])

  await anchor.tap('下架', 0)
  await viewer.find('秒杀课程').waitFor({ state: 'detached' })
})
