import { isFavourite } from '@server/world/account/favourites'
import { isFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { consultations, placeConsultation, Status } from '@server/world/counselling/consultations'
import { NO_DISCOUNT, serviceById } from '@server/world/counselling/counsellors'
import { relatives } from '@server/world/courses/relatives'
import { daysAgo } from '@server/world/state'
import { type App, CLIENT, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { payInCoins, priceAt99 } from '@test/booking'
import { peer } from '@test/peers'
import { expect, test, vi } from 'vitest'
import { orderService } from '@/features/counselling/ordering/api'
import { comingDates } from '@/features/counselling/slots/grid'
import { SERVICE } from '@/features/kit/routes/openProfile'
import { FavouriteKind } from '@/features/mine/lists/api'
import { events } from '@/platform/events'
import { social } from '@/platform/social'
import { storage } from '@/platform/storage'
import { offlineService } from './api'

const OFFLINE = '/pages/counsel/offlineCounsel/offlineCounselDetail'
const priceLine = (app: App) => app.all('main > section p')[0]!.textContent.replace(/\s/g, '')

const costing = (price: number, percent?: number) => () =>
  void Object.assign(serviceById(1002)!, { price, discount: percent ? { ...NO_DISCOUNT, kind: 3, scale: percent } : NO_DISCOUNT })

test.for<[object, () => void, string]>([
  [{}, costing(25_000), '¥250.00/1小时'],
  [{}, costing(25_000, 80), '¥200.00/1小时原价¥250.00'],
  [{ type_y: 999 }, costing(25_000), '免费'],
  [{ relatives: 1 }, costing(25_000), '¥250.00/1小时'],
  [{ relatives: 2, price_new: 1 }, costing(15_000, 80), '¥120.00/1小时原价¥150.00'],
  [{ relatives: 2 }, costing(15_000), '¥150.00/1小时'],
])('the price line with %o', async ([query, world, line]) => {
  expect(priceLine(await startApp(SERVICE, { id: 1002, ...query }, { world }))).toBe(line)
})

/** The client belongs to the school and has named a relative, and the counsellor of service 1002 works for the school. */
function inProgramme() {
  for (const id of [1, 2]) memberById(id)!.is_belvaneren = 1
  relatives().push({ id: 1, owner: 1, name: '林安', mobile: '13900000000' })
}

test.for<[string, () => unknown, number, string]>([
  ['a member with relatives', () => {}, 20_000, '¥200.00/1小时原价¥250.00'],
  ['a member without', () => relatives().pop(), 25_000, '¥250.00/1小时'],
  ['somebody outside the school', () => (memberById(1)!.is_belvaneren = 0), 25_000, '¥250.00/1小时'],
  ["somebody else's counsellor", () => (memberById(2)!.is_belvaneren = 0), 25_000, '¥250.00/1小时'],
])("the relatives' price and %s", async ([, change, fen, line]) => {
  const world = () => (costing(25_000)(), inProgramme(), void change())
  expect(priceLine(await startApp(SERVICE, { id: 1002, relatives: 1 }, { as: CLIENT, world }))).toBe(line)
  const slot = { str_date: comingDates()[3]!, detail: '10:00-11:00' }
  await ask(1, orderService, { subscribe_id: 1002, advisory_type: 2, ...slot, caper_id: 2 })
  expect(consultations()[0]!.listPrice).toBe(fen)
})

test('an order from a zone link goes out with its provenance, at the zone price', async () => {
  const link = { id: 1002, relatives: 2, zone: 1, from_member_id: 3, small_shop_id: 'null', article_details_id: 7, qingan_id: 9 }
  const app = await startApp(SERVICE, link, { as: CLIENT, world: costing(15_000, 80) })
  await peer('2')
  for (const text of ['发起订单', '已阅', '立即下单']) await app.tap(text)
  expect(app.requests('/Subscribe/create_order').map(one => one.fields)).toMatchObject([
    { subscribe_id: '1002', zone: '1', from_id: '3', small_shop_id: '0', article_id: '7', qingan_id: '9', store_id: '0' },
  ])
  expect(app.all('.popup').at(0)!.textContent).toContain('120.00')
})

test.for([
  ['at once', ['即刻倾诉', '立即下单']],
  ['for a time', ['预约倾诉', '预约时间', '03-11', '20:00-21:00', '去支付']],
] as const)('an order %s credits the sharer, and its counsellor may read the report it came from', async ([, taps]) => {
  const link = { id: 1002, from_member_id: 3, listener_id: 101, qingan_id: 501 }
  const app = await startApp(SERVICE, link, { as: CLIENT, world: priceAt99 })
  for (const text of ['发起订单', '已阅', ...taps]) await app.tap(text)
  await payInCoins(app)
  expect(consultations()[0]).toMatchObject({ status: Status.paid, referrerId: 3, listenerId: 101, reportId: 501 })
})

test('the share link names the sharer and keeps the programme', async () => {
  const app = await startApp(SERVICE, { id: 1002, relatives: 1, listener_id: 5 }, { as: CLIENT })
  const share = vi.spyOn(social, 'share').mockResolvedValue(true)
  await app.tap('分享')
  await app.tap('微信好友')
  expect(share.mock.calls[0]![0]).toMatchObject({ title: '【苏静宜】陪你走出情绪低谷', summary: '抑郁|焦虑' })
  expect(share.mock.calls[0]![0].link!.split('?')[1]).toBe(
    'id=1002&from_member_id=1&open_type=2&relatives=1&zone=0&is_share=0&price_new=65000&listener_id=5&article_details_id=0',
  )
  share.mockRestore()
})

test.for(['发起订单', '分享', '收藏', '+关注'])('a visitor who taps "%s" is led to sign in', async text => {
  const app = await startApp(SERVICE, { id: 1002 })
  await app.tap(text)
  expect([app.toast(), app.all('.popup')]).toEqual(['未登录', []])
  await app.wait(600)
  expect(app.route()).toBe('/pages/login/new_login/login')
})

test.for([
  [SERVICE, 1006, []],
  [OFFLINE, 1007, ['教师']],
] as const)('%s: collecting and following switch once for a double tap, and back', async ([route, id, first]) => {
  const app = await startApp(route, { id }, { as: NEWCOMER })
  const held = () => [isFavourite(4, { kind: FavouriteKind.service, id }), isFollowing(4, 3)]
  for (const text of [...first, '+关注', '已关注', '收藏', '收藏']) await app.tap(text)
  expect([app.toast(), ...held()]).toEqual(['收藏成功', true, true])
  await app.wait(600)
  for (const text of ['已关注', '收藏']) await app.tap(text)
  expect([app.toast(), ...held(), app.routes()]).toEqual(['取消收藏成功', false, false, [route]])
})

test('a call that waits is announced, and the server hears of a long stay', async () => {
  const app = await startApp(SERVICE, { id: 1002, call_ready: 1, is_now_call: 2, subscribe_id: 1002 }, { as: CLIENT })
  expect(app.toast()).toBe('请支付订单后发起咨询')
  await app.tap('立即回拨')
  const before = app.requests('/Notice/noticeBackstage').length
  await app.wait(120_000)
  expect(app.requests('/Notice/noticeBackstage')).toHaveLength(before + 1)
  expect(storage.get('online_counsel_detail')).toMatchObject({ id: 1002 })
})

test("a studio's telephone and address are told only once a slot is paid", async () => {
  const app = await startApp(OFFLINE, { id: 1007 }, { as: NEWCOMER })
  const { mobile, address } = serviceById(1007)!.studio!
  events.emit('offline_pay_success', 1)
  await app.wait()
  expect(app.text()).toContain('139****603')
  expect(JSON.stringify(await offlineService({ id: '1007' }))).not.toMatch(new RegExp(`${mobile}|${address}`))

  placeConsultation({ clientId: 4, serviceId: 1007, status: Status.waiting, acceptBy: daysAgo(-1) })
  events.emit('offline_pay_success', 1)
  await app.wait()
  expect(app.text()).toContain(`${mobile}课程地址北京市 东城区 ${address}`)

  await app.tap('选择预约时间')
  expect(app.query()).toEqual({ set_range_time: '60' })
  expect(storage.get('offline_counsel_detail')).toMatchObject({ id: 1007 })
})

test("an order's number opens its service for its parties only", async () => {
  const app = await startApp(OFFLINE, { id: 1007 }, { as: NEWCOMER })
  await app.open(OFFLINE, { order_number: placeConsultation({ clientId: 4, serviceId: 1003 }).sn })
  expect(app.text()).toContain(serviceById(1003)!.title)
  await app.open(OFFLINE, { order_number: placeConsultation({ clientId: 1, serviceId: 1003 }).sn })
  // In the place of the service, and not in a toast as well.
  expect([app.text(), app.toast()]).toEqual([expect.stringContaining('订单不存在'), undefined])
})
