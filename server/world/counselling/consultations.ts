/** The counselling order, of a service or a package: what it is for, where it stands, its slots and its remaining time. */
import { comingDates, type TimeSelection } from '@/features/counselling/slots/grid'
import { PayType } from '@/features/money/payment/payTypes'
import {
  AdvisoryType as Advisory,
  OrderRefundState as Refund,
  OrderStatus as Status,
  OrderUseState as Use,
} from '@/features/orders/records/codes'
import { StoreOrderType } from '@/features/orders/storeOrders/api'
import { PromotedKind } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import type { PushNotice } from '@/platform/push'
import { routeText } from '@/platform/routes'
import { CONSULTATION_BILL, paidConsultations } from '../money/buyers'
import { type Booking, ServicePlace, offeredOn, offeredWeek, overlap, startOf } from './calendar'
import { type Offer, packageById, type Service, serviceById, serviceTypeOf } from './counsellors'
import { acceptanceEnds, isRunning, usableUntil, validityEnds } from './lifetimes'
import { whenGone } from '../account/departures'
import { type Member, memberById } from '../account/members'
import { habitsOf } from './openSettings'
import { createOrder, join, numberOf, type OrderKind, orders, type Payment, refundPart, SALES } from '../orders/orders'
import { daysAgo, state } from '../state'
import { storeById } from '../stores/stores'

export { Advisory, Refund, Status, Use }

/** Amounts are in fen, moments in Unix seconds; an id or a moment that doesn't apply is 0. */
export interface Consultation {
  id: number
  sn: string
  title: string
  clientId: number
  counsellorId: number
  /** One of the two, or neither for a link-mic order. */
  serviceId: number
  packageId: number

  status: number
  use: number
  refund: number
  /** `is_issue` */
  commission: number
  advisory: number
  /** `on_type` */
  place: number
  booking?: Booking
  /** As ordered, with renewals. */
  seconds: number
  /** `hour_second`: changed only by `useUp` and `renew`. */
  secondsLeft: number

  listPrice: number
  memberSaving: number
  firstOrderSaving: number
  couponSaving: number
  /** What the client pays. */
  fen: number
  couponId: number
  fromZone: boolean
  /** The code with which a medical worker got it for free. */
  medical: string

  storeId: number
  shopId: number
  /** `from_id`: who shared the link. */
  referrerId: number
  listenerId: number
  articleId: number
  /** `qingan_id`: the client's report of a test. */
  reportId: number
  /** `group_id` */
  roomId: number
  /** A privilege of some months. */
  withPrivilege: boolean

  createdAt: number
  paidAt: number
  acceptedAt: number
  /** When some of its time was last spent. */
  usedAt: number
  /** Those of the two who have come to the booked hour, and when. */
  came: Map<number, number>
  /** `djs`: until when an order that waits may be accepted. */
  acceptBy: number
  /** Until when the time of an instant order or a package may be used. */
  validUntil: number
  /** Until when what was begun may at least be used, after the platform has refused a refund. */
  resumedUntil: number
}

/**
 * What makes an order: its client and its offer, and whatever differs from one unit at the list price.
 * Without an offer it names `title`, `counsellorId`, `seconds` and `listPrice` itself.
 */
export type Terms = Pick<Consultation, 'clientId'> & Partial<Consultation>

const NO_OFFER = { title: '', counsellorId: 0, minutes: 0, price: 0 }

function fromTerms(terms: Terms): Consultation {
  const bundle = packageById(terms.packageId)
  const offer = bundle ?? serviceById(terms.serviceId) ?? NO_OFFER
  const units = terms.booking?.slots.length ?? 1
  const { seconds = offer.minutes * 60 * (bundle?.sessions ?? units), listPrice = offer.price * units } = terms
  const { memberSaving = 0, firstOrderSaving = 0, couponSaving = 0 } = terms
  return {
    id: 0,
    sn: '',
    title: offer.title,
    counsellorId: offer.counsellorId,
    serviceId: 0,
    packageId: 0,
    status: Status.unpaid,
    use: Use.unused,
    refund: Refund.none,
    commission: 0,
    advisory: terms.booking ? Advisory.booked : Advisory.instant,
    place: ServicePlace.online,
    seconds,
    secondsLeft: seconds,
    listPrice,
    memberSaving,
    firstOrderSaving,
    couponSaving,
    fen: Math.max(0, listPrice - memberSaving - firstOrderSaving - couponSaving),
    couponId: 0,
    fromZone: false,
    medical: '',
    storeId: 0,
    shopId: 0,
    referrerId: 0,
    listenerId: 0,
    articleId: 0,
    reportId: 0,
    roomId: 0,
    withPrivilege: false,
    createdAt: daysAgo(0),
    paidAt: 0,
    acceptedAt: 0,
    usedAt: 0,
    came: new Map(),
    acceptBy: 0,
    validUntil: 0,
    resumedUntil: 0,
    ...terms,
  }
}

