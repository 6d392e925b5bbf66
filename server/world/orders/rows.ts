/** The row of an order in its buyer's and its seller's lists. */
import { formatSeconds, formatTime } from '@/core/time'
import type { OrderRecord } from '@/features/orders/records/api'
import { ORDER_TYPES, type OrderType, type Side } from '@/features/orders/records/codes'
import { areApart } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { submissionById } from '@server/world/assessments/submissions'
import { isLinkMic } from '@server/world/calls/rooms'
import { archiveIdOf } from '@server/world/counselling/archives'
import { startOf } from '@server/world/counselling/calendar'
import {
  type Consultation,
  consultations,
  counselling,
  mayRebook,
  paymentOf,
  Refund,
  Status,
  Use,
} from '@server/world/counselling/consultations'
import { concernTitle, counsellorById, packageById, serviceById } from '@server/world/counselling/counsellors'
import { usableUntil } from '@server/world/counselling/lifetimes'
import { ratingOfOrder } from '@server/world/counselling/ratings'
import { type Order, orders, whyUnpayable } from '@server/world/orders/orders'
import { DAY } from '@server/world/state'
import { fullAddress, storeById } from '@server/world/stores/stores'
import { isUnderReview } from './afterSales'
import { hasCaseRecord } from './caseRecords'
import { shareIn } from './shares'

export const momentText = (seconds?: number) => formatTime(seconds, 'YYYY-MM-DD HH:MM')

export function evaluationOf({ id }: { id: number }) {
  const rating = ratingOfOrder(id)
  if (!rating) return undefined
  const { attitude, ability, degree, kind, texts } = rating
  return { attitude, ability, degree, type: kind, evaluate: texts }
}

/** Where the two meet: in a store, or else in the counsellor's studio, of which only a buyer is told. */
function placeOf({ storeId, serviceId, paidAt }: Consultation) {
  const [store, studio] = [storeById(storeId), paidAt ? serviceById(serviceId)?.studio : undefined]
  if (store) return `${store.name}（${fullAddress(store)}）`
  return studio ? `${studio.city}${studio.area}${studio.address}` : ''
}

export function consultationFields(order: Consultation): Partial<OrderRecord> {
  const { booking, status } = order
  const bundle = packageById(order.packageId)
  return {
    id: order.id,
    title: order.title,
    order_status: status,
    state: order.use,
    refund: order.refund,
    advisory_type: order.advisory,
    on_type: order.place,
    is_issue: order.commission,
    class_name: concernTitle((bundle ?? serviceById(order.serviceId))?.classId ?? 0),
    tag_arr: serviceById(order.serviceId)?.concernIds.map(id => ({ tag_name: concernTitle(id) })),
    store_name: placeOf(order),
    total_price: order.fen,
    total_prices: order.listPrice,
    subscribe_price: order.listPrice,
    zone_types: Number(order.fromZone),
    bargain_price: order.couponSaving,
    vip_price: order.memberSaving,
    firstorder: order.firstOrderSaving,
    ready_second: order.seconds,
    hour_second: order.secondsLeft,
    hour_seconds: formatSeconds(order.secondsLeft),
    num: booking?.slots.length ?? 0,
    str_date: booking?.date ?? '',
    detail: booking?.slots.join() ?? '',
    s_starttime: booking ? startOf(booking) : order.paidAt,
    o_endtime: usableUntil(order),
    sstarttime: momentText(order.acceptedAt),
    djs: order.acceptBy,
    validity: order.validUntil ? `有效期${Math.floor((order.validUntil - order.paidAt) / DAY)}天` : '',
    medical: Number(!!order.medical),
    group_id: order.roomId,
    issssss: Number(mayRebook(order)),
    is_self: 1,
    status: Number(status === Status.finished && !!(order.serviceId || bundle)),
    // Nothing is owed for a consultation that hasn't begun, or that was paid back.
    case_record: Number(hasCaseRecord(order) || order.use === Use.unused || status === Status.refunded),
    qingan_id: order.reportId,
    appraisal_id: submissionById(order.reportId)?.testId,
    evaluate: evaluationOf(order),
    subscribe_id: order.serviceId,
    privilege_of: order.withPrivilege ? order.counsellorId : undefined,
    package_id: order.packageId || '',
    pid: order.packageId || order.serviceId,
  }
}

counselling.listing = {
  as: { of: ({ detail }) => (detail.packageId ? 'package' : isLinkMic(detail) ? 'linkMic' : 'counselling') },
  row: ({ detail }) => consultationFields(detail),
}

const STATUSES = { unpaid: Status.unpaid, paid: Status.paid, refunded: Status.refunded, cancelled: Status.cancelled }

export interface Listed {
  order: Order
  kind: OrderType
  row: OrderRecord
}

function listed(order: Order, side: Side): Listed {
  const listing = order.kind.listing!
  const kind = kindOf(order)
  const seller = memberById(order.kind.seller!(order))!
  const other = side === 'buyer' ? seller : memberById(order.member)!
  const row = {
    id: order.id,
    sn: order.sn,
    type: ORDER_TYPES[kind][side],
    order_status: STATUSES[order.status],
    state: Use.unused,
    refund: isUnderReview(order) ? Refund.underReview : Refund.none,
    pay_time: momentText(order.paidAt),
    refund_time: momentText(order.refundedAt),
    member_id: order.member,
    to_member_id: seller.id,
    duifangID: other.id,
    name: seller.nickname,
    nickname: other.nickname,
    head_img: other.head_img,
    grade: counsellorById(seller.id)?.grade ?? 0,
    title: order.title,
    lapsed: order.status === 'unpaid' ? whyUnpayable(order)?.text : undefined,
    taken_back: shareIn(order, 'seller')?.takenBack,
    total_price: order.fen,
    total_prices: order.listFen ?? order.fen,
    zone_types: 0,
    is_project_invite: 0,
    archive: side === 'seller' ? archiveIdOf(order.member) : 0,
    ...listing.row(order, side),
  }
  return { order, kind, row }
}

const kindOf = (order: Order) => {
  const { as } = order.kind.listing!
  return typeof as === 'string' ? as : as.of(order)
}

/**
 * What was ordered stays until it is paid or deleted, also where its price holds no longer. Minutes of a linked microphone are
 * only bought in the chat, for now.
 */
const isKept = (order: Order) =>
  kindOf(order) !== 'linkMic' &&
  order.kind.listing!.row(order, 'buyer').order_status !== Status.cancelled &&
  !areApart(order.member, order.kind.seller!(order))

/** The newest first. A seller sees only what has been paid for. */
export function listedFor(member: Member, side: Side) {
  const isTheirs = (order: Order) =>
    side === 'buyer'
      ? order.member === member.id && !order.deleted && (order.status !== 'unpaid' || isKept(order))
      : order.kind.seller!(order) === member.id && order.paidAt
  return [...orders().values()]
    .filter(order => order.kind.listing && isTheirs(order))
    .sort((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    .map(order => listed(order, side))
}

/** A seeded consultation as its client sees it. */
export const listedSeed = (id: number) => listed(paymentOf(consultations().find(order => order.id === id)!), 'buyer')
