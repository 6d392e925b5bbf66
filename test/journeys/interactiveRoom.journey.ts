import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { hears, movingPictures, openDevices, withDevices } from './talking'

const ROOM = '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom?roomId=LiveRoom10000002'
const WEB_PAGE = '/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom?member_id=2'
const RECORD = encodeURIComponent(JSON.stringify({ title: '今晚聊聊', backcloth: '/static/avatar.svg' }))

test('a viewer watches an interactive show, joins in from a seat, and sees it end', async () => {
  const anchor = await site.open(`${ROOM}&type=3&data=${RECORD}`, { as: COUNSELLOR, before: withDevices })
  await anchor.tap('开始视频直播')
  await anchor.sees('关闭直播')
  await (await site.open(WEB_PAGE)).sees('直播标题：今晚聊聊')

  const viewer = await site.open(`${ROOM}&type=2&member_id=2`, { as: CLIENT, before: withDevices })
  await expect.poll(() => movingPictures(viewer)).toBe(1)
  expect(await openDevices(viewer)).toEqual([])

  // Both pages drop signals at first. The anchor's stops doing so before it reports its figures, the viewer's within 5 s.
  await expect.poll(() => anchor.requests('updateRoomData').length).toBeGreaterThan(0)
  await viewer.page.waitForTimeout(5000)
  for (const control of ['连麦', '确定']) await viewer.tap(control)
  await anchor.tap('观众连麦')
  await anchor.tap('接受')
  for (const phone of [anchor, viewer]) await expect.poll(() => movingPictures(phone)).toBe(2)
  await expect.poll(() => hears(anchor)).toBe(true)

  await anchor.tap('关闭直播')
  await anchor.tap('结束直播')
  for (const phone of [anchor, viewer]) await expect.poll(() => openDevices(phone)).toEqual([])
  await (await site.open(WEB_PAGE)).sees('直播已结束')
})
