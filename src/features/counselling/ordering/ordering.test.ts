import { accountOf } from '@server/messaging/accounts'
import { acceptPushLine } from '@server/messaging/pushes'
import { memberById, tokenOf } from '@server/world/account/members'
import { weeklyEntries } from '@server/world/counselling/calendar'
import { consultations, Status } from '@server/world/counselling/consultations'
import { offerCard } from '@server/world/counselling/counsellorRows'
import { packageById, serviceById } from '@server/world/counselling/counsellors'
import { habitsOf } from '@server/world/counselling/openSettings'
import { orders } from '@server/world/orders/orders'
import { SEEDS_FROM } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NEWCOMER, showPart, type Start } from '@test/app'
import { HOURLY_SERVICE, payInCoins, pick, priceAt99 } from '@test/booking'
import { unheard } from '@test/network'
import { peer } from '@test/peers'
import { entersMeeting } from '@test/places'
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { MY_ORDERS } from '@/features/kit/routes/openers'
import { PACKAGE, SERVICE } from '@/features/kit/routes/openProfile'
import { storage } from '@/platform/storage'
import { type OfferCard, orderPackage, orderService } from './api'
import Consult from './Consult.vue'
import OrderingRoad from './OrderingRoad.vue'
import { BOOKING_FORM, type Origin, type RoadName, SLOT_PAGE } from './road'

const ORDERS = '/pages/min/order/index'
/** The counsellor's own listening group. */
const OWN_GROUP = SEEDS_FROM.stores
const COUPONS = '/pages/new_counsel/consult/c-page'
const sent = (app: App) => app.requests('/create_order').at(-1)?.fields

/** Orders a service or a package. `away`: its counsellor isn't online. */
async function begin(from: RoadName, id: number, o: Start & { origin?: Origin; item?: OfferCard; away?: true } = {}) {
  const road = ref<InstanceType<typeof OrderingRoad>>()
  const onPaid = vi.fn()
  const app = await showPart(() => h(OrderingRoad, { ref: road, from, origin: o.origin, onPaid }), {
    as: CLIENT,
    ...o,
    world: () => (priceAt99(), o.world?.()),
  })
  if (!o.away) await peer('2')
  void road.value!.order({ ...offerCard(serviceById(id) ?? packageById(id)!), ...o.item })
  await app.wait()
  return Object.assign(app, { onPaid })
}

async function confirm(app: App, button = '立即下单') {
  app.all('[role=checkbox]')[0]!.click()
  await app.tap(button)
}

async function chooseCoupon(app: App, title: string) {
  await app.tap('优惠券')
  expect(app.route()).toBe(COUPONS)
  await app.tap(title)
  await app.wait(1000)
}

test('without a line the order stays on the screen, as it was chosen', async () => {
  const app = await begin('detail', HOURLY_SERVICE)
  await app.tap('增加时长')
  app.reply('/create_order', unheard(orderService))
  await confirm(app)
  expect(app.toast()).toBe('网络连接失败')
  const placed = orders().size
  app.reply('/create_order', 'normal')
  await app.tap('立即下单')
  expect([sent(app)?.num, orders().size]).toEqual(['2', placed])
  await payInCoins(app)
  expect([app.onPaid.mock.calls.length, app.text().includes('立即下单')]).toEqual([1, false])
})

test('a package that is ordered again after a lost answer is placed once', async () => {
  const app = await begin('profile', 2001)
  app.reply('/create_order', unheard(orderPackage))
  await confirm(app)
  const placed = orders().size
  app.reply('/create_order', 'normal')
  await app.tap('立即下单')
  expect(orders().size).toBe(placed)
})

