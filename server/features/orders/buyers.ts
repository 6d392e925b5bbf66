import { formatSeconds, formatTime } from '@/core/time'
import * as api from '@/features/orders/buyers/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { startOf } from '@server/world/counselling/calendar'
import { finish, reject } from '@server/world/counselling/consultationSteps'
import { type Consultation, consultations, Status, Use } from '@server/world/counselling/consultations'
import { isVisited } from '@server/world/counselling/lifetimes'
import { consultationFields } from '@server/world/orders/rows'
import { asParty } from './orders'
import { daysAgo } from '@server/world/state'

function buyerRow(order: Consultation): api.SaleBuyerRecord {
  const { nickname, head_img, mobile } = memberById(order.clientId)!
  const { id, sn, booking } = order
  return {
    ...consultationFields(order),
    id,
    sn,
    member_id: order.clientId,
    to_member_id: order.counsellorId,
    member_name: nickname,
    member_head_img: head_img,
    member_mobile: mobile,
    // This list knows no waiting: such an order is paid, and not accepted.
    order_status: order.status === Status.waiting ? Status.paid : order.status,
    is_jiedan: order.acceptedAt ? 1 : 2,
    created_time: formatTime(order.createdAt, 'YYYY-MM-DD HH:MM:SS'),
    mode_type: api.VOICE,
    medical: order.medical,
    time_range: JSON.stringify(booking ? [{ day: booking.date, time: booking.slots }] : []),
  }
}

forMembers(api.buyers, ({ id, ...paging }, member) => {
  const sold = consultations().filter(
    order =>
      order.counsellorId === member.id && same(order.packageId || order.serviceId, id) && order.status !== Status.cancelled,
  )
  const { data, count } = paged(sold, paging)
  return { response_data: { lists: data.map(buyerRow), count } }
})

forMembers(api.refundBooking, ({ sn }, member) =>
  asParty('seller', member, sn, order =>
    order.booking && startOf(order.booking) > daysAgo(0) ? reject(order) : refuse('已过咨询时间不可退款'),
  ),
)

/** A counsellor can't complete an order while its client has paid time left. */
function whyNotOver(order: Consultation) {
  if (order.status !== Status.paid || isVisited(order)) return
  if (order.withPrivilege) return refuse('特权到期后会自动完成')
  if (!order.secondsLeft) return
  if (order.use === Use.unused) return refuse('咨询尚未进行，不能完成')
  return refuse(`客户还有${formatSeconds(order.secondsLeft)}可用。用完、到期或客户结束后，订单会自动完成`)
}

forMembers(api.completeOrder, ({ order_id }, member) =>
  asParty('seller', member, order_id, order => whyNotOver(order) ?? finish(order)),
)

answer(api.reportCompletion, ({ rand_code }) =>
  consultations().some(order => order.medical && order.medical === rand_code && order.status === Status.finished)
    ? {}
    : refuse('推荐码不存在或订单未完成'),
)

examples({ '/pages/min/order/saleDetail': { query: { id: 1001, type: 2 }, as: '13800000002' } })
