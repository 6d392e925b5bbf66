import { inCny } from '@/core/money'
import { formatSeconds } from '@/core/time'
import { DemandState } from '@/features/counselling/needs/api'
import * as api from '@/features/orders/records/api'
import { EvaluationKind, longestEvaluation, ORDER_TYPES, type OrderType, type Side } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, paged, type Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { ServicePlace } from '@server/world/counselling/calendar'
import {
  accept,
  callOff,
  CHANGED,
  endByClient,
  givesRestBack,
  isLeft,
  isRefundable,
  reject,
  UNDER_REVIEW,
} from '@server/world/counselling/consultationSteps'
import { type Consultation, consultationOf, paymentOf, Refund, Status, Use } from '@server/world/counselling/consultations'
import { comesBack, MINUTES_AWAITED, unusedPart } from '@server/world/counselling/lifetimes'
import { ownNeed } from '@server/world/counselling/needs'
import { addRating, type Rating, ratingOfOrder } from '@server/world/counselling/ratings'
import { courses } from '@server/world/courses/courses'
import { changed, NO_ORDER, type Order } from '@server/world/orders/orders'
import { type Listed, listedFor, listedSeed } from '@server/world/orders/rows'
import { Seeded } from '@server/world/orders/seeds'

function countsOf(all: Listed[]): api.OrderCounts {
  const count = (wanted: OrderType) => all.filter(({ kind }) => kind === wanted).length
  return {
    count_all: all.length,
    count_subscribe: count('counselling'),
    count_package: count('package'),
    count_order: count('course'),
    count_disabuse: count('linkMic'),
  }
}

/** Who has bought a course gets its teacher's free ones shown beside it. */
const giftsWith = (bought: api.OrderRecord[]) =>
  courses().flatMap(({ id, teacherId, title, picture, price, kind }): api.GiftCourse[] => {
    const order = bought.find(row => row.order_status === Status.paid && row.to_member_id === teacherId)
    if (price || !order) return []
    return [{ sn: order.sn, nickname: order.nickname, title, head_img: picture, price, project_id: id, project_type: kind }]
  })

for (const side of ['buyer', 'seller'] as const) {
  forMembers(api.orderLists[side].all, ({ keyword, ...paging }, member) => {
    const all = listedFor(member, side)
    const rows = all
      .filter(({ row }) => [row.title, row.nickname, row.name, row.sn].some(text => text?.includes(keyword.trim())))
      .map(({ row, kind }) => ({ ...row, type: ORDER_TYPES[kind].letter }))
    return { ...paged(rows, paging), countinfo: countsOf(all) }
  })

  forMembers(api.orderLists[side].ofKind, ({ type, ...paging }, member) => {
    const rows = listedFor(member, side).flatMap(({ row }) => (same(row.type, type) ? row : []))
    const { data, count } = paged(rows, paging)
    const hasGifts = side === 'buyer' && same(type, ORDER_TYPES.course.buyer)
    return { response_data: { lists: data, count, giveCourse: hasGifts ? giftsWith(rows) : [] } }
  })
}

forMembers(api.deleteOrder, ({ type, ids }, member) => {
  const kinds: Partial<Record<OrderType, number>> = api.DELETE_TYPES
  const found = listedFor(member, 'buyer').find(({ kind, row }) => same(kinds[kind], type) && same(row.id, ids))
  if (!found) return NO_ORDER
  const { order, kind, row } = found
  if (kind === 'course' ? row.order_status === Status.paid : row.order_status !== Status.unpaid) return CHANGED
  order.deleted = true
  if (order.status === 'unpaid') order.status = 'cancelled'
})

/** Runs a step for the party whose step it is; anybody else finds no order. */
export function asParty<T>(side: Side, member: Member, key: string, step: (order: Consultation) => T): T | Refusal {
  const order = consultationOf(member, key)
  return order?.[side === 'buyer' ? 'clientId' : 'counsellorId'] === member.id ? step(order) : NO_ORDER
}

/** For a client who is about to end a booked hour: how to get the money back if the counsellor is missing or has left. */
function comingBack(order: Consultation) {
  const { booking, came, clientId, counsellorId } = order
  if (!booking) return ''
  if (order.use === Use.used) return '如果咨询师中途离开，请改为申请售后。'
  if (!comesBack(order)) return ''
  if (!came.has(counsellorId)) return `预约开始后，如果等了${MINUTES_AWAITED}分钟咨询师仍未到，再来结束可全额退款。`
  return came.has(clientId) ? '如果到预约结束仍未见面，费用会全额退回。' : ''
}

