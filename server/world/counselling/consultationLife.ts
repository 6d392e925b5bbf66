/** What becomes of a counselling order once it is paid. Each step gives a refusal or nothing; its caller has checked the party. */
import { beforeAnswering, refuse } from '../../frame'
import { type Consultation, consultations, paymentOf, Refund, Status, Use } from './consultations'
import { countService } from './counsellors'
import { returnCoupon } from '../money/coupons'
import { type Member, memberById } from '../account/members'
import { tellMember } from '../chat/notices'
import { paySeller, refund } from '../orders/orders'
import { isLinkMic } from '../calls/rooms'
import { storeById } from '../stores/stores'
import { daysAgo } from '../state'

/** `is_issue` */
export const Commission = { underReview: 1, refused: 3, issued: 4 } as const
const EARNING_BILLS = { service: 4, package: 16 }
/** For so long a call whose time has run out may still be renewed. */
const RENEWABLE_SECONDS = 600

export const CHANGED = refuse('订单状态已变化，请刷新后再试')

export const tellClient = ({ clientId }: Consultation, text: string) =>
  tellMember(clientId, { text, link: 'orders' }, '/pages/min/order/index')

export const tellCounsellor = ({ counsellorId }: Pick<Consultation, 'counsellorId'>, text: string, title?: string) =>
  tellMember(counsellorId, { title, text, link: 'sales' }, '/pages/min/order/saleOrder')

export function accept(order: Consultation) {
  if (order.status !== Status.waiting) return CHANGED
  Object.assign(order, { status: Status.paid, acceptedAt: daysAgo(0) })
  tellClient(order, `您的订单“${order.title}”已被咨询师确认。`)
}

/** By the counsellor, or by the time that they let pass. */
export function reject(order: Consultation) {
  const refusal = callOff(order)
  if (!refusal) tellClient(order, `咨询师暂时无法接单，订单“${order.title}”的费用已原路退回。`)
  return refusal
}

/** Rejected, cancelled or left too long. */
export function callOff(order: Consultation) {
  if (order.status !== Status.waiting && order.status !== Status.paid) return CHANGED
  if (order.use !== Use.unused) return refuse('订单已使用，不可退款')
  giveBack(order)
}

/** The money and the coupon go back, and with its status the order loses its slots. */
export function giveBack(order: Consultation) {
  order.status = Status.refunded
  returnCoupon(order)
  refund(paymentOf(order), order.fen)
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
}

export const waitingFor = (counsellor: Pick<Member, 'id'>) =>
  consultations().filter(order => order.counsellorId === counsellor.id && order.status === Status.waiting)

/** No button ends a link-mic order, so time does. One that was never used is refunded. */
function closeLinkMic(order: Consultation, now: number) {
  const spent = !order.secondsLeft && order.usedAt + RENEWABLE_SECONDS < now
  if (!spent && order.validUntil >= now) return
  if (order.use === Use.unused) callOff(order)
  else finish(order)
}

beforeAnswering(() => {
  const now = daysAgo(0)
  for (const order of consultations()) {
    if (order.status === Status.waiting && order.acceptBy < now) reject(order)
    if (order.status === Status.paid && isLinkMic(order)) closeLinkMic(order, now)
  }
})
