/** Money goes back the way it came: the rules that hold for whatever is sold. Each row is one kind of order, or one way to gain by it. */
import { beforeEach, expect, test, vi } from 'vitest'
import { grantCoupons } from '@/core/api'
import { formatTime } from '@/core/time'
import type { Outcome } from '@/core/endpoints'
import { register } from '@/features/account/registration/api'
import { cancelAccount } from '@/features/account/settings/api'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { tipOrder } from '@/features/content/attachments/api'
import { gradeDepositOrder } from '@/features/counselling/levels/api'
import { confirmPending, orderSlots } from '@/features/counselling/booking/api'
import { publishNeed } from '@/features/counselling/needForm/api'
import { claimNeed } from '@/features/counselling/demandCentre/api'
import {
  actOnNeed,
  DemandAction,
  DemandListType,
  DemandState,
  needList,
  Rematch,
  rematch,
} from '@/features/counselling/needs/api'
import { setSharePrice } from '@/features/counselling/offers/api'
import { orderService } from '@/features/counselling/ordering/api'
import { publishTier } from '@/features/counselling/privileges/api'
import { cancelEnrolment } from '@/features/courses/enrolled/api'
import { enrolInClass, rebook } from '@/features/courses/enrolment/api'
import { groupOrder, startGroup } from '@/features/courses/purchase/api'
import { PoolMode, refusePending } from '@/features/calls/pendingOrders/api'
import { addAfterSale } from '@/features/help/support/api'
import { moneyNotices } from '@/features/home/homeTab/api'
import { createActivityOrder } from '@/features/home/banners/api'
import { block, unblock } from '@/features/kit/people/api'
import { writeCard } from '@/features/kit/sending/cards'
import { openCart } from '@/features/live/commerce/api'
import { createMeeting } from '@/features/live/meetings/api'
import { orderScheduledLive } from '@/features/live/products/api'
import { setPlaybackAccess } from '@/features/live/roomNews/api'
import { beginOrScheduleShow } from '@/features/live/show/api'
import { orderVip } from '@/features/memberships/grades/api'
import { orderCoupon } from '@/features/money/couponShop/api'
import { depositOrder, returnDeposit } from '@/features/money/deposits/api'
import { moveDeposit } from '@/features/money/earnings/api'
import { rechargeOrder } from '@/features/money/payment/api'
import { PayType } from '@/features/money/payment/payTypes'
import { claimVoucher } from '@/features/money/vouchers/api'
import { ledger, returnCarDeposit } from '@/features/money/wallet/api'
import { cancelOrder } from '@/features/orders/records/api'
import { cancelSupervision, leaveCourseGroup } from '@/features/promotion/groupLists/api'
import { orderPlace } from '@/features/promotion/supervision/api'
import { AffiliationState, changeAffiliation, commissionOrder } from '@/features/stores/affiliation/api'
import { revoke, say } from '@server/messaging/chats'
import { decide } from '@server/reviews'
import { SeededNeed } from './counselling/needSeeds'
import { blockedBy } from '@server/world/account/blocks'
import { leftoversOf } from '@server/world/account/leftovers'
import { type Member, memberById, memberByMobile, PIN, SMS_CODE } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { type Consultation, consultationsOf, paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { counsellorById, serviceById } from '@server/world/counselling/counsellors'
import { habitsOf } from '@server/world/counselling/openSettings'
import { accept, callOff, finish, giveBack } from '@server/world/counselling/consultationLife'
import { finishNeed, needById, needs, needsClaimedBy, needsPublishedBy } from '@server/world/counselling/needs'
import { pool } from '@server/world/counselling/pool'
import { enrolmentsOf, isEnrolled, type Seat } from '@server/world/courses/enrolments'
import { hasBegun, offlineCourseById, offlineCourses, SampleClass } from '@server/world/courses/offlineCourses'
import { Sample } from '@server/world/courses/courses'
import { owns } from '@server/world/courses/studies'
import { orderViewing, verdictOn } from '@server/world/live/admission'
import { placeIn } from '@server/world/kit/regions'
import { scheduledLives } from '@server/world/live/appointments'
import { beginShow, closeShow, roomOf } from '@server/world/live/lives'
import { couponsOf, Def } from '@server/world/money/coupons'
import { bills } from '@server/world/money/wallet'
import { afterSales } from '@server/world/orders/afterSales'
import { type Order, orders, refund, refundPart, settle } from '@server/world/orders/orders'
import { refundTickets } from '@server/world/orders/seats'
import { type Place, supervisionGroups } from '@server/world/promotion/supervision'
import { DAY, daysAgo, resetWorld } from '@server/world/state'
import { type Affiliation, affiliations } from '@server/world/stores/affiliations'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER, NEIGHBOUR] = [1, 2, 3, 4, 201]
beforeEach(() => {
  resetWorld()
  Object.assign(memberById(CLIENT)!, { coins: 10_000_000, amount: 10_000_000 })
})

