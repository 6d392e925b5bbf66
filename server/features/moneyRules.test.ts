/**
 * What was paid, given or promised stays so: the rules that hold for whatever is sold, as docs/servers.md lists them. Each row
 * is one kind of order, or one way to gain by it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { grantCoupons } from '@/core/api'
import { formatTime } from '@/core/time'
import type { Outcome } from '@/core/endpoints'
import { register } from '@/features/account/registration/api'
import { cancelAccount } from '@/features/account/settings/api'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { tipOrder } from '@/features/content/attachments/api'
import { unlockCase } from '@/features/content/cases/api'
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
import { orderPrivilege, publishTier } from '@/features/counselling/privileges/api'
import { cancelEnrolment } from '@/features/courses/enrolled/api'
import { enrolInClass, rebook } from '@/features/courses/enrolment/api'
import { groupOrder, ownOrder, startGroup } from '@/features/courses/purchase/api'
import { PoolMode, refusePending } from '@/features/calls/pendingOrders/api'
import { addAfterSale } from '@/features/help/support/api'
import { moneyNotices } from '@/features/home/homeTab/api'
import { createActivityOrder } from '@/features/home/banners/api'
import { block, unblock } from '@/features/kit/people/api'
import { writeCard } from '@/features/kit/sending/cards'
import { openCart } from '@/features/live/commerce/api'
import { createMeeting } from '@/features/live/meetings/api'
import { cancelInteractiveShow } from '@/features/live/previews/api'
import { orderScheduledLive } from '@/features/live/products/api'
import { setPlaybackAccess } from '@/features/live/roomNews/api'
import { beginOrScheduleShow } from '@/features/live/show/api'
import { claimRoomCoupon } from '@/features/live/vouchers/api'
import { orderVip } from '@/features/memberships/grades/api'
import { orderCoupon, registerAndOrder } from '@/features/money/couponShop/api'
import { DepositKind, depositOrder, returnDeposit } from '@/features/money/deposits/api'
import { moveDeposit } from '@/features/money/earnings/api'
import { rechargeOrder } from '@/features/money/payment/api'
import { PayType } from '@/features/money/payment/payTypes'
import { claimVoucher } from '@/features/money/vouchers/api'
import { ledger, returnCarDeposit } from '@/features/money/wallet/api'
import { cancelOrder, closingQuestion, finishConsultation, orderLists } from '@/features/orders/records/api'
import { giveCoupon, giveCourse, giveGrade } from '@/features/promotion/gifts/api'
import { cancelSupervision, leaveCourseGroup } from '@/features/promotion/groupLists/api'
import { orderPlace } from '@/features/promotion/supervision/api'
import {
  AFFILIATION_FEE,
  AffiliationState,
  askAffiliation,
  changeAffiliation,
  commissionOrder,
  decideAffiliation,
} from '@/features/stores/affiliation/api'
import { md5 } from '@/platform/md5'
import { revoke, say } from '@server/messaging/chats'
import { catchUp } from '@server/frame'
import { decide } from '@server/reviews'
import { SeededNeed } from './counselling/needSeeds'
import { leftoversOf } from '@server/world/account/leftovers'
import { type Member, memberById, memberByMobile, members, PIN, SMS_CODE } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { caseById } from '@server/world/content/articles'
import { type Consultation, consultationsOf, cut, paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { counsellorById, serviceById } from '@server/world/counselling/counsellors'
import { habitsOf } from '@server/world/counselling/openSettings'
import { accept, callOff, finish, giveBack } from '@server/world/counselling/consultationSteps'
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
import { FREE_LIVE } from '@server/world/live/seeds'
import { vouchers } from '@server/world/live/vouchers'
import { couponsOf, Def } from '@server/world/money/coupons'
import { bills, spend } from '@server/world/money/wallet'
import { afterSales } from '@server/world/orders/afterSales'
import { type Order, orders, refund, refundPart, settle } from '@server/world/orders/orders'
import { refundTickets } from '@server/world/orders/seats'
import { giftStocks } from '@server/world/promotion/gifts'
import { type Place, supervisionGroups } from '@server/world/promotion/supervision'
import { DAY, daysAgo, resetWorld } from '@server/world/state'
import { type Affiliation, affiliations } from '@server/world/stores/affiliations'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER, NEIGHBOUR] = [1, 2, 3, 4, 201]
/** What everybody has in each of their two purses when a row begins, in fen. */
const RICH = 10_000_000
const isNew = ({ id }: { id: number }) => id > 10_000
/** Time stands still otherwise. */
const daysLater = (days: number) => vi.setSystemTime(Date.now() + days * DAY * 1000)

