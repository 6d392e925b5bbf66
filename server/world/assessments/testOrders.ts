import { toFen } from '@/core/money'
import { Kind } from '@/features/money/coupons/kinds'
import { Def, fits, type HeldCoupon } from '../money/coupons'
import { evaluationById } from './evaluations'
import { nobody, type OrderKind, paidOrdersOf } from '../orders/orders'

export interface TestPurchase {
  testId: number
  couponId?: number
  /** The id of whoever shared the link. */
  sharer?: number
  /** The submission that has used it up. */
  answeredBy?: number
}

export const testOrder: OrderKind<TestPurchase> = {
  obstacle: ({ detail }, buyer) => (isPaidFor(buyer.id, detail.testId) ? '您已购买该测评' : undefined),
  paid() {},
  concerns: nobody,
  // The test centre's poster promises as much.
  promoted: ({ detail: { sharer } }) => ({ sharer, percent: 20 }),
}

/** What a coupon takes off a test or a reading of that price: its amount, or all where it is a pass. */
export function savingOf(coupon: HeldCoupon | undefined, fen: number) {
  if (!coupon || !fits(coupon, { kind: Kind.evaluation, fen })) return 0
  return coupon.definition === Def.readingPass ? fen : Math.min(fen, toFen(coupon.definition.value))
}

const paidOrders = (memberId: number) => paidOrdersOf(testOrder).filter(order => order.member === memberId)

function isSoldPerGo(testId: number) {
  const test = evaluationById(testId)
  return test?.sale === 'before' && !test.legacy
}

export const hasBought = (memberId: number, testId: number) => paidOrders(memberId).some(order => order.detail.testId === testId)

/** Paid and not answered yet, the newest first. */
export const waitingOrders = (memberId: number) =>
  paidOrders(memberId).filter(({ detail }) => isSoldPerGo(detail.testId) && !detail.answeredBy)

export const waitingOrder = (memberId: number, testId: number) =>
  waitingOrders(memberId).find(order => order.detail.testId === testId)

/** The submission that has used up one of the member's orders. */
export const answerTo = (memberId: number, sn: string) => paidOrders(memberId).find(order => order.sn === sn)?.detail.answeredBy

/** Nothing is to be paid for the next go. */
export const isPaidFor = (memberId: number, testId: number) =>
  isSoldPerGo(testId) ? !!waitingOrder(memberId, testId) : hasBought(memberId, testId)