const order = (sn: unknown) => orders().get(String(sn))!
const holds = ({ code = 1, error_code = 0 }: Outcome) => Number(code) > 0 && Number(error_code) === 0
const purses = () => (({ coins, amount }: Member) => ({ coins, amount }))(memberById(CLIENT)!)

const ticketed = () => scheduledLives().find(({ room, appointment }) => room.anchorId === ANCHOR && appointment.price)!
const group = () => supervisionGroups().find(({ kind, starts }) => kind === 1 && starts > daysAgo(0))!
const enrol = async (id: number, whom: object = { zixun_222: 1 }, by = CLIENT) =>
  order((await ask(by, enrolInClass, { id, minge_222: 0, from_id: COUNSELLOR, ...whom } as never)).orderno)

interface Kind {
  /** Of several, the first is the order, and the others have joined it. */
  buy(pay: (sn: unknown) => void): unknown
  callOff(bought: Order): unknown
}
const KINDS: Record<string, Kind> = {
  'a consultation': {
    buy(pay) {
      habitsOf(COUNSELLOR).acceptsByHand = true
      pay(placeConsultation({ clientId: CLIENT, serviceId: 1001 }).sn)
    },
    callOff: ({ id }) => ask(CLIENT, cancelOrder, { order_id: id }),
  },
  'a need with thank money': {
    async buy(pay) {
      const wish = { title: [], content: '', c_class_id: [11], price: 60, protocol: 1, id: 1, type_id: 1, duration: 3600 }
      pay((await ask(CLIENT, publishNeed, wish as never)).order_id)
      const { id } = needsPublishedBy(memberById(CLIENT)!)[0]!
      pay((await ask(CLIENT, rematch, { type: Rematch.raised, id, price: '20' })).order_id)
    },
    callOff: ({ id }) => ask(CLIENT, actOnNeed, { id, status: DemandAction.endMatching }),
  },
  'a seat in a class': {
    buy: async pay => pay((await enrol(SampleClass.forStudents)).sn),
    callOff: ({ id }) => ask(CLIENT, cancelEnrolment, { order_id: id }),
  },
  'a supervision': {
    buy: async pay => pay((await ask(CLIENT, orderPlace, { sid: group().id, from_id: 0, mobile: '', log_id: 0 })).sn),
    callOff: ({ id }) => ask(CLIENT, cancelSupervision, { id }),
  },
  'a live ticket': {
    buy: async pay =>
      pay((await ask(CLIENT, orderScheduledLive, { live_id: ticketed().appointment.id } as never)).response_data?.sn),
    callOff: () => refundTickets(ticketed().appointment),
  },
  'a place in a group purchase': {
    async buy(pay) {
      const { group_id } = await ask(CLIENT, startGroup, { project_id: Sample.grouped } as never)
      pay((await ask(CLIENT, groupOrder, { project_id: Sample.grouped, group_id } as never)).sn)
    },
    callOff: ({ detail }) => ask(CLIENT, leaveCourseGroup, (detail as { group: { id: number } }).group),
  },
  'a deposit': {
    buy: async pay => pay((await ask(CLIENT, depositOrder, { type: 2 })).response_data?.sn),
    callOff: () => ask(CLIENT, returnDeposit, { type: 2, pay_password: PIN }),
  },
}

