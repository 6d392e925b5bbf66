/** What becomes of a counselling order once it is paid. Each step gives a refusal or nothing; its caller has checked the party. */
import { actor, beforeAnswering, refuse } from '../../frame'
import { endOf, ServicePlace, startOf } from './calendar'
import { type Consultation, consultations, cut, mayRebook, paymentOf, Refund, Status, Use } from './consultations'
import { countService } from './counsellors'
import { awaitedUntil, comesBack, endedBy, isStoodUp, unusedPart } from './lifetimes'
import { formatPrice } from '@/core/money'
import { formatSeconds } from '@/core/time'
import { hasBlocked, hasBlockedForGood } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { changed, type News, paySeller, refund } from '../orders/orders'
import { storeById } from '../stores/stores'
import { DAY, daysAgo, endOfDay } from '../state'

/** `is_issue` */
export const Commission = { underReview: 1, refused: 3, issued: 4 } as const
const EARNING_BILLS = { service: 4, package: 16 }

/** Between the question whether to call off a booking, and the answer. */
const SECONDS_TO_AGREE = 600

export const CHANGED = refuse('订单状态已变化，请刷新后再试')
export const UNDER_REVIEW = refuse('退款审核中')

export function accept(order: Consultation) {
  if (order.status !== Status.waiting) return CHANGED
  Object.assign(order, { status: Status.paid, acceptedAt: daysAgo(0) })
  changed(paymentOf(order), { buyer: `您的订单“${order.title}”已被咨询师确认。` })
}

/** For a counsellor who declines an order, even after accepting it, or who lets the time for accepting it pass. */
export function reject(order: Consultation) {
  const did = order.status === Status.waiting ? '暂时无法接单' : '取消了预约'
  return callOff(order, {
    buyer: `咨询师${memberById(order.counsellorId)!.nickname}${did}，订单“${order.title}”的费用已原路退回。`,
    others: actor()?.id === order.counsellorId ? '已拒绝接单并退款' : '超时未接单，已自动退款',
  })
}

/** Ends an order of which nothing was used, and gives the money back. */
export function callOff(order: Consultation, news?: News) {
  if (order.status !== Status.waiting && order.status !== Status.paid) return CHANGED
  if (order.use !== Use.unused) return refuse('订单已使用，不可退款')
  giveBack(order, news)
}

/** The money goes back, and with its status the order loses its slots. */
export function giveBack(order: Consultation, { buyer, others }: News = {}) {
  Object.assign(order, { status: Status.refunded, refund: Refund.none })
  refund(paymentOf(order), { why: others })
  if (buyer) changed(paymentOf(order), { buyer })
}

export function finish(order: Consultation, { buyer, others }: News = {}) {
  if (order.status !== Status.paid) return order.status === Status.waiting ? refuse('咨询师尚未接单') : CHANGED
  if (order.refund === Refund.underReview) return UNDER_REVIEW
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
  const earned = order.fen && !order.withPrivilege ? '，收益已到账' : ''
  changed(payment, {
    buyer: buyer ?? `您的咨询“${order.title}”已完成，可以去评价了。`,
    others: (others ?? `${memberById(order.clientId)!.nickname}的咨询“${order.title}”已完成`) + earned + '。',
  })
}

/**
 * Whether the client can call it off for their money: more than a day before the booked hour, after waiting for the counsellor in
 * vain, and wherever time would refund an unused order.
 */
export const isRefundable = (order: Consultation, late = 0) =>
  order.status === Status.paid &&
  (mayRebook(order, late) || ((!order.booking || isStoodUp(order, order.booking)) && comesBack(order)))

export function endByClient(order: Consultation) {
  const isLate = order.booking && isStoodUp(order, order.booking)
  if (isRefundable(order, SECONDS_TO_AGREE)) return callOff(order, isLate ? { others: '您没有按时到场，订单已取消并退款' } : {})
  return givesRestBack(order) ? breakOff(order) : finish(order)
}

const hasRest = (order: Consultation) =>
  order.status === Status.paid && order.refund !== Refund.underReview && unusedPart(order) > 0

/** Its counsellor has blocked the client, who is still owed something. */
export const isLeft = (order: Consultation) => hasRest(order) && hasBlocked(order.counsellorId, order.clientId)

/** Its client gets back what was not had: where its counsellor has left them, and of a privilege that they never used. */
export const givesRestBack = (order: Consultation) =>
  isLeft(order) || (order.withPrivilege && order.use === Use.unused && hasRest(order))

