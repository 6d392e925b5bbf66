import { memberById } from '@server/world/account/members'
import { consultations, paymentOf, placeConsultation, slotFieldsOf, Status } from '@server/world/counselling/consultations'
import { serviceById } from '@server/world/counselling/counsellors'
import { couponOf } from '@server/world/money/coupons'
import { settle } from '@server/world/orders/orders'
import { SEEDS_FROM } from '@server/world/state'
import { type App, CLIENT, COUNSELLOR, type Start, startApp } from '@test/app'
import { HOURLY_SERVICE, payInCoins, pick, pickedSlots, priceAt99, slotReads } from '@test/booking'
import { expect, test, vi } from 'vitest'
import { BOOKING_FORM, SLOT_PAGE } from '@/features/counselling/ordering/road'
import { storeDetail } from '@/features/counselling/slots/storedDetails'
import { events } from '@/platform/events'
import { endLogin } from '@/platform/login'
import type { Route } from '@/platform/pageTable'
import { storage } from '@/platform/storage'

const BELOW: Route[] = ['/pages/min/shield/shield', '/pages/min/setting/securityManage']
const ORDERS = '/pages/min/order/index'
/** The counsellor's own listening group. */
const OWN_GROUP = SEEDS_FROM.stores
const WEDNESDAY = '2026-03-11'
const EVENING = ['19:00-20:00', '20:00-21:00']
const offer = { member_id: 2, subscribe_id: HOURLY_SERVICE }
const client = () => memberById(1)!
const sent = (app: App, path: string) => app.requests(path).at(-1)?.fields

/** On top of two other pages, as when a person has tapped the way there. */
async function open(route: Route, query: object | (() => object), start: Start = {}) {
  const app = await startApp(BELOW[0], {}, { as: CLIENT, ...start, world: () => (priceAt99(), start.world?.()) })
  await app.open(BELOW[1]!)
  await app.open(route, typeof query === 'function' ? query() : query)
  return app
}

function book(clientId: number, date: string, slots: string[]) {
  const order = placeConsultation({ clientId, serviceId: HOURLY_SERVICE, booking: { date, slots } })
  settle(paymentOf(order), 1)
  return order
}

test('the booking form takes exactly its number of slots, spends the coupon and ends with the reminder', async () => {
  // The price in the address is a lie.
  const app = await open(BOOKING_FORM, { ...offer, zixun_type: 1, numge: 2, bargain_id: 1, price: 1 })
  await app.tap('去支付')
  expect(app.toast()).toBe('请选择预约时间段')
  await pick(app, '03-11', '20:00-21:00', '去支付')
  expect(app.toast()).toBe('需选择2个时间段')
  await pick(app, '19:00-20:00', '21:00-22:00', '去支付')
  expect(sent(app, '/Subscribe/create_order')).toMatchObject({
    subscribe_id: '1002',
    advisory_type: '2',
    num: '2',
    ready_second: '7200',
    str_date: WEDNESDAY,
    detail: EVENING.join(),
    on_type: '1',
  })
  expect(storage.get('select_time_range')).toEqual([{ day: WEDNESDAY, time: EVENING }])
  expect(app.text()).toContain('178.00')

  await payInCoins(app)
  expect([client().coins, couponOf(client(), 1)]).toEqual([50_000 - 17_800, undefined])
  expect(slotReads(app, '19:00-20:00')).toBe('已预约')
  await app.wait(800)
  expect(app.text()).toContain('请于 03-11 19:00-21:00 准时出席')
  await app.tap('确定')
  expect(app.routes()).toEqual([...BELOW, ORDERS])
  expect(app.text()).toMatch(/陪你走出情绪低谷\s*¥178\.00.*预约时间：2026-03-11 19:00-20:00,20:00-21:00/)
})

test('a first order goes on to the order list, with all that it came through', async () => {
  const through = { store_id: OWN_GROUP, small_shop_id: 2, is_share: 1, zone: 0 }
  const replies = { '/one_order': { code: 1, count: 1 } }
  const app = await open(SLOT_PAGE, { ...offer, ...through, relatives: 1, article_details_id: 7 }, { replies })
  await pick(app, '03-10', '19:00-20:00')
  await pick(app, '03-11', '20:00-21:00', '去支付')
  expect(sent(app, '/Subscribe/create_order')).toMatchObject({ str_date: WEDNESDAY, num: '1', caper_id: '2', is_share: '1' })
  await payInCoins(app)
  await app.tap('去支付')
  await app.wait(1200)
  expect(app.routes()).toEqual([...BELOW, ORDERS])
  expect(app.requests('/create_order')).toHaveLength(1)
  expect(consultations()[0]).toMatchObject({
    status: Status.paid,
    storeId: OWN_GROUP,
    shopId: 2,
    articleId: 7,
    secondsLeft: 3600,
  })
})