test.for(
  Object.keys(KINDS).flatMap(kind =>
    [[PayType.coins], [PayType.earnings], [PayType.wechat], [PayType.wechat, PayType.coins]].map(ways => [kind, ways] as const),
  ),
)('%s that was paid by %j goes back the same way', async ([kind, ways]) => {
  const before = purses()
  const bought: Order[] = []
  await KINDS[kind]!.buy(sn => {
    settle(order(sn), ways[bought.length % ways.length]!)
    bought.push(order(sn))
  })
  const spent = bills().slice(0, bought.length)
  expect(bought.map(({ status }) => status)).not.toContain('unpaid')
  await KINDS[kind]!.callOff(bought[0]!)
  expect(purses()).toEqual(before)
  const back = bills().filter(({ direction, sn }) => direction === 'in' && spent.some(one => one.sn === sn))
  const flows = (rows: typeof spent) => rows.map(({ payType, fen }) => `${payType} ${fen}`).sort()
  expect(flows(back)).toEqual(flows(spent))
})

const ONCE: Record<string, Kind['buy']> = {
  'a place in an activity': async pay => {
    const { province_id, city_id, area_id } = placeIn('北京')
    const sent = { active_id: 1, my_name: '林晓', my_mobile: '13800000001', province_id, city_id, area_id }
    pay((await ask(CLIENT, createActivityOrder, sent)).response_data?.lists)
  },
  ...Object.fromEntries(
    ['a seat in a class', 'a supervision', 'a live ticket', 'a deposit'].map(kind => [kind, KINDS[kind]!.buy]),
  ),
}
test.for(Object.keys(ONCE))('%s is paid once, though it was ordered twice', async kind => {
  const placed: Order[] = []
  for (let nth = 0; nth < 2; nth++) await ONCE[kind]!(sn => void placed.push(order(sn)))
  const before = purses()
  for (const one of placed) settle(one, PayType.coins)
  expect([placed.map(({ status }) => status), before.coins - purses().coins]).toEqual([['paid', 'unpaid'], placed[0]!.fen])
})

test('an order that waits in the hall goes to nobody who has blocked its client', async () => {
  const grabbed = pool().find(({ clientId, counsellorId }) => clientId === CLIENT && counsellorId === COUNSELLOR)!
  const waiting = Object.assign(grabbed, { kind: PoolMode.group })
  const confirm = async () => [
    holds(await ask(CLIENT, confirmPending, { id: waiting.id })),
    consultationsOf(memberById(CLIENT)!).length,
  ]
  const had = consultationsOf(memberById(CLIENT)!).length
  await ask(COUNSELLOR, block, { to_member_id: CLIENT })
  const refused = await confirm()
  await ask(COUNSELLOR, unblock, { to_member_id: CLIENT })
  expect([refused, await confirm()]).toEqual([
    [false, had],
    [true, had + 1],
  ])
})

test('what costs nothing and was refused isn’t had later by surprise', async () => {
  const talk = placeConsultation({ clientId: CLIENT, serviceId: 1001, listPrice: 0 })
  const isHad = async () => (await ask(NEWCOMER, ledger, { page: 1, num: 5 } as never), paymentOf(talk).status === 'paid')
  blockedBy(COUNSELLOR).add(CLIENT)
  const atOnce = await isHad()
  blockedBy(COUNSELLOR).delete(CLIENT)
  expect([atOnce, await isHad()]).toEqual([false, false])
})

