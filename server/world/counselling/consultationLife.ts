/** What becomes of a counselling order once it is paid. Each step gives a refusal or nothing; its caller has checked the party. */
import { actor, beforeAnswering, refuse } from '../../frame'
import { type Consultation, consultations, paymentOf, Refund, Status, Use } from './consultations'
import { countService } from './counsellors'
import { returnCoupon } from '../money/coupons'
import { type Member, memberById } from '../account/members'
import { changed, type News, paySeller, refund } from '../orders/orders'
import { isLinkMic } from '../calls/rooms'
import { storeById } from '../stores/stores'
import { daysAgo } from '../state'

/** `is_issue` */
export const Commission = { underReview: 1, refused: 3, issued: 4 } as const
const EARNING_BILLS = { service: 4, package: 16 }
/** For so long a call whose time has run out may still be renewed. */
const RENEWABLE_SECONDS = 600

export const CHANGED = refuse('订单状态已变化，请刷新后再试')

export function accept(order: Consultation) {
  if (order.status !== Status.waiting) return CHANGED
  Object.assign(order, { status: Status.paid, acceptedAt: daysAgo(0) })
  changed(paymentOf(order), { buyer: `您的订单“${order.title}”已被咨询师确认。` })
}

/** By the counsellor, or by the time that they let pass. */
export function reject(order: Consultation) {
  return callOff(order, {
    buyer: `咨询师${memberById(order.counsellorId)!.nickname}暂时无法接单，订单“${order.title}”的费用已原路退回。`,
    others: actor()?.id === order.counsellorId ? '已拒绝接单并退款' : '超时未接单，已自动退款',
  })
}

/** Rejected, cancelled or left too long. */
export function callOff(order: Consultation, news?: News) {
  if (order.status !== Status.waiting && order.status !== Status.paid) return CHANGED
  if (order.use !== Use.unused) return refuse('订单已使用，不可退款')
  giveBack(order, news)
}

/** The money and the coupon go back, and with its status the order loses its slots. */
export function giveBack(order: Consultation, { buyer, others }: News = {}) {
  order.status = Status.refunded
  returnCoupon(order)
  refund(paymentOf(order), { why: others })
  if (buyer) changed(paymentOf(order), { buyer })
}

export function finish(order: Consultation) {
  if (order.status !== Status.paid) return order.status === Status.waiting ? refuse('咨询师尚未接单') : CHANGED
  if (order.refund === Refund.underReview) return refuse('退款审核中')
  Object.assign(order, { status: Status.finished, use: Use.finished, commission: Commission.issued })
  countService(order.counsellorId, order.seconds)
  const store = storeById(order.storeId)
  if (store) store.peopleServed++
  const payment = paymentOf(order)
  paySeller(payment, memberById(order.counsellorId)!, {
    fen: order.fen,
    title: order.packageId ? '套餐收益' : '咨询收益',
    kind: EARNING_BILLS[order.packageId ? 'package' : 'service'],
    description: {
      ...payment.bill?.description,
      ready_second: order.seconds,
      subscribe_price: order.fen,
      package_title: order.title,
      package_price: order.fen,
    },
  })
  const client = memberById(order.clientId)!.nickname
  changed(payment, {
    buyer: `您的咨询“${order.title}”已完成，可以去评价了。`,
    others: `${client}的咨询“${order.title}”已完成，收益已到账。`,
  })
}

export const waitingFor = (counsellor: Pick<Member, 'id'>) =>
  consultations().filter(order => order.counsellorId === counsellor.id && order.status === Status.waiting)

/** No button ends a link-mic order, so time does. One that was never used is refunded. */
function closeLinkMic(order: Consultation, now: number) {
  const spent = !order.secondsLeft && order.usedAt + RENEWABLE_SECONDS < now
  if (!spent && order.validUntil >= now) return
  if (order.use === Use.unused)
    callOff(order, { buyer: `“${order.title}”未使用，费用已原路退回。`, others: '未使用，已自动退款' })
  else finish(order)
}

beforeAnswering(() => {
  const now = daysAgo(0)
  for (const order of consultations()) {
    if (order.status === Status.waiting && order.acceptBy < now) reject(order)
    if (order.status === Status.paid && isLinkMic(order)) closeLinkMic(order, now)
  }
})