/** How an order stands once it is paid: accepted at once, or waiting for a counsellor who accepts by hand. */
function asPaid(order: Consultation, waits: boolean, paidAt: number) {
  return {
    paidAt,
    status: waits ? Status.waiting : Status.paid,
    acceptedAt: waits ? 0 : paidAt,
    acceptBy: waits ? acceptanceEnds(order, paidAt) : 0,
    validUntil: validityEnds(order, paidAt),
  }
}

/** Whether an order only adds time for two who are talking, or were a moment ago: its counsellor needn't accept it. */
const renews = (order: Consultation) =>
  !order.booking &&
  consultations().some(
    other => other.clientId === order.clientId && other.counsellorId === order.counsellorId && isOpen(other) && isRunning(other),
  )

const awaitsYes = (order: Consultation) =>
  !order.acceptedAt && !!order.serviceId && habitsOf(order.counsellorId).acceptsByHand && !renews(order)

function countSale({ packageId, serviceId }: Consultation, by: 1 | -1) {
  const offer = packageById(packageId) ?? serviceById(serviceId)
  if (offer) offer.sold += by
}

const ORDERED = ({ status, booking }: Consultation) =>
  booking ? '预约了您的咨询' : status === Status.waiting ? '发起了即刻咨询' : '购买了您的咨询'

export const questionOf = ({ sn, clientId, serviceId }: Pick<Consultation, 'sn' | 'clientId' | 'serviceId'>) => ({
  call: 1,
  is_now_call: 1,
  order_number: sn,
  fromUserID: clientId,
  product_id: serviceId,
})

/** The push for an instant order that waits: it opens the page on which the counsellor accepts it. */
function questionTo(order: Consultation, { nickname }: Member): Partial<PushNotice> | undefined {
  if (order.status !== Status.waiting || order.booking) return
  const url = routeText('/pages/live/isNowCall', questionOf(order))
  return { title: '咨询接单', content: `${nickname}发起了即刻咨询`, payload: { pages: url }, url }
}

export const counselling: OrderKind<Consultation> = {
  isOwed: ({ detail }) => detail.status === Status.waiting || detail.status === Status.paid,
  seller: ({ detail }) => detail.counsellorId,
  promoted: ({ detail: { packageId, listenerId, referrerId } }) => ({
    type: packageId ? PromotedKind.package : PromotedKind.consultation,
    sharer: listenerId || referrerId,
    listener: !!listenerId,
  }),
  obstacle({ detail: order }, client) {
    if (order.status !== Status.unpaid) return '订单已取消'
    if (order.firstOrderSaving && paidConsultations(client)) return '首单优惠已使用，请重新下单'
    return order.booking && whyUnbookable(order, order.booking)
  },
  paid({ detail: order }) {
    countSale(order, 1)
    Object.assign(order, asPaid(order, awaitsYes(order), daysAgo(0)))
  },
  refunded: ({ detail: order }) => countSale(order, -1),
  concerns({ detail: order }, client) {
    const { id, ownerId, name } = storeById(order.storeId) ?? {}
    const due = order.status === Status.waiting ? '，请及时接单' : ''
    const type = order.place === ServicePlace.offline ? StoreOrderType.inStore : StoreOrderType.online
    return [
      {
        member: order.counsellorId,
        page: SALES,
        did: `${ORDERED(order)}“${order.title}”${due}`,
        push: questionTo(order, client),
      },
      {
        member: ownerId ?? 0,
        page: routeText('/pages/min/order/index', { store_id: id, type }),
        did: `在您的门店“${name}”购买了“${order.title}”`,
        moneyOnly: true,
      },
    ]
  },
}