test('an order that its client gives back waits in the hall anew, whenever it was paid, and is refunded once', async () => {
  const waiting = Object.assign(
    pool().find(({ clientId, counsellorId }) => clientId === CLIENT && counsellorId)!,
    {
      paidAt: daysAgo(9),
      waitsSince: daysAgo(9),
    },
  )
  const before = purses().coins
  const gained = async () => (await ask(CLIENT, ledger, { page: 1, num: 5 } as never), purses().coins - before)
  await ask(CLIENT, refusePending, { id: waiting.id })
  const atOnce = await gained()
  waiting.waitsSince = daysAgo(3.1)
  expect([atOnce, await gained(), await gained()]).toEqual([0, waiting.fen, waiting.fen])
})

test.for([
  ['a class', SampleClass.affordable],
  ['a free class', SampleClass.free],
] as const)('what has moved to %s that is then called off comes back whole', async ([, into]) => {
  const before = purses()
  const seat = paid(await enrol(SampleClass.forStudents))
  const { sn } = await ask(CLIENT, rebook, { project_id: into, coupons_id: 0, order_id: seat.id, old_project_id: 0 })
  const moved = order(sn)
  settle(moved, PayType.earnings)
  const leave = async () => holds(await ask(CLIENT, cancelEnrolment, { order_id: moved.id }))
  const early = await leave()
  offlineCourseById(into)!.cancelled = true
  expect([early, await leave(), purses()]).toEqual([false, true, before])
})

/** Each is lodged by who can, and asked back at once. */
const DEPOSITS: Record<string, [by: number, lodge: () => Promise<unknown>, askBack: (fen: number) => Promise<unknown>]> = {
  'of a level': [
    COUNSELLOR,
    async () => (await ask(COUNSELLOR, gradeDepositOrder, undefined)).sn,
    fen => ask(COUNSELLOR, moveDeposit, { amount: String(fen / 100), pay_password: PIN }),
  ],
  'of a live cart': [
    ANCHOR,
    async () => (await ask(ANCHOR, returnCarDeposit, undefined), (await ask(ANCHOR, openCart, undefined)).prove_id),
    () => ask(ANCHOR, returnCarDeposit, undefined),
  ],
}
test.for(Object.keys(DEPOSITS).flatMap(what => [PayType.coins, PayType.earnings].map(way => [what, way] as const)))(
  'the deposit %s that was paid by %i goes back to that purse',
  async ([what, way]) => {
    const [by, lodge, askBack] = DEPOSITS[what]!
    const member = Object.assign(memberById(by)!, { coins: 100_000 })
    const lodged = order(await lodge())
    const before = [member.coins, member.amount]
    settle(lodged, way)
    expect([member.coins, member.amount]).not.toEqual(before)
    await askBack(lodged.fen)
    expect([member.coins, member.amount]).toEqual(before)
  },
)

test('a counsellor’s deposit stays until what somebody has paid them for is over, and no complaint about it is open', async () => {
  needsClaimedBy(memberById(ANCHOR)!).forEach(need => finishNeed(need))
  const askBack = async () => holds(await ask(ANCHOR, returnDeposit, { type: 2, pay_password: PIN }))
  const talk = placeConsultation({ clientId: CLIENT, serviceId: 1001, counsellorId: ANCHOR })
  settle(paymentOf(talk), PayType.coins)
  const held = [await askBack()]
  finish(talk)
  await ask(CLIENT, addAfterSale, { order_id: talk.id, order_type: '2', reason_id: '201', content: '' } as never)
  held.push(await askBack())
  decide('afterSale', afterSales().at(-1)!.id, '双方已协商')
  expect([...held, await askBack()]).toEqual([false, false, true])
})