test('who is second pays nothing, and then sees that slot taken, and no other', async () => {
  const app = await open(SLOT_PAGE, offer)
  await pick(app, '03-11', ...EVENING, '去支付')
  book(3, WEDNESDAY, ['20:00-21:00'])
  await payInCoins(app)
  expect([app.toast(), client().coins]).toEqual(['所选时间已被预约，请重新选择', 50_000])
  expect([slotReads(app, '20:00-21:00'), slotReads(app, '21:00-22:00')]).toEqual(['已排期', '可预约'])
  expect(pickedSlots(app)).toEqual(['19:00-20:00'])
})

test('the length that was chosen before is the length that is booked, with its price', async () => {
  const app = await startApp(BELOW[0], {}, { as: CLIENT, world: priceAt99 })
  await app.open(SLOT_PAGE, { ...offer, numss: 2 }, { note: { unit: 60 } })
  await pick(app, '03-11', '19:00-20:00', '去支付')
  expect([app.toast(), app.text()]).toEqual(['需选择2个时间段', expect.stringContaining('已选1/2个时间段 · 60分钟')])
  await pick(app, '20:00-21:00', '去支付')
  expect([app.text(), consultations()[0]]).toMatchObject([expect.stringContaining('198.00'), { seconds: 7200 }])
})

test('a grid that is open over midnight keeps its days', async () => {
  const app = await open(SLOT_PAGE, offer)
  await pick(app, '03-11', '19:00-20:00')
  vi.setSystemTime('2026-03-08T00:01')
  await pick(app, '20:00-21:00')
  expect(pickedSlots(app)).toEqual(EVENING)
  await app.tap('去支付')
  expect(sent(app, '/create_order')).toMatchObject({ str_date: WEDNESDAY, detail: EVENING.join() })
})

test('without its times the grid is closed, and can ask again', async () => {
  const app = await open(SLOT_PAGE, offer, { replies: { '/subscribe_time': 'offline' } })
  await pick(app, '03-11', '19:00-20:00')
  expect([slotReads(app, '19:00-20:00'), pickedSlots(app)]).toEqual(['不可选', []])
  app.reply('/subscribe_time', 'normal')
  await app.tap('重试')
  expect(slotReads(app, '19:00-20:00')).toBe('可预约')
})

test('rebooking moves the order and frees its old slots', async () => {
  const app = await open(SLOT_PAGE, () => ({ member_id: 2, numss: 2, order_id: book(1, WEDNESDAY, EVENING).id }))
  await pick(app, '03-12', '19:00-20:00', '立即预约')
  expect(app.toast()).toBe('需选择2个时间段')
  await pick(app, '20:00-21:00', '21:00-22:00')
  expect(app.toast()).toBe('已选择最大可预约时间')
  await app.tap('立即预约')
  expect(app.toast()).toBe('改签成功')
  await app.wait(1200)
  expect(app.routes()).toEqual(BELOW)

  await app.open(SLOT_PAGE, offer)
  await app.tap('03-11')
  expect(slotReads(app, '19:00-20:00')).toBe('可预约')
  await app.tap('03-12')
  expect(slotReads(app, '19:00-20:00')).toBe('已排期')
})

test.for([
  ["another's order", 3, WEDNESDAY, '订单不存在'],
  ['one that starts within a day', 1, '2026-03-07', '该订单不可改签，咨询开始前24小时内无法改签'],
] as const)('%s is not moved', async ([, clientId, date, refusal]) => {
  const app = await open(SLOT_PAGE, () => ({ member_id: 2, order_id: book(clientId, date, ['21:00-22:00']).id }))
  await pick(app, '03-12', '19:00-20:00', '立即预约')
  expect([app.toast(), consultations()[0]!.booking?.date]).toEqual([refusal, date])
})

test('a claim is confirmed with a time, even where an order is named too', async () => {
  const app = await open(SLOT_PAGE, { member_id: 2, daitype: 5, order_id: 6 }, { replies: { '/memberAgree': 'bare' } })
  await pick(app, '03-11', '19:00-20:00', '立即预约')
  expect(sent(app, '/memberAgree')).toMatchObject({ id: '5', order_id: '6', str_date: WEDNESDAY, detail: '19:00-20:00' })
  expect(app.toast()).toBe('预约成功')
  await app.wait(1200)
  expect(app.routes()).toEqual([...BELOW, ORDERS])
})