beforeEach(() => {
  daysLater(0)
  resetWorld()
  for (const member of members()) Object.assign(member, { coins: RICH, amount: RICH })
})

/** What has moved in or out of a purse since the row began, by the ledger: in total, or for one order. */
const moved = (id: number, way: number, sn?: string) =>
  bills()
    .filter(bill => isNew(bill) && bill.member === id && bill.payType === way && (!sn || bill.sn === sn))
    .reduce((sum, { direction, fen }) => sum + (direction === 'in' ? fen : -fen), 0)

/** What somebody will read that they have earned by an order. */
const toldOf = (id: number, sn: string) =>
  inboxOf(id).money.reduce((sum, one) => sum + (one.sn === sn ? Number(one.amount) : 0), 0)

/** Whatever a row is about: both purses of everybody agree with the ledger, and so does what they are told that they have earned. */
afterEach(() => {
  vi.useRealTimers()
  for (const { id, coins, amount } of members()) {
    const had = isNew({ id }) ? 0 : RICH
    expect([id, coins, amount]).toEqual([id, had + moved(id, PayType.coins), had + moved(id, PayType.earnings)])
    for (const { sn } of inboxOf(id).money) if (sn) expect(toldOf(id, sn)).toBe(moved(id, PayType.earnings, sn))
  }
})

const order = (sn: unknown) => orders().get(String(sn))!
const paid = (sold: Order) => (settle(sold, PayType.coins), sold)
const holds = ({ code = 1, error_code = 0 }: Outcome) => Number(code) > 0 && Number(error_code) === 0
const purses = (id = CLIENT) => (({ coins, amount }: Member) => ({ coins, amount }))(memberById(id)!)

/** What anybody but the client has read since the row began, the newest first. */
const heard = () => {
  const others = members().filter(({ id }) => id !== CLIENT)
  return others.flatMap(({ id }) => inboxOf(id).notices.flatMap(notice => (isNew(notice) ? [[id, notice.text]] : [])))
}

const ticketed = () => scheduledLives().find(({ room, appointment }) => room.anchorId === ANCHOR && appointment.price)!
const group = () => supervisionGroups().find(({ kind, starts }) => kind === 1 && starts > daysAgo(0))!
const enrol = async (id: number, whom: object = { zixun_222: 1 }, by = CLIENT) =>
  order((await ask(by, enrolInClass, { id, minge_222: 0, from_id: COUNSELLOR, ...whom })).orderno)

const TOMORROW = `${formatTime(daysAgo(-1))} 20:00`
const ANNOUNCED = { state: 2, title: '睡前放松', ptime: TOMORROW, roomtype: 0, roomtypegroup: 0, cipher: '', identify: '' }

interface Kind {
  /** Pays each of its orders: the first is the one to call off, the others are additions to it. */
  buy(pay: (sn: unknown) => void): unknown
  callOff(bought: Order): unknown
  /** Who is told of the purchase and of its end. */
  seller?: number
}
const KINDS: Record<string, Kind> = {
  'a consultation': {
    buy(pay) {
      habitsOf(COUNSELLOR).acceptsByHand = true
      pay(placeConsultation({ clientId: CLIENT, serviceId: 1001 }).sn)
    },
    callOff: ({ id }) => ask(CLIENT, cancelOrder, { order_id: id }),
    seller: COUNSELLOR,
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
    seller: ANCHOR,
  },
  'a supervision': {
    buy: async pay => pay((await ask(CLIENT, orderPlace, { sid: group().id, from_id: 0, mobile: '', log_id: 0 })).sn),
    callOff: ({ id }) => ask(CLIENT, cancelSupervision, { id }),
    get seller() {
      return group().organiserId
    },
  },
  'a live ticket': {
    buy: async pay => pay((await ask(CLIENT, orderScheduledLive, { live_id: ticketed().appointment.id })).response_data?.sn),
    callOff: () => refundTickets(ticketed().appointment),
    seller: ANCHOR,
  },
  'a place in a group purchase': {
    async buy(pay) {
      const { group_id } = await ask(CLIENT, startGroup, { project_id: Sample.grouped })
      pay((await ask(CLIENT, groupOrder, { project_id: Sample.grouped, group_id })).sn)
    },
    callOff: ({ detail }) => ask(CLIENT, leaveCourseGroup, (detail as { group: { id: number } }).group),
  },
  'a deposit': {
    buy: async pay => pay((await ask(CLIENT, depositOrder, { type: 2 })).response_data?.sn),
    callOff: () => ask(CLIENT, returnDeposit, { type: 2, pay_password: PIN }),
  },
}