test('a need is offered to, and claimed by, counsellors of the grade that its client has paid for', async () => {
  const [need] = needs().filter(one => one.detail.state === DemandState.waiting && one.detail.grade > 1)
  const counsellor = counsellorById(COUNSELLOR)!
  async function claim(grade: number) {
    counsellor.grade = grade
    const { data } = await ask(COUNSELLOR, needList, { type: DemandListType.open, status: 0, page: 1, num: 100 } as never)
    return [data!.some(({ id }) => id === need!.id), holds(await ask(COUNSELLOR, claimNeed, { id: need!.id, gradetype: grade }))]
  }
  expect([await claim(need!.detail.grade - 1), await claim(need!.detail.grade)]).toEqual([
    [false, false],
    [true, true],
  ])
})

test('a store’s yearly fee goes back where nobody answers, and has had its year where somebody did', async () => {
  async function joins(then: Partial<Affiliation>) {
    Object.assign(memberById(COUNSELLOR)!, { coins: 100_000 })
    const { response_data } = await ask(COUNSELLOR, changeAffiliation, { store_id: 1, id: 1, status: AffiliationState.waiting })
    settle(order(response_data?.sn), PayType.coins)
    const one = Object.assign(affiliations()[0]!, then)
    await ask(CLIENT, ledger, { page: 1, num: 5 } as never)
    const told = [COUNSELLOR, ANCHOR].map(id => inboxOf(id).notices[0]?.text)
    return [affiliations().includes(one), memberById(COUNSELLOR)!.coins, ...told]
  }
  const { affiliated } = AffiliationState
  expect(await joins({ applied: daysAgo(31) })).toEqual([
    false,
    100_000,
    expect.stringContaining('已退回'),
    expect.stringContaining('没有等到答复'),
  ])
  expect(await joins({ status: affiliated, decided: daysAgo(367) })).toEqual([
    false,
    50_000,
    expect.stringContaining('满一年'),
    expect.stringContaining('满一年'),
  ])
  await joins({})
  await ask(COUNSELLOR, changeAffiliation, { store_id: 1, id: 1, status: AffiliationState.ended })
  expect(memberById(COUNSELLOR)!.coins).toBe(100_000)
  expect((await joins({ status: affiliated, decided: daysAgo(364) })).slice(0, 2)).toEqual([true, 50_000])
})

test('an order has one after-sale, which ends with it, and its coupon comes back once', async () => {
  const coupon = couponsOf(memberById(CLIENT)!).find(({ definition }) => definition === Def.counselling)!
  const buy = () => {
    const talk = placeConsultation({ clientId: CLIENT, serviceId: 1001, couponId: coupon.id })
    settle(paymentOf(talk), PayType.coins)
    return talk
  }
  const talk = buy()
  const complain = async (order_type: string) =>
    holds(await ask(CLIENT, addAfterSale, { order_id: talk.id, order_type, reason_id: `${order_type}01`, content: '' } as never))
  expect([await complain('2'), await complain('3')]).toEqual([true, false])
  const { id } = afterSales().at(-1)!
  callOff(talk)
  expect([coupon.used, decide('afterSale', id)]).toEqual([false, false])
  buy()
  giveBack(talk)
  expect(coupon.used).toBe(true)
})

