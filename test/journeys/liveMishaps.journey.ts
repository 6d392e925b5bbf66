import { expect, test } from 'vitest'
import { atDesk } from './desk'
import { ANCHOR, CLIENT, COUNSELLOR, site } from './site'
import { hasHeard, hears, movingPictures, openConnections, openDevices, withDevices } from './talking'

const AT_DESK = '/pages/live_broadcast/pc_livePlayer/app_beginshow?roomId=60010007&member_id=0&appointment_id=9707&HostID=3'
const NEWS = '/pages/live_broadcast/LiveNews/LiveNews?roomId=LiveRoom10000003&member_id=3'
const PUSHER = '/pages/live_broadcast/livePusher/livePusher?type=2&roomId=LiveRoom10000003&flowNumber=f3'
const PLAYER = '/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000003&member_id=3'
const CALL = '/pages/rtc/trtcCalling/trtcCalling?type=1&userId=2&callType=2&sn=Q2026000301&isType=2'

test("who comes late sees the anchor's slide, and a guest can hang up while the anchor's page loads anew", async () => {
  const anchor = await atDesk()
  for (const control of ['开始直播', '确定', '画板', '下一页']) await anchor.tap(control)
  const viewer = await site.open(AT_DESK, { as: CLIENT, before: withDevices })
  await viewer.tap('课件')
  await viewer.sees('2 / 3')
  await anchor.tap('取消使用睡眠卫生.pdf')
  await viewer.sees('1 / 2')

  await viewer.tap('聊天')
  await viewer.tap('连麦')
  for (const control of ['连麦排队', '接听']) await anchor.tap(control)
  await expect.poll(() => openDevices(viewer)).toEqual(['audio'])
  await anchor.page.reload()
  await anchor.sees('直播还在进行')
  await viewer.tap('林晓')
  await viewer.tap('断开连线')
  expect(await openDevices(viewer)).toEqual([])
  await anchor.tap('继续直播')
  await expect.poll(() => movingPictures(viewer)).toBe(1)
})

test('a recording that was bought stays open, behind a password and out of the list', async () => {
  const buyer = await site.open(NEWS, { as: CLIENT })
  for (const control of ['查看回放', '立即付款', '确认支付']) await buyer.tap(control, control === '查看回放' ? 2 : undefined)
  await buyer.sees('已支付')
  const anchor = await site.open(NEWS, { as: ANCHOR })
  await anchor.tap('设置密码', 2)
  await anchor.type('请输入密码', '135790')
  await anchor.tap('确定')
  await anchor.tap('向他人显示', 2)
  await anchor.sees('已购买的人仍可观看')
  await buyer.page.reload()
  await buyer.tap('查看回放', 2)
  await buyer.sees('直播回放 1')
})

test('a live that nobody announced leaves the next one its day, and is silent while its viewer takes a call', async () => {
  const anchor = await site.open(PUSHER, { as: ANCHOR, before: withDevices })
  await anchor.type('请输入直播间标题', '随便聊聊')
  for (const control of ['开始视频直播', '确定']) await anchor.tap(control)
  await expect.poll(() => anchor.requests('begin_to_show').length).toBe(1)
  await (await site.open(NEWS, { as: CLIENT })).sees('睡前十五分钟')

  const viewer = await site.open(PLAYER, { as: COUNSELLOR, before: withDevices })
  await expect.poll(() => hasHeard(viewer)).toBe(true)
  const caller = await site.open(CALL, { as: CLIENT, before: withDevices })
  await caller.tap('确定')
  await viewer.tap('接听')
  await expect.poll(() => hasHeard(caller)).toBe(true)
  expect(await openConnections(viewer)).toBe(1)
  await caller.tap('挂断')
  // The order of the call shows first.
  await viewer.reaches('/pages/Questionnaire/TaskCenter/TaskCenter')
  await viewer.page.goBack()
  await expect.poll(() => movingPictures(viewer)).toBe(1)
  expect(await hears(viewer)).toBe(true)
})