forMembers(api.closingQuestion, ({ order_id }, member) =>
  asParty('buyer', member, order_id, order => {
    const { status, fen, secondsLeft, place } = order
    if (status === Status.waiting || isRefundable(order))
      return { data: `${fen ? `取消后 ${inCny(fen)} 将原路退回，` : ''}确定取消订单吗？` }
    if (status !== Status.paid) return CHANGED
    if (order.refund === Refund.underReview) return UNDER_REVIEW
    if (givesRestBack(order)) {
      const why = isLeft(order) ? '咨询师无法继续为您服务，' : ''
      return { data: `${why}结束后未使用部分的 ${inCny(fen * unusedPart(order))} 将原路退回。确定结束本次咨询吗？` }
    }
    // Only online time is measured, so for a visit no remaining time can be named.
    const rest =
      place === ServicePlace.online && secondsLeft ? `本单还剩${formatSeconds(secondsLeft)}，结束后不能再使用，` : '结束后'
    const loss = (secondsLeft || order.withPrivilege) && fen ? `${rest}费用不予退还。` : ''
    return { data: `${loss}${loss && comingBack(order)}确定结束本次咨询吗？` }
  }),
)

forMembers(api.finishConsultation, ({ id }, member) => asParty('buyer', member, id, endByClient))
forMembers(api.finishPackage, ({ order_id }, member) => asParty('buyer', member, order_id, endByClient))

const whileWaiting = (step: (order: Consultation) => Refusal | void) => (order: Consultation) =>
  order.status === Status.waiting ? step(order) : CHANGED

forMembers(api.cancelOrder, ({ order_id }, member) => asParty('buyer', member, order_id, whileWaiting(callOff)))

forMembers(api.decideOrder, ({ order_id, status }, member) => {
  const step = { [api.Decision.accept]: accept, [api.Decision.reject]: reject }[Number(status)]
  return step ? asParty('seller', member, order_id, whileWaiting(step)) : refuse('参数错误')
})

type Rated = Pick<Rating, 'counsellorId' | 'kind' | 'itemId'>
const UNFINISHED = refuse('订单完成后才能评价')

function rate(order: Order, rated: Rated, fields: Sent<api.Scores & { evaluate: string }>, author: Member) {
  const text = fields.evaluate.trim()
  const most = longestEvaluation(rated.kind)
  if (text.length > most) return refuse(`评价不能超过${most}字`)
  const earlier = ratingOfOrder(order.id)
  const page = routeText('/pages/new_counsel/consult/consult_details', { member_id: rated.counsellorId, tab_index: 8 })
  if (earlier) {
    if (!text) return refuse('请输入内容')
    earlier.texts.push(text)
    return changed(order, { others: `${author.nickname}补充了对您的评价。`, page })
  }
  if (![fields.attitude, fields.ability, fields.degree].every(stars => /^[1-5]$/.test(stars))) return refuse('请完成星级评价')
  addRating({
    ...rated,
    orderId: order.id,
    memberId: author.id,
    attitude: Number(fields.attitude),
    ability: Number(fields.ability),
    degree: Number(fields.degree),
    texts: text ? [text] : [],
  })
  changed(order, { others: `${author.nickname}为您的咨询留下了评价。`, page })
}

forMembers(api.evaluateOrder, (fields, member) => {
  if (same(fields.type, EvaluationKind.need)) {
    const need = ownNeed(member, fields.order_id)
    if (!need) return NO_ORDER
    if (need.detail.state !== DemandState.completed) return UNFINISHED
    return rate(need, { counsellorId: need.detail.counsellorId, kind: EvaluationKind.need, itemId: 0 }, fields, member)
  }
  return asParty('buyer', member, fields.order_id, order => {
    const { status, counsellorId, serviceId, packageId } = order
    if (status !== Status.finished || !(serviceId || packageId)) return UNFINISHED
    const kind = packageId ? EvaluationKind.package : EvaluationKind.counselling
    return rate(paymentOf(order), { counsellorId, kind, itemId: packageId || serviceId }, fields, member)
  })
})

examples({
  '/pages/min/order/index': { query: { order_info: 9 } },
  '/pages/min/order/saleOrder': { as: '13800000002' },
  '/pages/min/order/seach/index': { query: { istype: 0 } },
  // A getter, since other files may still add seeds while this one loads.
  '/pages/min/order/order_detail': {
    get query() {
      return { infos: listedSeed(Seeded.finished).row, selectType: 0, type: 1 }
    },
  },
  '/pages/min/order/order_details': {
    get query() {
      return { type: 1, item: listedSeed(Seeded.inPerson).row }
    },
  },
})