interface Earning {
  /** Gives the order, paid. */
  sell(): Promise<Order> | Order
  as: 'seller' | 'promoter' | 'shop'
  callOff(sold: Order): unknown
  /** From then on nobody can call it off. */
  finish(sold: Order): void
}
/** The platform passes the share of whoever has brought the buyer. */
const passed = (sold: Order, as: 'promotion' | 'shopShare') => {
  expect(decide(as, sold.id)).toBe(true)
  return sold
}
const paid = (sold: Order) => (settle(sold, PayType.coins), sold)
const booked = (through: object) => {
  habitsOf(COUNSELLOR).acceptsByHand = true
  return paid(paymentOf(placeConsultation({ clientId: CLIENT, serviceId: 1001, ...through })))
}
const end = (sold: Order) => {
  accept(sold.detail as Consultation)
  finish(sold.detail as Consultation)
}
const EARNINGS: Record<string, Earning> = {
  'the ticket of a live': {
    sell: async () =>
      paid(order((await ask(CLIENT, orderScheduledLive, { live_id: ticketed().appointment.id } as never)).response_data?.sn)),
    as: 'seller',
    callOff: () => refundTickets(ticketed().appointment),
    finish() {
      const show = Object.assign(beginShow(roomOf(ANCHOR)!, 'pushed'), { begunAt: daysAgo(0.1) })
      Object.assign(ticketed().appointment, { at: daysAgo(0.1), show })
      closeShow(roomOf(ANCHOR)!)
    },
  },
  'a seat in a class': {
    sell: async () => passed(paid(await enrol(SampleClass.forStudents)), 'promotion'),
    as: 'promoter',
    callOff: KINDS['a seat in a class']!.callOff,
    finish: ({ detail }) => void ((detail as Seat).course.starts = daysAgo(1)),
  },
  'a supervision': {
    async sell() {
      const { sn } = await ask(CLIENT, orderPlace, { sid: group().id, from_id: COUNSELLOR, mobile: '', log_id: 0 })
      return passed(paid(order(sn)), 'promotion')
    },
    as: 'promoter',
    callOff: KINDS['a supervision']!.callOff,
    finish: ({ detail }) => void ((detail as Place).group.starts = daysAgo(1)),
  },
  'a consultation, by a link': {
    sell: () => passed(booked({ referrerId: ANCHOR }), 'promotion'),
    as: 'promoter',
    callOff: KINDS['a consultation']!.callOff,
    finish: end,
  },
  'a consultation, in a shop': {
    sell: () => passed(booked({ shopId: ANCHOR }), 'shopShare'),
    as: 'shop',
    callOff: KINDS['a consultation']!.callOff,
    finish: end,
  },
}

test.for(Object.keys(EARNINGS))('what others earn by %s can be spent once it can’t be called off any more', async kind => {
  const { sell, as, callOff, finish } = EARNINGS[kind]!
  for (const kept of [0, 0.5, 1]) {
    resetWorld()
    memberById(CLIENT)!.coins = 10_000_000
    const sold = await sell()
    const share = sold.shares!.find(one => one.as === as)!
    const earner = memberById(share.member)!
    const had = earner.amount
    const waiting = async () =>
      (await ask(earner.id, ledger, { page: 1, num: 5 } as never)).data?.filter(({ title }) => title?.endsWith('（待结算）'))
        .length
    expect([share.fen > 0, await waiting(), leftoversOf(earner).some(({ title }) => title === '待结算')]).toEqual([true, 1, true])
    const whole = share.fen
    if (kept === 0.5) refundPart(sold, kept)
    if (kept) finish(sold)
    else await callOff(sold)
    expect([await waiting(), earner.amount - had]).toEqual([0, Math.floor(whole * kept)])
  }
})

test.for([
  ['the ticket', true],
  ['the fee at the door', false],
] as const)('%s of a live that breaks off lets its buyer in when it goes on, and else comes back', async ([, isAnnounced]) => {
  const [room, buyer] = [roomOf(ANCHOR)!, Object.assign(memberById(NEWCOMER)!, { coins: 100_000 })]
  const { id, at } = ticketed().appointment
  const begin = () =>
    ask(ANCHOR, beginOrScheduleShow, {
      ...ANNOUNCED,
      state: 1,
      GroupId: room.number,
      price: 90,
      appointment_id: isAnnounced ? id : 0,
    } as never)
  const isLetIn = () => verdictOn(room, 'interactive', buyer).is === 'granted'
  if (isAnnounced) paid(order((await ask(NEWCOMER, orderScheduledLive, { live_id: id } as never)).response_data?.sn))
  await begin()
  if (!isAnnounced) paid(orderViewing(room, buyer))
  const letIn = [buyer.coins < 100_000 && isLetIn()]
  closeShow(room)
  await begin()
  letIn.push(isLetIn())
  closeShow(room)
  vi.useFakeTimers({ toFake: ['Date'], now: (at + DAY + 1) * 1000 })
  await ask(CLIENT, ledger, { page: 1, num: 5 } as never)
  vi.useRealTimers()
  expect([letIn, buyer.coins]).toEqual([[true, true], 100_000])
})

