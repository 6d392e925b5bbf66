/** The codes by which every screen tells what an order is and where it stands. */
import { same } from '@/platform/basics'
import { zoneMark } from '@/platform/serverClock'
import type { OrderRecord } from './api'

export type Side = 'buyer' | 'seller'

/** `type`: a letter in the lists of all kinds, and in those of one kind a number that differs by side. */
export const ORDER_TYPES = {
  counselling: { letter: 's', buyer: 1, seller: 1 },
  package: { letter: 'p', buyer: 4, seller: 3 },
  course: { letter: 'o', buyer: 2, seller: 2 },
  linkMic: { letter: 'd', buyer: 6, seller: 5 },
} as const
export type OrderType = keyof typeof ORDER_TYPES

export const kindOf = ({ type }: Pick<OrderRecord, 'type'>) =>
  (Object.keys(ORDER_TYPES) as OrderType[]).find(kind => Object.values(ORDER_TYPES[kind]).some(code => same(code, type)))

/** `order_status` */
export const OrderStatus = { unpaid: 1, paid: 2, finished: 3, refunded: 4, waiting: 5, redispatched: 7, cancelled: 99 } as const
/** `state` */
export const OrderUseState = { unused: 1, used: 2, finished: 3 } as const
/** `refund` */
export const OrderRefundState = { none: 0, underReview: 2, refused: 3 } as const
/** `advisory_type` */
export const AdvisoryType = { instant: 1, booked: 2 } as const
const OFFLINE = 2

/** How evaluations, case records and invoices number the kinds. */
export const EvaluationKind = { counselling: 1, package: 2, course: 3, need: 4 } as const

/** How many letters the buyer may write about an order of that kind. */
export const longestEvaluation = (kind: number) => (kind === EvaluationKind.need ? 800 : 300)

export function evaluationKindOf(order: OrderRecord) {
  const kind = kindOf(order)
  return kind === 'counselling' || kind === 'package' ? EvaluationKind[kind] : EvaluationKind.course
}

/** An order's codes as plain answers. */
export function standingOf(order: Partial<OrderRecord>) {
  const kind = kindOf(order)
  const is = (status: keyof typeof OrderStatus) => same(order.order_status, OrderStatus[status])
  const ended = same(order.state, OrderUseState.finished)
  const instant = same(order.advisory_type, AdvisoryType.instant)
  const booked = same(order.advisory_type, AdvisoryType.booked)
  const offline = same(order.on_type, OFFLINE)
  return {
    kind,
    is,
    ended,
    finished: !is('refunded') && (ended || is('finished')),
    /** Paid, and its time may still be used. */
    running: is('paid') && !ended,
    underReview: same(order.refund, OrderRefundState.underReview) && !is('refunded'),
    /** Of a service or a package: it has a case record and an evaluation. */
    consultation: kind === 'counselling' || kind === 'package',
    instant,
    booked,
    offline,
    /** The time left can be used at any hour: none was booked, or the two have met in the booked one. */
    untimed: instant || (booked && !offline && same(order.state, OrderUseState.used)),
    fromZone: !!Number(order.zone_types),
  }
}

/** What an order costs before savings, in fen. */
export const amountOf = (order: OrderRecord) => (standingOf(order).fromZone ? order.subscribe_price : order.total_prices)

/** What was paid for an order, after savings, in fen. */
export const paidFor = (order: OrderRecord) => order.total_price ?? amountOf(order)

export const bookedTimeOf = ({ str_date = '', detail = '' }: OrderRecord) => `${str_date} ${detail}${zoneMark()}`

/** The words that apply: the keys of a table whose value is truthy. */
export const wordsFor = (table: Record<string, unknown>) => Object.keys(table).filter(word => table[word])

export const UNDER_REVIEW = '退款审核中'

/** An order's progress in words, for the seller's card and the detail page. */
export function progressOf(order: OrderRecord) {
  const { is, running, finished, underReview } = standingOf(order)
  return wordsFor({
    待完成: running && !underReview,
    已完成: finished,
    已退款: is('refunded'),
    已重新派单: is('redispatched'),
    [UNDER_REVIEW]: underReview,
  })
}