/** The counsellor earns what was had of it, and the rest goes back. */
function breakOff(order: Consultation) {
  const { title, fen, clientId } = order
  const client = memberById(clientId)!.nickname
  const [whyEnded, who] = isLeft(order) ? ['咨询师无法继续为您服务，', `您已屏蔽${client}，`] : ['', `${client}提前结束，`]
  const part = unusedPart(order)
  const back = fen ? `，未使用部分的${formatPrice(fen * part)}元已原路退回` : ''
  const news = {
    buyer: `${whyEnded}“${title}”已结束${back}。`,
    others: `${who}“${title}”已结束${fen ? '，未使用的部分已退款' : ''}`,
  }
  if (part === 1) return giveBack(order, { ...news, others: `${who}${fen ? '费用已退回' : '已取消'}` })
  cut(order, part)
  return finish(order, news)
}

/**
 * Goes on with an order whose after-sale was refused. Nobody could use it during the review: what was begun may be used until the
 * end of the next day, but only after the first refusal. Where the review kept both from a booked hour, the rest of the hour
 * begins with the refusal. An hour that is over by then counts as held, unless the client filed more than a day ahead of it.
 */
export function resume(order: Consultation, filedAt: number) {
  const { use, booking, title, fen, came, counsellorId } = order
  order.refund = Refund.refused
  if (use === Use.used) order.resumedUntil ||= endOfDay(daysAgo(-1))
  if (!booking || !comesBack(order) || isLeft(order) || startOf(booking) > daysAgo(0)) return
  // Who came in time is known by then, so the hour ends as any other.
  if (awaitedUntil(order, booking) <= filedAt) return
  if (endOf(booking) > daysAgo(0)) {
    // A counsellor who was there when it was filed needn't come a second time.
    const hadCome = startOf(booking) <= filedAt && (came.get(counsellorId) ?? Infinity) < filedAt
    if (!hadCome) Object.assign(order, { came: new Map(), acceptedAt: daysAgo(0) })
  } else if (startOf(booking) <= filedAt + DAY) {
    const lapsed = `“${title}”的预约时间在售后审核期间已过`
    finish(order, { buyer: `${lapsed}${fen ? '，费用不予退还' : ''}。`, others: lapsed })
  } else order.came = new Map()
}

export const waitingFor = (counsellor: Pick<Member, 'id'>) =>
  consultations().filter(order => order.counsellorId === counsellor.id && order.status === Status.waiting)

/** Both read why: one of them may have waited for the other. */
function endByTime(order: Consultation) {
  const { title, use, booking, withPrivilege, place, fen, secondsLeft } = order
  const client = memberById(order.clientId)!.nickname
  const outcome = endedBy(order)
  if (outcome === 'refunded') {
    const why = `${booking ? '未能进行' : '未使用'}，${fen ? '费用已原路退回' : '已取消'}`
    return callOff(order, { buyer: `“${title}”${why}。`, others: why })
  }
  if (outcome !== 'finished') return
  if (use === Use.used) {
    if (!secondsLeft) return finish(order)
    const lapsed = `“${title}”已到期，剩余的${formatSeconds(secondsLeft)}已失效`
    const left = booking ? '如果咨询师中途离开，请申请售后。' : ''
    return finish(order, { buyer: `您的咨询${lapsed}，可以去评价了。${left}`, others: `${client}的咨询${lapsed}` })
  }
  if (withPrivilege) return finish(order, { buyer: `“${title}”已到期。`, others: `“${title}”已到期` })
  if (place === ServicePlace.offline)
    return finish(order, { buyer: `您的到店咨询“${title}”已结束，可以去评价了。如果没有见到咨询师，请申请售后。` })
  return finish(order, {
    buyer: `咨询师为您留出了时间，而您没有出席“${title}”的预约，费用不予退还。`,
    others: `${client}没有出席“${title}”的预约`,
  })
}

beforeAnswering(() => {
  for (const order of consultations()) {
    const isBlocked = hasBlockedForGood(order.counsellorId, order.clientId)
    if (order.status === Status.waiting && (isBlocked || order.acceptBy < daysAgo(0))) reject(order)
    // While the platform looks into an order, its time stands still.
    if (isBlocked && isLeft(order)) breakOff(order)
    else if (order.status === Status.paid && order.refund !== Refund.underReview) endByTime(order)
  }
})