function paymentFor(order: Consultation) {
  const description = {
    to_member_name: memberById(order.counsellorId)?.nickname,
    member_name: memberById(order.clientId)?.nickname,
    subscribe_title: order.title,
    advisory_type: order.place === ServicePlace.offline ? '线下咨询' : order.booking ? '预约咨询' : '即刻咨询',
    ready_second: order.seconds,
  }
  const title = order.packageId ? '购买套餐' : order.serviceId ? '购买咨询' : '购买连麦'
  return { title, fen: order.fen, listFen: order.listPrice, detail: order, bill: { kind: CONSULTATION_BILL, description } }
}

const seeds: (() => (Terms & { id: number })[])[] = []

/**
 * Orders that every start begins with; call it when your file loads. A seed is paid a day ago unless it says otherwise,
 * and its `sn` is `seededSn(id)`. No money moves and no bill is written.
 */
export const seedConsultations = (rows: (typeof seeds)[number]) => void seeds.push(rows)
export const seededSn = (id: number) => numberOf(id)

function seed(terms: Terms & { id: number }) {
  const { id, status = Status.paid, paidAt = daysAgo(1) } = terms
  const unpaid = status === Status.unpaid || status === Status.cancelled
  const sn = seededSn(id)
  const order = fromTerms({ sn, createdAt: paidAt, ...terms })
  if (!unpaid) Object.assign(order, asPaid(order, status === Status.waiting, paidAt), terms)
  const payment = unpaid ? ({ status: 'unpaid' } as const) : ({ status: 'paid', paidAt, payType: PayType.coins } as const)
  orders().set(sn, {
    ...paymentFor(order),
    ...payment,
    id,
    sn,
    kind: counselling,
    member: order.clientId,
    createdAt: order.createdAt,
  })
  return order
}

/** The newest first. */
export const consultations = state(() => seeds.flatMap(rows => rows().map(seed)).sort((a, b) => b.createdAt - a.createdAt))

whenGone(({ id }) => {
  for (const order of consultations())
    if (order.counsellorId === id && order.status === Status.unpaid) order.status = Status.cancelled
})

/** A new, unpaid order. `settle(paymentOf(order), …)` pays it, as any pay path does. */
export function placeConsultation(terms: Terms, kind = counselling) {
  const order = fromTerms(terms)
  const { id, sn } = createOrder(kind, memberById(order.clientId)!, paymentFor(order))
  Object.assign(order, { id, sn })
  consultations().unshift(order)
  return order
}

export const paymentOf = ({ sn }: Consultation) => orders().get(sn)!

export const isParty = (member: Member, order: Consultation) => member.id === order.clientId || member.id === order.counsellorId
export const consultationsOf = (member: Member) => consultations().filter(order => isParty(member, order))

/** By `sn` or by `id`. Only its two parties find it. */
export const consultationOf = (member: Member, key: unknown) =>
  consultationsOf(member).find(order => order.sn === key || same(order.id, key))

/** Paid and not over, though its time may be used up: a talk runs on for a while, and can still be renewed. */
export const isOpen = (order: Consultation) => order.status === Status.paid && order.use !== Use.finished

/** Its time can be used now: some is left, and no refund is under review. */
export const isUsable = (order: Consultation) =>
  isOpen(order) && order.refund !== Refund.underReview && order.secondsLeft > 0 && usableUntil(order) >= daysAgo(0)

/** The one way in which a chat, a call or a room spends the order's time. Gives the seconds really taken. */
export function useUp(order: Consultation, seconds: number) {
  const taken = isUsable(order) && seconds > 0 ? Math.min(order.secondsLeft, Math.floor(seconds)) : 0
  order.secondsLeft -= taken
  if (taken) Object.assign(order, { use: Use.used, usedAt: daysAgo(0) })
  return taken
}

/** A renewal has been paid: its time and its money join the order's. */
export function renew(order: Consultation, seconds: number, payment: Payment) {
  order.seconds += seconds
  order.secondsLeft += seconds
  order.validUntil = Math.max(order.validUntil, validityEnds(order, daysAgo(0)))
  order.listPrice += payment.fen
  order.fen += payment.fen
  join(paymentOf(order), payment)
}