test('an instant order of two hours with a coupon leads into the room', async () => {
  const origin = { from_id: 3, small_shop_id: 2, article_details_id: 7, store_id: OWN_GROUP }
  const app = await begin('detail', HOURLY_SERVICE, { origin, stored: { coupon_num: 50, bargain_id: 2 } })
  expect(storage.get('bargain_id')).toBe(0)
  await app.tap('增加时长')
  await chooseCoupon(app, '新人见面礼')
  await confirm(app)
  expect(sent(app)).toMatchObject({
    advisory_type: '1',
    on_type: '1',
    num: '2',
    ready_second: '7200',
    remarks: '7200',
    bargain_id: '1',
  })
  await payInCoins(app)
  const [order] = consultations()
  expect(order).toMatchObject({
    status: Status.paid,
    fen: 17_800,
    secondsLeft: 7200,
    referrerId: 3,
    shopId: 2,
    articleId: 7,
    storeId: OWN_GROUP,
  })
  await app.wait(1200)
  expect(app.text()).toContain('稍后联系')
  await app.tap('立即拨打')
  expect([app.routes().slice(-2), app.text()]).toEqual([
    [MY_ORDERS, ROOM_PAGE],
    expect.stringContaining('推荐人陈知远也可以进入'),
  ])
})

test('a counsellor who accepts by hand is asked at once', async () => {
  const app = await begin('profile', 1001, { item: { isauto: 2 }, world: () => (habitsOf(2).acceptsByHand = true) })
  const pushed: string[] = []
  // A push without an address only has the open pages read their records again.
  acceptPushLine({ send: text => pushed.push(...[JSON.parse(text).url].filter(Boolean)), close() {} }).heard(
    tokenOf(memberById(2)!),
  )
  await pick(app, '增加时长', '增加时长')
  await confirm(app)
  // Three units of 35 minutes are paid, though the request counts in 25.
  expect(sent(app)).toMatchObject({ num: '4', ready_second: '6300' })
  await payInCoins(app)
  await app.wait(800)
  const [order] = consultations()
  expect(order).toMatchObject({ status: Status.waiting, fen: 29_700 })
  expect(pushed).toEqual([`/pages/live/isNowCall?call=1&is_now_call=1&order_number=${order!.sn}&fromUserID=1&product_id=1001`])
  await app.tap('确定')
  expect([app.route(), app.text()]).toEqual([ORDERS, expect.stringMatching(/待接单\s*服务名称：和焦虑好好相处\s*¥297\.00/)])
})

test("the server asks what the popup showed: a diamond member's first order of a package", async () => {
  const app = await begin('profile', 2001, { as: ANCHOR, world: () => (packageById(2001)!.price = 40_000) })
  // 20 % off all four hours, and 30 % off the first.
  expect(app.text()).toContain('290.00')
  await confirm(app)
  await payInCoins(app)
  expect(app.requests('/Package/package_pay')).toHaveLength(1)
  expect(consultations()[0]).toMatchObject({ packageId: 2001, fen: 29_000, secondsLeft: 4 * 3600 })
})

test('a later package ends on the order list, without a reminder', async () => {
  const app = await begin('profile', 2001, { world: () => (packageById(2001)!.price = 40_000) })
  await confirm(app)
  await payInCoins(app)
  await app.wait(800)
  expect([app.text(), app.requests('/orderRemind')]).toEqual([expect.stringMatching(/^我的订单.*4 次陪伴计划\s*¥400\.00/), []])
})

test('a trial coupon leaves nothing to pay, and no PIN is asked for; inside a chat the road ends there', async () => {
  const app = await begin('chat', HOURLY_SERVICE)
  await chooseCoupon(app, '一对一咨询体验')
  await confirm(app)
  await app.wait(2000)
  expect(app.onPaid.mock.calls).toEqual([[consultations()[0]!.sn]])
  expect([memberById(1)!.coins, app.requests('/one_order')]).toEqual([50_000, []])
})

test.for<[RoadName, number, Origin, string[], string, object, string]>([
  ['detail', HOURLY_SERVICE, { zone: 1 }, ['预约倾诉', '增加时长'], SLOT_PAGE, { type: '1', zone: '1', numss: '2' }, 'type_type'],
  ['detail', HOURLY_SERVICE, { type_y: 999 }, [], SLOT_PAGE, { type_type: '999' }, 'numss'],
  ['detail', 1003, { type_y: 999, store_id: 4 }, [], SLOT_PAGE, { type: '2', store_id: '4' }, 'type_type'],
  ['profile', HOURLY_SERVICE, {}, ['预约倾诉', '增加时长', '增加时长'], BOOKING_FORM, { numge: '3', zixun_type: '1' }, 'type'],
  ['profile', 1003, {}, [], BOOKING_FORM, { zixun_type: '2', numge: '1' }, 'type'],
])('from the %s, service %i with %o is given a time', async ([from, id, origin, taps, route, query, absent]) => {
  const app = await begin(from, id, { origin })
  for (const text of taps) await app.tap(text)
  await confirm(app, app.text().includes('预约时间') ? '预约时间' : '立即下单')
  expect([app.route(), sent(app)]).toEqual([route, undefined])
  expect(app.query()).toMatchObject({ member_id: '2', subscribe_id: String(id), ...query })
  expect(app.query()).not.toHaveProperty(absent)
})