const refunded = expect.stringMatching('^林晓.+，订单已取消并退款')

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

describe('a refund goes back payment by payment', () => {
  test.for(
    Object.keys(KINDS).flatMap(kind =>
      [[PayType.coins], [PayType.earnings], [PayType.wechat], [PayType.wechat, PayType.coins]].map(ways => [kind, ways] as const),
    ),
  )('%s that was paid by %j goes back the same way', async ([kind, ways]) => {
    const before = purses()
    const bought: Order[] = []
    const { buy, callOff, seller } = KINDS[kind]!
    await buy(sn => {
      settle(order(sn), ways[bought.length % ways.length]!)
      bought.push(order(sn))
    })
    const spent = bills().slice(0, bought.length)
    expect(bought.map(({ status }) => status)).not.toContain('unpaid')
    await callOff(bought[0]!)
    expect(purses()).toEqual(before)
    const back = bills().filter(({ direction, sn }) => direction === 'in' && spent.some(one => one.sn === sn))
    const flows = (rows: typeof spent) => rows.map(({ payType, fen }) => `${payType} ${fen}`).sort()
    expect(flows(back)).toEqual(flows(spent))
    expect(heard()).toEqual(seller ? [refunded, expect.stringMatching(/^林晓/)].map(text => [seller, text]) : [])
  })

  test.for([
    ['a class', SampleClass.affordable, 2000],
    ['a free class', SampleClass.free, 5000],
    ['a class, out of one that was called off,', SampleClass.affordable, 0],
  ] as const)('to move to %s costs its fee, and if that is called off, all comes back', async ([, into, fee]) => {
    const before = purses()
    const seat = paid(await enrol(SampleClass.forStudents))
    offlineCourseById(SampleClass.forStudents)!.cancelled = !fee
    const { sn } = await ask(CLIENT, rebook, { project_id: into, coupons_id: 0, order_id: seat.id, old_project_id: 0 })
    if (sn) settle(order(sn), PayType.earnings)
    const [next] = enrolmentsOf(memberById(CLIENT)!)
    expect([next!.detail.course.id, before.amount - purses().amount]).toEqual([into, fee])
    const leave = async () => holds(await ask(CLIENT, cancelEnrolment, { order_id: next!.id }))
    const early = await leave()
    const course = offlineCourseById(into)!
    course.cancelled = true
    expect([early, await leave(), purses()]).toEqual([false, true, before])
    expect(heard()).toContainEqual([course.sponsorId, refunded])
  })

  test.for(Object.keys(DEPOSITS).flatMap(what => [PayType.coins, PayType.earnings].map(way => [what, way] as const)))(
    'the deposit %s that was paid by %i goes back to that purse',
    async ([what, way]) => {
      const [by, lodge, askBack] = DEPOSITS[what]!
      const lodged = order(await lodge())
      const before = purses(by)
      settle(lodged, way)
      expect(purses(by)).not.toEqual(before)
      await askBack(lodged.fen)
      expect(purses(by)).toEqual(before)
    },
  )

  test('who buys alone the course for whose group they wait gets the money of that back', async () => {
    const { group_id } = await ask(CLIENT, startGroup, { project_id: Sample.grouped })
    const place = paid(order((await ask(CLIENT, groupOrder, { project_id: Sample.grouped, group_id })).sn))
    const own = paid(order((await ask(CLIENT, ownOrder, { project_id: Sample.grouped })).response_data?.sn))
    catchUp()
    expect([place.status, own.status]).toEqual(['refunded', 'paid'])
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
    const gained = async () => (await ask(CLIENT, ledger, { page: 1, num: 5 }), purses().coins - before)
    await ask(CLIENT, refusePending, { id: waiting.id })
    const atOnce = await gained()
    waiting.waitsSince = daysAgo(3.1)
    expect([atOnce, await gained(), await gained()]).toEqual([0, waiting.fen, waiting.fen])
  })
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
const booked = (through: object) => {
  habitsOf(COUNSELLOR).acceptsByHand = true
  return paid(paymentOf(placeConsultation({ clientId: CLIENT, serviceId: 1001, ...through })))
}
const end = (sold: Order) => {
  accept(sold.detail as Consultation)
  finish(sold.detail as Consultation)
}
const privileged = async (noble_id: number) => paid(order((await ask(CLIENT, orderPrivilege, { noble_id })).data?.sn))
const EARNINGS: Record<string, Earning> = {
  'the ticket of a live': {
    sell: async () =>
      paid(order((await ask(CLIENT, orderScheduledLive, { live_id: ticketed().appointment.id })).response_data?.sn)),
    as: 'seller',
    callOff: () => refundTickets(ticketed().appointment),
    finish() {
      const show = Object.assign(beginShow(roomOf(ANCHOR)!, 'pushed'), { begunAt: daysAgo(0.1) })
      Object.assign(ticketed().appointment, { at: daysAgo(0.1), show })
      closeShow(roomOf(ANCHOR)!)
    },
  },
  'a privilege': {
    sell: () => privileged(1),
    as: 'seller',
    callOff: ({ id }) => ask(CLIENT, finishConsultation, { id }),
    finish: () => daysLater(31),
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

describe('what sellers, promoters and shops earn can be seen at once', () => {
  test.for(Object.keys(EARNINGS).flatMap(kind => [0, 0.5, 1].map(kept => [kind, kept] as const)))(
    'what others earn by %s can be spent once it can’t be called off any more (kept: %d)',
    async ([kind, kept]) => {
      const { sell, as, callOff, finish } = EARNINGS[kind]!
      const sold = await sell()
      const share = sold.shares!.find(one => one.as === as)!
      const earner = memberById(share.member)!
      const waiting = async () =>
        (await ask(earner.id, ledger, { page: 1, num: 5 })).data?.filter(({ title }) => title?.endsWith('（待结算）')).length
      expect([share.fen > 0, await waiting(), leftoversOf(earner).some(({ title }) => title === '待结算')]).toEqual([
        true,
        1,
        true,
      ])
      const due = Math.floor(share.fen * kept)
      if (kept === 0.5) refundPart(sold, kept)
      if (kept) finish(sold)
      else await callOff(sold)
      expect([await waiting(), moved(earner.id, PayType.earnings, sold.sn), toldOf(earner.id, sold.sn)]).toEqual([0, due, due])
    },
  )

  test('a privilege of three months is earned month by month, and never used, gives back the time that is left', async () => {
    const { id, sn } = await privileged(2)
    const gained = async () => {
      await ask(NEWCOMER, ledger, { page: 1, num: 5 })
      return [moved(CLIENT, PayType.coins, sn), moved(ANCHOR, PayType.earnings, sn)]
    }
    daysLater(31)
    expect(await gained()).toEqual([-28_215, 7524])
    daysLater(14)
    expect((await ask(CLIENT, closingQuestion, { order_id: id })).data).toMatch(/^结束后未使用部分的 ¥141\.0\d 将原路退回/)
    await ask(CLIENT, finishConsultation, { id })
    expect(await gained()).toEqual([-14_107, 11_286])
  })

  test('nobody hears of earnings that were taken back before they could be told', async () => {
    const news = async () => (await ask(COUNSELLOR, moneyNotices, undefined)).data?.map(({ title }) => title)
    await news()
    const [kept, returned] = [booked({}), booked({})]
    ;[kept, returned].forEach(end)
    refund(returned)
    expect(await news()).toEqual(['咨询收益'])
  })
})

/** Requests that send an amount. It is given in fen, and converted where members type it in CNY. */
const TYPED: Record<string, (fen: number) => Promise<Outcome>> = {
  'a live': fen => ask(ANCHOR, beginOrScheduleShow, { ...ANNOUNCED, GroupId: roomOf(ANCHOR)!.number, price: fen / 100 } as never),
  'a morning meeting': fen => ask(ANCHOR, createMeeting, { appointment_title: '晨会', price: fen, datetime: TOMORROW }),
  'a recording': fen => ask(ANCHOR, setPlaybackAccess, { log_id: 21, type: 3, price: String(fen / 100) }),
  'a commission': fen => ask(ANCHOR, commissionOrder, { store_id: 1, to_member_id: 111, amount: fen }),
  'a share’s price': fen => ask(COUNSELLOR, setSharePrice, { id: 1002, share_price: fen / 100 } as never),
  'a privilege': fen =>
    ask(COUNSELLOR, publishTier, { type: 1, price: fen / 100, from_member_id: COUNSELLOR, monthid: '1' } as never),
  'a tip': fen => ask(CLIENT, tipOrder, { article_id: 34, price: fen }),
  'thank money': fen =>
    ask(needById(SeededNeed.open)!.member, rematch, { type: Rematch.raised, id: SeededNeed.open, price: String(fen / 100) }),
  coins: fen => ask(CLIENT, rechargeOrder, { amount: fen, amount_giving: 0 }),
}

describe('every amount that a member types has a least and a most', () => {
  test.for(Object.keys(TYPED))('the amount of %s has bounds', async what => {
    const taken = []
    for (const fen of [5000, -5000, 1e12]) taken.push(holds(await TYPED[what]!(fen)))
    expect(taken).toEqual([true, false, false])
  })
})

const MOBILE = '13800000004'
async function comeBack() {
  const once = memberByMobile(MOBILE)!
  for (const purse of ['coins', 'amount'] as const) spend(once, purse, RICH, { title: '用完' })
  expect(await ask(once.id, cancelAccount, undefined)).toMatchObject({ status: 1 })
  await ask(undefined, register, { mobile: MOBILE, code: SMS_CODE, nickname: '又来了', from_member_id: String(CLIENT) })
  return memberByMobile(MOBILE)!
}

describe('what is given once is given once to a phone number', () => {
  test.for<[what: string, give: (to: Member) => Promise<unknown>]>([
    ['a newcomer’s coupon', async ({ id }) => holds(await ask(id, grantCoupons, { mode: 1 }))],
    ['the inviter’s coupon', async ({ id }) => holds(await ask(id, grantCoupons, { mode: 2, member_id: CLIENT }))],
    ['a free coupon', async ({ id }) => holds(await ask(id, orderCoupon, { id: Def.goodNight.id, buy_type: 1 }))],
  ])('%s is given once to a person, also after a new registration', async ([, give]) => {
    expect(await give(memberByMobile(MOBILE)!)).toBe(true)
    expect(await give(memberByMobile(MOBILE)!)).toBe(false)
    const points = memberById(CLIENT)!.integral
    const again = await comeBack()
    expect([again.id === NEWCOMER, again.nickname, await give(again)]).toEqual([false, '又来了', false])
    expect(memberById(CLIENT)!.integral).toBe(points)
  })

  test('the discount of a first order is had once, unless that comes back whole', async () => {
    const place = async () =>
      order((await ask(NEWCOMER, orderService, { subscribe_id: 1001, advisory_type: 1, ready_second: 3600 })).response_data?.sn)
    const [first, second] = [await place(), await place()]
    paid(first)
    const { data } = await ask(NEWCOMER, orderLists.buyer.all, { page: 1, num: 10 })
    expect(data!.find(({ sn }) => sn === second.sn)).toMatchObject({ lapsed: '首单优惠已使用，请重新下单' })
    const talk = first.detail as Consultation
    const { fen } = first
    cut(talk, 0.5)
    expect((await place()).fen).toBeGreaterThan(fen)
    giveBack(talk)
    expect((await place()).fen).toBe(fen)
  })
})

describe('records belong to members, not to equal texts', () => {
  test('a seat belongs to its member, not to all who have no phone number either', async () => {
    const [one, other] = [NEIGHBOUR, NEIGHBOUR + 1].map(id => Object.assign(memberById(id)!, { mobile: '' }))
    settle(await enrol(SampleClass.forStudents, { zixun_222: 1 }, one!.id), PayType.wechat)
    const course = offlineCourseById(SampleClass.forStudents)!
    expect([one, other].map(member => isEnrolled(member, course))).toEqual([true, false])
  })
})

describe('what came with two purchases goes with the last of them', () => {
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
})

const ONCE: Record<string, Omit<Kind, 'callOff'>> = {
  'a place in an activity': {
    async buy(pay) {
      const { province_id, city_id, area_id } = placeIn('北京')
      const sent = { active_id: 1, my_name: '林晓', my_mobile: '13800000001', province_id, city_id, area_id }
      pay((await ask(CLIENT, createActivityOrder, sent)).response_data?.lists)
    },
  },
  ...Object.fromEntries(['a seat in a class', 'a supervision', 'a live ticket', 'a deposit'].map(kind => [kind, KINDS[kind]!])),
}

const FREE: Record<string, [seller: number, order: () => unknown]> = {
  'a consultation': [COUNSELLOR, () => placeConsultation({ clientId: CLIENT, serviceId: 1001, listPrice: 0 })],
  'a class': [ANCHOR, () => ask(CLIENT, enrolInClass, { id: 303 })],
}

describe('an order passes the same questions before it is settled', () => {
  test.for(Object.keys(ONCE))('%s is paid once, though it was ordered twice', async kind => {
    const placed: Order[] = []
    const { buy, seller } = ONCE[kind]!
    for (let nth = 0; nth < 2; nth++) await buy(sn => void placed.push(order(sn)))
    const before = purses()
    for (const one of placed) settle(one, PayType.coins)
    expect([placed.map(({ status }) => status), before.coins - purses().coins]).toEqual([['paid', 'unpaid'], placed[0]!.fen])
    expect(heard().map(([id]) => id)).toEqual(seller ? [seller] : [])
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

  test.for(Object.keys(FREE))('%s that costs nothing is refused past a block, too, and not had later by surprise', async what => {
    const [seller, place] = FREE[what]!
    const had = async () => {
      await ask(NEWCOMER, ledger, { page: 1, num: 5 })
      return [[...orders().values()].filter(one => isNew(one) && one.status === 'paid').length, heard().length > 0]
    }
    for (const [by, blocked] of [
      [seller, CLIENT],
      [CLIENT, seller],
    ] as const) {
      await ask(by, block, { to_member_id: blocked })
      await place()
      const atOnce = await had()
      await ask(by, unblock, { to_member_id: blocked })
      expect([atOnce, await had()]).toEqual([
        [0, false],
        [0, false],
      ])
    }
    await place()
    expect(await had()).toEqual([1, true])
  })

  test('an upgrade is paid at the price of its day', async () => {
    const sold = order((await ask(COUNSELLOR, orderVip, { id: 21, is_up: 1 })).response_data?.sn)
    daysLater(1)
    const late = settle(sold, PayType.wechat)
    daysLater(-1)
    expect([late, settle(sold, PayType.wechat)]).toMatchObject([{ text: '升级价格每天更新，请重新下单' }, { msg: '支付成功' }])
  })
})

describe("what didn't take place isn't earned", () => {
  test.for([
    ['the ticket', true],
    ['the fee at the door', false],
  ] as const)('%s of a live that breaks off lets its buyer in when it goes on, and else comes back', async ([, isAnnounced]) => {
    const [room, buyer] = [roomOf(ANCHOR)!, memberById(NEWCOMER)!]
    const { id, at } = ticketed().appointment
    const begin = () =>
      ask(ANCHOR, beginOrScheduleShow, {
        ...ANNOUNCED,
        state: 1,
        GroupId: room.number,
        price: 90,
        appointment_id: isAnnounced ? id : 0,
      })
    const isLetIn = () => verdictOn(room, 'interactive', buyer).is === 'granted'
    if (isAnnounced) paid(order((await ask(NEWCOMER, orderScheduledLive, { live_id: id })).response_data?.sn))
    await begin()
    if (!isAnnounced) paid(orderViewing(room, buyer))
    const letIn = [buyer.coins < RICH && isLetIn()]
    closeShow(room)
    await begin()
    letIn.push(isLetIn())
    closeShow(room)
    vi.setSystemTime((at + DAY + 1) * 1000)
    await ask(CLIENT, ledger, { page: 1, num: 5 })
    expect([letIn, buyer.coins]).toEqual([[true, true], RICH])
    expect(inboxOf(NEWCOMER).notices[0]!.text).toContain('退回')
  })
})

/** Each takes a number that nobody has registered. */
type Gift = (mobile: string, area: string) => Promise<Outcome>
const buyCoupon = (seek_mobile: string) => ask(CLIENT, registerAndOrder, { id: Def.course.id, buy_type: 2, seek_mobile, is: 1 })
const stock = (of: 'course' | 'grade') =>
  ({ order_id: giftStocks().find(one => one.owner === ANCHOR && one[of])!.id, type: 1 }) as const

describe('what else was paid, given or promised stays so', () => {
  test('a store’s yearly fee goes back where nobody answers, and has had its year where somebody did', async () => {
    async function joins(then: Partial<Affiliation>) {
      const before = purses(COUNSELLOR).coins
      const { response_data } = await ask(COUNSELLOR, changeAffiliation, { store_id: 1, id: 1, status: AffiliationState.waiting })
      settle(order(response_data?.sn), PayType.coins)
      const one = Object.assign(affiliations()[0]!, then)
      await ask(CLIENT, ledger, { page: 1, num: 5 })
      const told = [COUNSELLOR, ANCHOR].map(id => inboxOf(id).notices[0]?.text)
      return [affiliations().includes(one), before - purses(COUNSELLOR).coins, ...told]
    }
    const { affiliated } = AffiliationState
    expect(await joins({ applied: daysAgo(31) })).toEqual([
      false,
      0,
      expect.stringContaining('已退回'),
      expect.stringContaining('没有等到答复'),
    ])
    expect(await joins({ status: affiliated, decided: daysAgo(367) })).toEqual([
      false,
      AFFILIATION_FEE,
      expect.stringContaining('满一年'),
      expect.stringContaining('满一年'),
    ])
    const before = purses(COUNSELLOR)
    await joins({})
    await ask(COUNSELLOR, changeAffiliation, { store_id: 1, id: 1, status: AffiliationState.ended })
    expect(purses(COUNSELLOR)).toEqual(before)
    expect((await joins({ status: affiliated, decided: daysAgo(364) })).slice(0, 2)).toEqual([true, AFFILIATION_FEE])
  })

  test('a yearly fee that was paid among the deposits is good for one store, and comes back only where that refuses', async () => {
    const before = purses(COUNSELLOR)
    paid(order((await ask(COUNSELLOR, depositOrder, { type: DepositKind.affiliation })).response_data?.sn))
    const applyTo = (store_id: number) => ask(COUNSELLOR, askAffiliation, { store_id, status: AffiliationState.waiting })
    const askBack = () => ask(COUNSELLOR, returnDeposit, { type: DepositKind.affiliation, pay_password: PIN })
    expect([await applyTo(1), await applyTo(5), await askBack()]).toMatchObject([
      { status: 1 },
      { error_msg: '请先交纳挂靠费' },
      { msg: '该款项当前不可退还' },
    ])
    await ask(ANCHOR, decideAffiliation, { aff_id: affiliations()[0]!.id, status: AffiliationState.refused })
    expect([purses(COUNSELLOR), inboxOf(COUNSELLOR).notices[0]!.text]).toEqual([before, expect.stringContaining('挂靠费已退回')])
  })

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

  test('an order has one after-sale, which ends with it, and its coupon comes back once', async () => {
    const coupon = couponsOf(memberById(CLIENT)!).find(({ definition }) => definition === Def.counselling)!
    const buy = () => {
      const talk = placeConsultation({ clientId: CLIENT, serviceId: 1001, couponId: coupon.id })
      settle(paymentOf(talk), PayType.coins)
      return talk
    }
    const talk = buy()
    const complain = async (order_type: string) =>
      holds(
        await ask(CLIENT, addAfterSale, { order_id: talk.id, order_type, reason_id: `${order_type}01`, content: '' } as never),
      )
    expect([await complain('2'), await complain('3')]).toEqual([true, false])
    const { id } = afterSales().at(-1)!
    callOff(talk)
    expect([coupon.used, decide('afterSale', id)]).toEqual([false, false])
    buy()
    giveBack(talk)
    expect(coupon.used).toBe(true)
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

  test('a voucher goes with the live that was to give it', async () => {
    const { id } = vouchers().find(({ roomNumber }) => roomNumber === FREE_LIVE)!
    const { appointment } = scheduledLives().find(one => one.appointment.roomNumber === FREE_LIVE)!
    const claim = async () => (await ask(CLIENT, claimRoomCoupon, { id })).msg
    expect(await claim()).toBe('请先进入直播间')
    await ask(ANCHOR, cancelInteractiveShow, { appointment_id: appointment.id })
    expect(await claim()).toBe('优惠券不存在')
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

  test('a need is offered to, and claimed by, counsellors of the grade that its client has paid for', async () => {
    const [need] = needs().filter(one => one.detail.state === DemandState.waiting && one.detail.grade > 1)
    const counsellor = counsellorById(COUNSELLOR)!
    async function claim(grade: number) {
      counsellor.grade = grade
      const { data } = await ask(COUNSELLOR, needList, { type: DemandListType.open, status: 0, page: 1, num: 100 })
      return [
        data!.some(({ id }) => id === need!.id),
        holds(await ask(COUNSELLOR, claimNeed, { id: need!.id, gradetype: grade })),
      ]
    }
    expect([await claim(need!.detail.grade - 1), await claim(need!.detail.grade)]).toEqual([
      [false, false],
      [true, true],
    ])
  })

  test('a paid case is read at the price that was shown, or not at all', async () => {
    const paper = caseById(102)!
    const points = () => [CLIENT, paper.authorId].map(id => memberById(id)!.integral)
    const [had, earned] = points() as [number, number]
    const read = (integral: number) => ask(CLIENT, unlockCase, { case_id: paper.id, integral, pay_password: md5(PIN) })
    const shown = paper.points
    paper.points = 200
    expect([holds(await read(shown)), points(), heard()]).toEqual([false, [had, earned], []])
    expect([holds(await read(200)), points()]).toEqual([true, [had - 200, earned + 200]])
    expect(heard()).toEqual([[paper.authorId, expect.stringContaining('200Davoder')]])
  })

  test('the older booking costs what the newer does', async () => {
    const slots = { subscribe_id: 1002, advisory_type: 2, str_date: formatTime(daysAgo(-5)), detail: '14:00-15:00' }
    const prices = [await ask(ANCHOR, orderSlots, slots), await ask(ANCHOR, orderService, slots)].map(
      ({ response_data }) => response_data?.price,
    )
    expect(prices[0]).toBe(prices[1])
    expect(Number(prices[0])).toBeLessThan(serviceById(1002)!.price)
  })

  test.for<[what: string, give: Gift, whole: Parameters<Gift>]>([
    ['a course', (give_mobile, area) => ask(ANCHOR, giveCourse, { ...stock('course'), area, give_mobile }), ['61234567', '852']],
    [
      'a membership',
      (give_mobile, area) => ask(ANCHOR, giveGrade, { ...stock('grade'), area, give_mobile }),
      ['61234567', '852'],
    ],
    ['a coupon', (give_mobile, area) => ask(ANCHOR, giveCoupon, { id: 41, type: 1, area, give_mobile }), ['61234567', '852']],
    ['a coupon from the shop', buyCoupon, ['13911112222', '86']],
  ])('%s is given to a whole number only', async ([, give, whole]) => {
    const given = []
    for (const [mobile, area] of [['1391111', ''], ['1391111222', '86'], whole] as const)
      given.push(holds(await give(mobile, area)))
    expect(given).toEqual([false, false, true])
  })

  test('a number counts as registered once the gift for it is paid', async () => {
    const { sn } = await buyCoupon('13911112222')
    const received = () => {
      const member = memberByMobile('13911112222')
      return member && couponsOf(member).length
    }
    expect([received(), (paid(order(sn)), received())]).toEqual([undefined, 1])
  })
})