test('a free service gives one hour without a payment', async () => {
  const app = await open(SLOT_PAGE, { member_id: 2, subscribe_id: 1004, type_type: 999 })
  await app.tap('立即下单')
  expect(app.toast()).toBe('预约时间选择为空')
  await pick(app, '03-11', ...EVENING, '立即下单')
  expect(app.toast()).toBe('免费服务一个小时')
  await pick(app, '20:00-21:00', '立即下单')
  expect(sent(app, '/create_order')).toMatchObject({ ready_second: '900', medical: '0' })
  await app.wait(1000)
  expect(app.toast()).toBe('下单成功')
  await app.wait(1100)
  expect(app.routes()).toEqual([BELOW[0]])
  expect(consultations()[0]).toMatchObject({ status: Status.paid, fen: 0, seconds: 3600, medical: '' })
})

test("any other service is free only with a medical worker's code", async () => {
  const app = await open(SLOT_PAGE, { ...offer, type_type: 999 })
  await pick(app, '03-11', '19:00-20:00', '立即下单')
  for (const [field, text, answer] of [
    ['请输入防疫站名称', '  ', '防疫站名称不能为空'],
    ['请输入防疫站名称', '东城站', '医护者姓名不能为空'],
    ['请输入医护者姓名', '林晓', '医护者电话不能为空'],
    ['请输入医护者电话', '1380000000', '电话格式错误'],
    ['请输入医护者电话', '13800000001', '验证码不能为空'],
    ['请输入验证码', 'guess', '验证码不正确或已使用'],
    ['请输入验证码', 'YH202601', '发送成功'],
  ] as const) {
    await app.type(field, text)
    await app.tap('提交')
    expect(app.toast()).toBe(answer)
  }
  expect(consultations()[0]).toMatchObject({ serviceId: HOURLY_SERVICE, status: Status.paid, medical: 'YH202601', fen: 0 })
})

const stored = (mode: 'online' | 'offline', id: number, query: object) => () => {
  book(3, WEDNESDAY, ['17:00-18:00'])
  storeDetail(mode, { id, price: 9900, advisory_type: 2, ...slotFieldsOf(serviceById(id)!, client()) })
  return query
}

test.for<[Route, string | undefined]>([
  ['/pages/counsel/offlineCounsel/selectCounselTime', '不可选'],
  ['/pages/counsel/releaseCounsel/time-new', undefined],
])('%s orders slots of one day from the stored service', async ([route, taken]) => {
  const app = await open(route, stored('offline', 1003, { set_range_time: 60, price: 1 }))
  const heard = vi.fn()
  const off = events.on('offline_pay_success', heard)
  await pick(app, '03-11', '14:00-15:00', '10:00-11:00')
  expect(slotReads(app, '17:00-18:00')).toBe(taken)
  await pick(app, '03-12', '11:00-12:00')
  expect(app.toast()).toBe('您已选择有日期，请取消后再选择！')
  await app.tap('去支付')
  expect(sent(app, '/suborder/create_order')).toMatchObject({
    subscribe_id: '1003',
    ready_second: '1800',
    detail: '10:00-11:00,14:00-15:00',
  })
  await payInCoins(app)
  off()
  expect([app.toast(), heard.mock.calls, client().coins]).toEqual(['支付成功！', [[1]], 50_000 - 19_800])
  await app.wait(2100)
  expect(app.routes()).toEqual(BELOW)
})

test('without a length in the route a face-to-face slot is a quarter of an hour', async () => {
  const app = await open('/pages/counsel/releaseCounsel/time-new', stored('offline', 1003, {}))
  await pick(app, '03-11', '18:15-18:30', '去支付')
  await payInCoins(app)
  expect(consultations()[0]).toMatchObject({ status: Status.paid, seconds: 900, booking: { slots: ['18:15-18:30'] } })
})

test('without a stored record the older pages read the service that the address names, and order it', async () => {
  const app = await open('/pages/counsel/onlineCounsel/selectCounselTime', offer)
  await pick(app, '03-11', '20:00-21:00', '去支付')
  expect([sent(app, '/create_order')?.subscribe_id, app.text()]).toEqual(['1002', expect.stringContaining('99.00')])
})