test('a counsellor who is not listening can only be booked, for as long as was paid', async () => {
  const app = await begin('profile', 1001, { world: () => void (memberById(2)!.is_open_now = 0) })
  expect(app.text()).not.toContain('即刻倾诉')
  await app.tap('增加时长')
  await confirm(app, '预约时间')
  expect([app.route(), app.query()?.numge]).toEqual([BOOKING_FORM, '2'])
  const when = { advisory_type: 2, str_date: '2026-03-11', detail: '19:00-20:00,20:00-21:00' }
  await orderService({ subscribe_id: 1001, ...when })
  expect(consultations()[0]).toMatchObject({ seconds: 2 * 35 * 60, fen: 2 * 9900 })
})

test('who is away is booked, unless one orders for now all the same, and is told so before and after', async () => {
  const app = await begin('detail', 1001, { away: true })
  expect(app.text()).toMatch(/预约倾诉.*咨询师现在不在线，建议先预约时间.*预约时间$/)
  await app.tap('即刻倾诉')
  await confirm(app)
  await payInCoins(app)
  await app.wait(1200)
  expect(app.text()).toContain('TA现在不在线，您可以先留言')
})

test('who leaves while the popup is open is not paid untold: hours are offered', async () => {
  const app = await begin('detail', 1001)
  expect(app.text()).toMatch(/您与该咨询师还有未用完的.*，可从“我的订单”进入咨询室.*咨询师现在在线/)
  accountOf('2').lines.clear()
  await confirm(app)
  expect([app.toast(), sent(app)]).toEqual(['咨询师刚刚离线了', undefined])
  expect(app.text()).toMatch(/咨询师现在不在线，建议先预约时间.*预约时间$/)
  await app.tap('即刻倾诉')
  await app.tap('立即下单')
  expect(sent(app)).toMatchObject({ advisory_type: '1' })
})

test.for([
  [3, '咨询师正在与他人咨询，下单后需等待TA结束', 'TA正在与他人咨询，请稍候'],
  [1, '咨询师现在在线', '您现在可以联系TA了'],
] as const)(
  'while the counsellor talks with %i, the client reads "%s" before paying, and "%s" after',
  async ([other, before, after]) => {
    const world = () => [2, other].forEach(id => entersMeeting(id, `call:2:${other}:7`))
    const app = await begin('detail', 1001, { world })
    expect(app.text()).toContain(before)
    await confirm(app)
    await payInCoins(app)
    await app.wait(1200)
    expect(app.text()).toContain(after)
  },
)

test('without hours to book, whoever is away can only be waited for', async () => {
  const app = await begin('detail', 1001, { away: true, world: () => void weeklyEntries().splice(0) })
  expect(app.text()).toMatch(/咨询师现在不在线，下单后需等待TA上线.*立即下单$/)
})

test('free listening begins at once for somebody who has no PIN, also from the list of free services', async () => {
  const app = await begin('detail', 1004, { as: NEWCOMER, origin: { type_y: 999 } })
  await confirm(app)
  expect([app.toast(), consultations()[0]]).toMatchObject(['下单成功', { serviceId: 1004, status: Status.paid, seconds: 900 }])
  await app.wait(1200)
  expect(app.text()).toMatch(/您现在可以联系TA了.*立即拨打/)
})

test('nobody is met in person at once', async () => {
  expect((await begin('detail', 1003)).text()).toMatch(/^(?!.*即刻倾诉).*预约倾诉/s)
})

test.for<[string, Start, string, boolean]>([
  ["one's own service", { as: COUNSELLOR }, '不能购买自己的服务', true],
  ['a counsellor who has just stopped listening', {}, '咨询师暂未开启即刻倾听', false],
])('%s is refused', async ([, start, refusal, lingers]) => {
  const app = await begin('detail', HOURLY_SERVICE, start)
  if (!lingers) memberById(2)!.is_open_now = 0
  await confirm(app)
  expect(app.toast()).toBe(refusal)
  await app.wait(3000)
  expect([app.toast() === refusal, app.text().includes('确认付款')]).toEqual([lingers, false])
})