/** Each takes an amount in fen; those that are typed in CNY turn it. */
const TYPED: Record<string, (fen: number) => Promise<Outcome>> = {
  'a live': fen => ask(ANCHOR, beginOrScheduleShow, { ...ANNOUNCED, GroupId: roomOf(ANCHOR)!.number, price: fen / 100 } as never),
  'a morning meeting': fen => ask(ANCHOR, createMeeting, { appointment_title: '晨会', price: fen, datetime: TOMORROW } as never),
  'a recording': fen => ask(ANCHOR, setPlaybackAccess, { log_id: 21, type: 3, price: String(fen / 100) }),
  'a commission': fen => ask(ANCHOR, commissionOrder, { store_id: 1, to_member_id: 111, amount: fen }),
  'a share’s price': fen => ask(COUNSELLOR, setSharePrice, { id: 1002, share_price: fen / 100 } as never),
  'a privilege': fen =>
    ask(COUNSELLOR, publishTier, { type: 1, price: fen / 100, from_member_id: COUNSELLOR, monthid: '1' } as never),
  'a tip': fen => ask(CLIENT, tipOrder, { article_id: 34, price: fen } as never),
  'thank money': fen =>
    ask(needById(SeededNeed.open)!.member, rematch, { type: Rematch.raised, id: SeededNeed.open, price: String(fen / 100) }),
  coins: fen => ask(CLIENT, rechargeOrder, { amount: fen, amount_giving: 0 }),
}
const TOMORROW = `${formatTime(daysAgo(-1))} 20:00`
const ANNOUNCED = { state: 2, title: '睡前放松', ptime: TOMORROW, roomtype: 0, roomtypegroup: 0, cipher: '', identify: '' }
test.for(Object.keys(TYPED))('the amount of %s has bounds', async what => {
  const taken = []
  for (const fen of [5000, -5000, 1e12]) taken.push(holds(await TYPED[what]!(fen)))
  expect(taken).toEqual([true, false, false])
})

const MOBILE = '13800000004'
async function comeBack() {
  const once = memberByMobile(MOBILE)!
  Object.assign(once, { coins: 0, amount: 0 })
  expect(await ask(once.id, cancelAccount, undefined)).toMatchObject({ status: 1 })
  await ask(undefined, register, { mobile: MOBILE, code: SMS_CODE, nickname: '又来了', from_member_id: String(CLIENT) } as never)
  return memberByMobile(MOBILE)!
}
test.for<[what: string, give: (to: Member) => Promise<unknown>]>([
  ['a newcomer’s coupon', async ({ id }) => holds(await ask(id, grantCoupons, { mode: 1 } as never))],
  ['the inviter’s coupon', async ({ id }) => holds(await ask(id, grantCoupons, { mode: 2, member_id: CLIENT } as never))],
  ['a free coupon', async ({ id }) => holds(await ask(id, orderCoupon, { id: Def.goodNight.id, buy_type: 1 } as never))],
])('%s is given once to a person, also after a new registration', async ([, give]) => {
  expect(await give(memberByMobile(MOBILE)!)).toBe(true)
  expect(await give(memberByMobile(MOBILE)!)).toBe(false)
  const points = memberById(CLIENT)!.integral
  const again = await comeBack()
  expect([again.id === NEWCOMER, again.nickname, await give(again)]).toEqual([false, '又来了', false])
  expect(memberById(CLIENT)!.integral).toBe(points)
})