test.each([
  ['the price in the record is due', {}, '99.00'],
  [
    'without one there the box stays shut',
    { '/subscribe/subscribe/subscribe_info': { response_data: { id: 1003 } } },
    '服务繁忙，请稍后再试',
  ],
])("where the order's reply names no price, %s", async (_, record, shown) => {
  const replies = { '/suborder/create_order': { response_data: { sn: 'S1' } }, ...record }
  const offline = { member_id: 2, subscribe_id: 1003, type: 2 }
  const app = await open('/pages/counsel/offlineCounsel/selectCounselTime-new', offline, { replies })
  await pick(app, '03-11', '14:00-15:00', '去支付')
  expect(`${app.text()} ${app.toast()}`).toContain(shown)
})

test("where the reply names no price the stored record's counts, and no record outlives the login", async () => {
  const replies = { '/suborder/create_order': { response_data: { sn: 'S1' } } }
  const app = await open(
    '/pages/counsel/offlineCounsel/selectCounselTime',
    stored('offline', 1003, { set_range_time: 60, price: 1 }),
    { replies },
  )
  await pick(app, '03-11', '14:00-15:00', '10:00-11:00', '去支付')
  expect(app.text()).toContain('198.00')
  endLogin()
  expect(storage.get('offline_counsel_detail')).toBeUndefined()
})

test.for([
  [OWN_GROUP, OWN_GROUP],
  [1, 0],
])(
  'the offline page goes back two pages; store %i of its address counts only where the counsellor works there',
  async ([store_id, storeId]) => {
    const app = await open('/pages/counsel/offlineCounsel/selectCounselTime-new', {
      member_id: 2,
      subscribe_id: 1003,
      type: 2,
      store_id,
    })
    await pick(app, '03-10', '10:00-11:00')
    await pick(app, '03-11', '14:00-15:00', '去支付')
    await payInCoins(app)
    await app.wait(2100)
    expect(app.routes()).toEqual([BELOW[0]])
    expect(consultations()[0]).toMatchObject({
      storeId,
      place: 2,
      fen: 9900,
      booking: { date: WEDNESDAY, slots: ['14:00-15:00'] },
    })
  },
)

test('the older online page tells the counsellor over one line', async () => {
  const app = await open(
    '/pages/counsel/onlineCounsel/selectCounselTime',
    stored('online', HOURLY_SERVICE, { fromUserID: 1, to_member_id: 2 }),
  )
  const said = vi.spyOn(WebSocket.prototype, 'send')
  const heard = vi.fn(() => app.route())
  const off = events.on('online_pay_success', heard)
  await app.tap('去支付')
  expect(app.toast()).toBe('预约时间选择为空')
  await pick(app, '03-11', ...EVENING, '去支付')
  await payInCoins(app)
  await app.wait(2100)
  off()
  expect(heard).toHaveReturnedWith(BELOW[1])
  expect(said.mock.calls.flatMap(([text]) => (String(text).includes('msgname') ? JSON.parse(String(text)) : []))).toMatchObject([
    { msgname: '1', to_member_id: 0, msgdata: { sn: '服务器打开正常' } },
    { msgname: '1', to_member_id: '2', msgdata: { sn: consultations()[0]!.sn, member_id: '1', star_time: EVENING.join() } },
  ])
})

test("a counsellor's picks for a service lie on several days, and come back", async () => {
  const picker = '/pages/counsel/releaseCounsel/selectCounselTime'
  const app = await open(picker, () => (book(1, WEDNESDAY, EVENING), {}), { as: COUNSELLOR })
  await app.tap('确定')
  expect(app.toast()).toBe('预约时间选择为空')
  await pick(app, '03-11', '19:00-20:00', '03:00-04:00')
  await pick(app, '03-09', '06:00-07:00', '确定')
  expect(storage.get('select_time_range')).toEqual([
    { day: '2026-03-09', time: ['06:00-07:00'] },
    { day: WEDNESDAY, time: ['03:00-04:00'] },
  ])
  await app.open(picker)
  await app.tap('03-11')
  expect(pickedSlots(app)).toEqual(['03:00-04:00'])
  await app.open('/pages/counsel/selectCounselTime/index')
  expect(pickedSlots(app)).toEqual(['06:00-07:00'])
})

test.for([
  [{}, 24, '上午'],
  [{ select_time: 1 }, 2, `预约时间 ${WEDNESDAY}`],
] as const)('the time page shows a stored booking with %o', async ([query, cells, heading]) => {
  const select_all_time_range = { str_date: WEDNESDAY, detail: EVENING.join() }
  const app = await startApp('/pages/counsel/selectCounselTime/index', query, { stored: { select_all_time_range } })
  expect([pickedSlots(app), app.all('.slot').length, app.all('button.slot')]).toEqual([EVENING, cells, []])
  expect(app.text()).toContain(heading)
})