test('where the reply names no price, the box asks for the units less the coupon', async () => {
  const app = await begin('profile', HOURLY_SERVICE, { replies: { '/create_order': { code: 1, response_data: { sn: 'S1' } } } })
  await app.tap('增加时长')
  await chooseCoupon(app, '新人见面礼')
  await confirm(app)
  expect(app.text()).toMatch(/确认付款.*178\.00/s)
})

test('a visitor is led to the sign-in', async () => {
  const app = await begin('detail', HOURLY_SERVICE, { as: undefined })
  expect([app.toast(), app.text().includes('确认订单')]).toEqual(['未登录', false])
})

test.for<[object, string]>([
  [{ advisory_type: 1, ready_second: 60 }, '咨询时长不正确'],
  [{ subscribe_id: 1004, advisory_type: 1, ready_second: 1800 }, '公益服务每次限15分钟'],
  [{ advisory_type: 1, ready_second: 3600, bargain_id: 2 }, '该优惠券不可用'],
  [{ advisory_type: 1, ready_second: 3600, bargain_id: 22 }, '该优惠券不可用'],
  [{ advisory_type: 2, str_date: '2026-03-11', detail: '03:00-04:00' }, '所选时间不可预约，请重新选择'],
  [{ advisory_type: 2, str_date: '2026-03-18', detail: '19:00-20:00' }, '所选时间不可预约，请重新选择'],
  [{ advisory_type: 2, str_date: '2026-03-11', detail: '19:00-20:00,19:00-20:00' }, '请选择预约时间段'],
])('the server refuses %o', async ([fields, refusal]) => {
  await showPart(() => null, { as: CLIENT, world: priceAt99 })
  expect((await orderService({ subscribe_id: HOURLY_SERVICE, ...fields })).msg).toBe(refusal)
})

const cards = [
  {
    id: 1,
    type_id: 5,
    title: '倾听',
    price: 9900,
    ready_second: 60,
    typech: '8折',
    tagarr: [{ tag_name: '自我的探索' }, { tag_name: '亲密关系' }],
  },
  { id: 2, type_id: '6', title: '陪伴', price: 40_000, ready_second: 240 },
]

test.for<[object, string, number, unknown[]]>([
  [{ detail_params: { isme: 2 } }, '立即咨询', 0, ['By_consulting', cards[0]]],
  [{ detail_params: { isme: 2 } }, '立即下单', 0, ['package_order', cards[1]]],
  [{ type: '58' }, '发送', 1, ['onItShare', 2, cards[1]]],
  [{ type: 9 }, '立即咨询', 0, [SERVICE, { id: '1', article_details_id: '7', relatives: '2', zone: '1' }]],
  [{ detail_params: { isme: 1 } }, '陪伴', 0, [PACKAGE, { id: '2', article_details_id: '7' }]],
  [{ through: { store_id: 4, from_member_id: 3 } }, '陪伴', 0, [PACKAGE, { id: '2', store_id: '4', from_member_id: '3' }]],
  [{ type: 9, mains_lists: [{ ...cards[0], is_open_now: 2 }] }, '预约咨询', 0, [SERVICE, expect.objectContaining({ id: '1' })]],
])('in the card list with %o, a tap on "%s"', async ([props, text, nth, outcome]) => {
  let told: unknown[] | undefined
  const hear =
    (event: string) =>
    (...values: unknown[]) =>
      (told = [event, ...values])
  const handlers = {
    onBy_consulting: hear('By_consulting'),
    onPackage_order: hear('package_order'),
    onOnItShare: hear('onItShare'),
  }
  const app = await showPart(() => h(Consult, { mains_lists: cards, through: { article_details_id: 7 }, ...props, ...handlers }))
  expect(app.text()).toMatch(/自我的探\.\.\.\s*亲密关系\s*¥99\.00 \/ 60 分钟/)
  await app.tap(text, nth)
  expect(told ?? [app.route(), app.query()]).toEqual(outcome)
})