/** Takes the unused time out of an order, and gives back that `part` of the money. */
export function cut(order: Consultation, part: number) {
  const payment = paymentOf(order)
  refundPart(payment, part)
  for (const saving of ['memberSaving', 'firstOrderSaving', 'couponSaving'] as const)
    order[saving] -= Math.round(order[saving] * part)
  const { memberSaving, firstOrderSaving, couponSaving, seconds, secondsLeft } = order
  const fen = [payment, ...(payment.joined ?? [])].reduce((sum, one) => sum + one.fen, 0)
  const listPrice = fen + memberSaving + firstOrderSaving + couponSaving
  Object.assign(order, { fen, listPrice, seconds: seconds - secondsLeft, secondsLeft: 0, validUntil: daysAgo(0) })
}

/** Paid for, and not given back. */
export const HOLDING: number[] = [Status.paid, Status.waiting, Status.finished]

/** An order holds its slots from its payment on. Refunded or cancelled, it holds none: there is nothing to free. */
const bookingsOn = (counsellorId: number, date: string) =>
  consultations().filter(
    order => order.counsellorId === counsellorId && order.booking?.date === date && HOLDING.includes(order.status),
  )

/** The slots that orders hold, and the offered ones that they cut into. A counsellor is in one place at a time, so both modes count. */
export function takenOn(counsellorId: number, date: string, counts: (order: Consultation) => boolean = () => true) {
  const held = bookingsOn(counsellorId, date)
    .filter(counts)
    .flatMap(order => order.booking!.slots)
  const offered = Object.values(ServicePlace).flatMap(place => offeredOn(counsellorId, place, date))
  return [...new Set([...held, ...offered.filter(slot => held.some(other => overlap(slot, other)))])].sort()
}

export const takenWeek = (counsellorId: number, counts?: (order: Consultation) => boolean): TimeSelection[] =>
  comingDates().map(day => ({ day, time: takenOn(counsellorId, day, counts) }))

/** Why an order, new or to be moved, can't have these slots. */
export function whyUnbookable(
  { id, counsellorId, place }: Pick<Consultation, 'counsellorId' | 'place'> & { id?: number },
  booking: Booking,
) {
  const { date, slots } = booking
  if (!slots.length || new Set(slots).size < slots.length) return '请选择预约时间段'
  const offered = comingDates().includes(date) ? offeredOn(counsellorId, place, date) : []
  if (!slots.every(slot => offered.includes(slot))) return '所选时间不可预约，请重新选择'
  // Some grids keep the current hour open.
  if (startOf(booking) < new Date().setMinutes(0, 0, 0) / 1000) return '所选时间已过，请重新选择'
  const taken = takenOn(counsellorId, date, other => other.id !== id)
  if (slots.some(slot => taken.includes(slot))) return '所选时间已被预约，请重新选择'
}

/** `issssss`: more than a day ahead a booking may be moved, or called off for its money. `late` is in seconds. */
export const mayRebook = ({ status, use, refund, booking }: Consultation, late = 0) =>
  (status === Status.paid || status === Status.waiting) &&
  use === Use.unused &&
  refund !== Refund.underReview &&
  !!booking &&
  startOf(booking) > daysAgo(-1) - late

/** The fields of a service's detail from which the older slot pages mark their grids. */
export function slotFieldsOf(service: Service, viewer?: Member) {
  const { counsellorId } = service
  const byDate = (counts: (order: Consultation) => boolean) =>
    Object.fromEntries(takenWeek(counsellorId, counts).flatMap(({ day, time }) => (time.length ? [[day, time]] : [])))
  return {
    time_range: JSON.stringify(offeredWeek(counsellorId, serviceTypeOf(service))),
    order_detail_list: byDate(order => order.clientId !== viewer?.id),
    my_order_detail_list: byDate(order => order.clientId === viewer?.id),
  }
}

/** The viewer's newest order on a service or a package that has been paid and not refunded. */
export const paidOrderOn = ({ id }: Offer, viewer?: Member) =>
  consultations().find(
    order => (order.packageId || order.serviceId) === id && order.clientId === viewer?.id && HOLDING.includes(order.status),
  )
