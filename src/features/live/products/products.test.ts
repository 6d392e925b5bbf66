import { memberByMobile, recordOf, tokenOf } from '@server/world/account/members'
import { scheduledLive } from '@server/world/live/appointments'
import { beginShow, closeShow, letIn, liveProducts, roomOf, roomOfLive } from '@server/world/live/lives'
import { daysAgo, SEEDS_FROM } from '@server/world/state'
import { ANCHOR, type App, CLIENT, NOW, startApp } from '@test/app'
import { ask } from '@test/asking'
import { anchorOnAir } from '@test/live'
import { checkOut, typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { setTokenStorage, setUserInfo } from '@/core/session'
import { beginOrScheduleShow } from '@/features/live/show/api'
import { storage } from '@/platform/storage'
import { freeTypeOf, offerOf } from './states'

const DETAIL = '/pages/live/liveDetail/index'
const PLAYER = '/pages/live/liveDetail/livePlay'
const [PAID, FREE, OFFERED, SOON] = [2, 3, SEEDS_FROM.live + 1, SEEDS_FROM.live + 4]
const SCHEDULED = SEEDS_FROM.live + 104
const [BROWSER_FREE, BROWSER_PAID] = [SEEDS_FROM.live + 107, SEEDS_FROM.live + 108]

test.for([
  [1, 2, false, 'watch'],
  ['1', 0, true, 'watch'],
  [2, 1, false, 'sign in'],
  [2, '1', true, 'watch'],
  ['2', 2, true, 'buy'],
  [2, 0, true, undefined],
  [0, 1, true, 'over'],
] as const)('free_type %s and is_buy %s offer a member (%s) to %s', ([free_type, is_buy, isMember, offer]) => {
  expect(offerOf({ free_type, is_buy }, isMember)).toBe(offer)
})

const now = Math.floor(Date.now() / 1000)
test.for([
  [{ free_type: 1, is_buy: 2 }, false, 1],
  [{ free_type: 2, is_buy: 1, free_end_time: now + 60 }, false, 2],
  [{ free_type: 2, is_buy: 2, free_end_time: 0, hdv_id: 7 }, true, 1],
  [{ free_type: 2, is_buy: 2, free_end_time: 0, hdv_id: 7 }, false, 2],
  [{ free_type: 2, is_buy: 2, free_end_time: 0 }, true, 2],
  [{ free_type: 2, is_buy: 2, free_end_time: now + 60, hdv_id: 7 }, false, 1],
  [{ free_type: 2, is_buy: 2, free_end_time: now - 60, hdv_id: 7 }, true, 2],
] as const)('terms %j for a guest (%s) give %i', async ([terms, guest, expected]) => {
  expect(await freeTypeOf(terms, async () => guest)).toBe(expected)
})

async function purchase(app: App) {
  await app.tap('购买直播')
  await checkOut(app)
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
}

test('after another live, a bought one plays, and it is bought once', async () => {
  const app = await startApp(DETAIL, { open_id: FREE }, { as: CLIENT })
  await app.tap('观看直播')
  const first = storage.get('live_url')
  expect(app.all('iframe')[0]?.getAttribute('src')).toBe(first)

  await app.open(DETAIL, { open_id: PAID })
  await purchase(app)
  expect([app.toast(), app.text().includes('购买直播')]).toEqual(['支付成功', false])
  await app.tap('我已阅读并同意')
  await app.tap('观看直播')
  expect([app.toast(), app.route()]).toEqual(['请先同意协议后再进行观看!', DETAIL])
  await app.tap('我已阅读并同意')
  await app.tap('观看直播')
  expect(app.route()).toBe(PLAYER)
  expect(storage.get('live_url')).not.toBe(first)
  expect(app.all('iframe')[0]?.getAttribute('src')).toBe(storage.get('live_url'))
})

test('the page follows a login', async () => {
  const app = await startApp(DETAIL, { open_id: PAID })
  await app.tap('去登录')
  const member = memberByMobile(CLIENT)!
  setTokenStorage(tokenOf(member))
  setUserInfo(recordOf(member))
  await app.back()
  expect([app.route(), app.text()]).toEqual([DETAIL, expect.stringContaining('购买直播')])
})

test('a visitor reads of a free live, and is asked to sign in for it', async () => {
  const app = await startApp(DETAIL, { open_id: FREE })
  await app.tap('观看直播')
  expect(app.toast()).toBe('请登录后观看!')
  await app.wait(600)
  expect(app.route()).toBe('/pages/login/new_login/login')
})

test.for([
  ['确定', PLAYER, '观看直播'],
  ['取消', DETAIL, '确认订单'],
])('an offer that is answered with %s leads to %s', async ([answer, route, text]) => {
  const app = await startApp(DETAIL, { open_id: OFFERED }, { as: CLIENT })
  await app.tap('购买直播')
  await app.tap(answer!)
  expect(app.route()).toBe(route)
  if (route === PLAYER) await app.back()
  expect(app.text() + app.all('.popup').map(popup => popup.textContent)).toContain(text)
})

test('a seat is reserved and given up', async () => {
  const app = await startApp(DETAIL, { open_id: SOON }, { as: CLIENT })
  expect(app.all('.connect')).toEqual([])
  await purchase(app)
  await app.tap('预约直播')
  expect([app.toast(), liveProducts().find(({ id }) => id === SOON)!.bookedBy]).toMatchObject(['预约成功', [{ memberId: 1 }]])
  await app.tap('取消预约')
  expect([app.toast(), app.find('预约直播')]).toEqual(['取消成功', expect.anything()])
})

test.for([
  [60, 1],
  [-60, 0],
])('a scheduled live that begins in %i s has %i buttons to reserve it', async ([ahead, buttons]) => {
  const world = () => (scheduledLive(SCHEDULED)!.appointment.at = NOW / 1000 + ahead!)
  const app = await startApp(DETAIL, { open_id: SCHEDULED, istype: 4 }, { as: CLIENT, world })
  expect(app.all('.connect')).toHaveLength(buttons!)
})

test.for([0, 4])('a live of kind %i that is refused shows why, and no button', async istype => {
  const app = await startApp(DETAIL, { open_id: 1234, istype }, { as: CLIENT })
  expect(app.text()).toContain('直播不存在或已下架')
  expect(app.text()).not.toMatch(/观看直播|登录/)
  await app.wait(1000)
  expect(app.routes()).toEqual([DETAIL])
})

test('a nickname that the player would break on is changed first', async () => {
  const app = await startApp(
    DETAIL,
    { open_id: FREE },
    { as: CLIENT, world: () => (memberByMobile(CLIENT)!.nickname = '林晓！') },
  )
  await app.tap('观看直播')
  expect(app.toast()).toContain('昵称含有禁用字符')
  await app.wait(900)
  expect(app.routes()).toEqual(['/pages/min/userDetail/index'])
})

test('a scheduled live that is not on air says so; one from a browser opens its own viewer', async () => {
  const app = await startApp(DETAIL, { open_id: SCHEDULED, istype: 4 }, { as: CLIENT })
  await app.tap('观看直播')
  expect([app.toast(), app.route()]).toEqual(['主播暂时不在直播中', DETAIL])
  await app.open(DETAIL, { open_id: BROWSER_FREE, istype: 4, share_id: 9 })
  await app.tap('观看直播')
  expect([app.text(), app.query()?.share_id]).toEqual([expect.stringMatching(/^直播间陈知远距开播还有/), '9'])
})

test('before its hour, another live of the same anchor is not taken for it', async () => {
  const app = await startApp(DETAIL, { open_id: SCHEDULED, istype: 4 }, { as: CLIENT })
  await anchorOnAir(3)
  await app.tap('观看直播')
  expect([app.toast(), app.route()]).toEqual(['直播尚未开始', DETAIL])
  scheduledLive(SCHEDULED)!.appointment.show = roomOf(3)!.show
  await app.tap('观看直播')
  expect(app.route()).toBe('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom')
})

test('who comes back from a live that has ended reads so, and goes on to the recordings', async () => {
  const world = () => {
    const show = Object.assign(beginShow(roomOf(3)!, 'pushed'), { begunAt: daysAgo(0.1) })
    Object.assign(scheduledLive(SCHEDULED)!.appointment, { at: daysAgo(0.1), show })
  }
  const app = await startApp(DETAIL, { open_id: SCHEDULED, istype: 4 }, { as: CLIENT, world })
  expect(app.text()).toMatch(/直播中.*观看直播/)
  closeShow(roomOf(3)!)
  await app.tap('观看直播')
  expect(app.text()).toContain('直播已结束')
  expect(app.text()).not.toMatch(/直播中|观看直播/)
  await app.tap('查看回放')
  expect([app.route(), app.query()]).toEqual([
    '/pages/live_broadcast/LiveNews/LiveNews',
    { roomId: 'LiveRoom10000003', member_id: '3', past: '1' },
  ])
  expect(app.text()).toMatch(/历史直播回顾.*查看回放/)
  expect(app.text()).not.toContain('直播预告')
})

test('who has seen a live end reads on its page when it is over, and when it begins again', async () => {
  const app = await startApp(DETAIL, { open_id: BROWSER_FREE, istype: 4 }, { as: CLIENT })
  const room = roomOfLive(BROWSER_FREE)!
  const begin = () => ask(3, beginOrScheduleShow, { state: 1, GroupId: room.number })
  await begin()
  letIn(room, 1)
  Object.assign(room.show!, { begunAt: daysAgo(0.1) })
  scheduledLive(BROWSER_FREE)!.appointment.at = daysAgo(0.1)
  for (const [step, words] of [
    [() => closeShow(room), '直播已结束'],
    [begin, '观看直播'],
  ] as const) {
    await step()
    await app.wait()
    expect(app.text()).toContain(words)
  }
})

test('a sponsor shares a browser-anchored live only with all their codes', async () => {
  const codes = { xcx_qrcode: '/a.png', weixin_zhifu: '/b.png', zhifubao_zhifu: '' }
  const app = await startApp(
    DETAIL,
    { open_id: BROWSER_PAID, istype: 4 },
    { as: ANCHOR, replies: { is_Sponsor: { code: 1 } }, world: () => Object.assign(memberByMobile(ANCHOR)!, codes) },
  )
  await app.tap('分享')
  await app.tap('去上传')
  expect(app.route()).toBe('/pages/min/yisuse/shangchuan')
})
