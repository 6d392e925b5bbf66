/** A reading order after its payment. */
import { formatPrice } from '@/core/money'
import { completeReading, readingDetail, refundReading } from '@/features/assessments/readingOrders/api'
import { readingOrder } from '@/features/chat/window/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { records } from '@server/messaging/records'
import { examples } from '@server/routeList'
import {
  finishReading,
  isOpen,
  mayCancel,
  mayFinish,
  readingById,
  readingFacts,
  readingIn,
  type ReadingOrder,
} from '@server/world/assessments/readings'
import { isLinkMic } from '@server/world/calls/rooms'
import { finish } from '@server/world/counselling/consultationSteps'
import { consultationOf, Status } from '@server/world/counselling/consultations'
import { poolOrderIn } from '@server/world/counselling/pool'
import { NO_ORDER, refund } from '@server/world/orders/orders'

const alreadyOver = ({ detail }: ReadingOrder) => refuse(`订单已${detail.finished ? '完成' : '取消'}，请勿重复操作`)

forMembers(readingDetail, ({ order_id }, member) => {
  const order = readingById(order_id)
  if (!order || ![order.member, order.detail.counsellorId].includes(member.id)) return NO_ORDER
  const { appraisal_id, title, status, created_time } = readingFacts(order)
  return {
    data: {
      id: order.id,
      sn: order.sn,
      member_id: order.member,
      appraisal_id,
      title,
      status,
      connect: order.detail.question,
      tarot: JSON.stringify(order.detail.material),
      pay_time: created_time,
      total_price: formatPrice(order.listFen ?? order.fen),
      pay_price: order.fen,
      refund_price: formatPrice(order.status === 'refunded' ? order.fen : 0),
    },
  }
})

// Whoever sits in the group learns no more than the chat needs.
forMembers(readingOrder, ({ group_id }, member) => {
  const pooled = poolOrderIn(group_id)
  if (pooled && [pooled.clientId, pooled.counsellorId].includes(member.id)) {
    const { id = 0, status } = pooled.consultation ?? {}
    return { data: { id, member_id: pooled.clientId, appraisal_id: 0, is_affirm: Number(status === Status.paid) } }
  }
  const order = readingIn(group_id)
  if (!order || !records().groups.get(group_id)?.members.has(String(member.id))) return NO_ORDER
  return { data: { id: order.id, member_id: order.member, appraisal_id: order.detail.kind, is_affirm: Number(mayFinish(order)) } }
})

forMembers(completeReading, ({ group_id, order_id }, member) => {
  const order = readingIn(group_id)
  if (!order) {
    const call = consultationOf(member, order_id)
    return call?.clientId === member.id && isLinkMic(call) ? finish(call) : NO_ORDER
  }
  if (order.member !== member.id || !same(order.id, order_id)) return NO_ORDER
  if (!isOpen(order)) return alreadyOver(order)
  if (!mayFinish(order)) return refuse('咨询师还未解答，暂不能完成')
  finishReading(order)
  return { msg: '订单已完成' }
})

forMembers(refundReading, ({ group_id, order_id }, member) => {
  const order = readingIn(group_id)
  if (order?.member !== member.id || !same(order.id, order_id)) return NO_ORDER
  if (!isOpen(order)) return alreadyOver(order)
  if (!mayCancel(order)) return refuse('咨询师已开始解答，无法取消')
  refund(order)
  return { msg: '已取消并退款' }
})

examples({ '/pages/Myevaluation/tl_order_detail': { query: { order_id: 490 } } })
