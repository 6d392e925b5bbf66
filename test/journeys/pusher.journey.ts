import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, type Phone, site } from './site'
import { arrived, hasHeard, openConnections, openDevices, withDevices } from './talking'

const ROOM = 'roomId=LiveRoom10000003'
const PUSHER = `/pages/live_broadcast/livePusher/livePusher?type=2&${ROOM}&flowNumber=f3&definition=4`
const PLAYER = `/pages/live_broadcast/livePlayer/livePlayer?${ROOM}`

/** From 0 to 255. The fake camera's picture is green, with next to no blue in it. */
const blueness = ({ page }: Phone) =>
  page.locator('video').evaluate((video: HTMLVideoElement) => {
    const brush = new OffscreenCanvas(1, 1).getContext('2d')!
    brush.drawImage(video, 0, 0, 1, 1)
    return brush.getImageData(0, 0, 1, 1).data[2]!
  })

test("an anchor's picture and sound reach a viewer, with the filter, and the end frees everything", async () => {
  const anchor = await site.open(PUSHER, { as: ANCHOR, before: withDevices })
  for (const control of ['开始视频直播', '确定']) await anchor.tap(control)
  await expect.poll(() => anchor.requests('begin_to_show').length).toBe(1)
  const viewer = await site.open(PLAYER, { as: CLIENT, before: withDevices })
  await expect.poll(async () => (await arrived(viewer)).frames).toBeGreaterThan(5)
  await expect.poll(() => hasHeard(viewer)).toBe(true)

  const plain = await blueness(viewer)
  for (const control of ['美化', '滤镜', '蓝调']) await anchor.tap(control)
  await expect.poll(() => blueness(viewer)).toBeGreaterThan(plain + 40)

  await anchor.page.keyboard.press('Escape')
  await anchor.tap('退出')
  await Promise.all([viewer.reaches('/pages/live_broadcast/End-of-live/End-of-live'), anchor.tap('结束直播')])
  for (const phone of [anchor, viewer]) expect([await openDevices(phone), await openConnections(phone)]).toEqual([[], 0])
})