test('a voucher whose order is called off comes back in place of the next one', async () => {
  const claim = async () => holds(await ask(NEIGHBOUR, claimVoucher, { id: 41 }))
  const own = () => couponsOf(memberById(NEIGHBOUR)!).filter(({ definition }) => definition.id === 41)
  expect([await claim(), await claim()]).toEqual([true, false])
  const seat = await enrol(SampleClass.forStudents, { zixun_222: 1, voucher_id: own()[0]!.id }, NEIGHBOUR)
  settle(seat, PayType.wechat)
  expect([own().length, await claim()]).toEqual([0, true])
  await ask(NEIGHBOUR, cancelEnrolment, { order_id: seat.id })
  expect([own().length, await claim()]).toEqual([1, false])
})

test('a seat belongs to its member, not to all who have no phone number either', async () => {
  const [one, other] = [NEIGHBOUR, NEIGHBOUR + 1].map(id => Object.assign(memberById(id)!, { mobile: '' }))
  settle(await enrol(SampleClass.forStudents, { zixun_222: 1 }, one!.id), PayType.wechat)
  const course = offlineCourseById(SampleClass.forStudents)!
  expect([one, other].map(member => isEnrolled(member, course))).toEqual([true, false])
})

test('a course that came with two seats goes with the last of them', async () => {
  const { id, giftCourseId } = offlineCourses().find(one => one.giftCourseId && !hasBegun(one))!
  const seats = [{ zixun_222: 1 }, { zixun_222: 2, name2: '小北', mobile2: '13900000000' }]
  const kept = []
  for (const whom of seats) settle(await enrol(id, whom, NEWCOMER), PayType.wechat)
  for (const { id } of enrolmentsOf(memberById(NEWCOMER)!)) {
    kept.push(owns(NEWCOMER, giftCourseId))
    await ask(NEWCOMER, cancelEnrolment, { order_id: id })
  }
  expect([...kept, owns(NEWCOMER, giftCourseId)]).toEqual([true, true, false])
})

test('an upgrade is paid at the price of its day', async () => {
  const sold = order((await ask(COUNSELLOR, orderVip, { id: 21, is_up: 1 })).response_data?.sn)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY * 1000 })
  const late = settle(sold, PayType.wechat)
  vi.useRealTimers()
  expect([late, settle(sold, PayType.wechat)]).toMatchObject([{ text: '升级价格每天更新，请重新下单' }, { msg: '支付成功' }])
})

test('the older booking costs what the newer does', async () => {
  const slots = { subscribe_id: 1002, advisory_type: 2, str_date: formatTime(daysAgo(-5)), detail: '14:00-15:00' }
  const prices = [await ask(ANCHOR, orderSlots, slots), await ask(ANCHOR, orderService, slots)].map(
    ({ response_data }) => response_data?.price,
  )
  expect(prices[0]).toBe(prices[1])
  expect(Number(prices[0])).toBeLessThan(serviceById(1002)!.price)
})

test('nobody hears of earnings that were taken back before they could be told', async () => {
  const news = async () => (await ask(COUNSELLOR, moneyNotices, undefined)).data?.map(({ title }) => title)
  await news()
  const [kept, returned] = [booked({}), booked({})]
  ;[kept, returned].forEach(end)
  refund(returned)
  expect(await news()).toEqual(['咨询收益'])
})

test('a coupon whose card is taken back before anybody has claimed it stays with its giver', async () => {
  const held = () => couponsOf(memberById(CLIENT)!).some(({ id }) => id === 5)
  const { ID } = say(CLIENT, COUNSELLOR, {
    type: 'TIMCustomElem',
    payload: writeCard('coupon', '', { title: '', pageUrl: '', imageUrl: '', couponId: 5, from_id: CLIENT }),
  })
  await ask(CLIENT, takeGivenCoupon, { id: 5 })
  const given = !held()
  revoke(String(CLIENT), ID)
  expect([given, held()]).toEqual([true, true])
})
