import * as api from '@/features/chat/window/api'
import { PayType } from '@/features/money/payment/payTypes'
import { forMembers, Refusal, refuse } from '@server/frame'
import { isShown } from '@server/world/account/blocks'
import { isLinkMic, openRoomFor } from '@server/world/calls/rooms'
import { linkMicRate, priceLinkMic } from '@server/world/chat/linkMic'
import { consultationOf, paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { NO_ORDER, settle } from '@server/world/orders/orders'

forMembers(api.linkMicOffer, ({ to_member_id }, member) => {
  const price = (Number(to_member_id) !== member.id && isShown(to_member_id) && linkMicRate(to_member_id)) || 0
  return { data: { id: price && Number(to_member_id), is_button: price && 1, price, iscoupons: 1 } }
})

forMembers(api.orderLinkMic, ({ to_member_id, ready_second, coupon_id }, member) => {
  const counsellorId = Number(to_member_id)
  const minutes = Number(ready_second)
  const rate = linkMicRate(counsellorId)
  if (!rate || counsellorId === member.id) return refuse('对方暂未开通连麦')
  if (!(minutes >= 5 && minutes <= 1000 && minutes % 5 === 0)) return refuse('连麦时长不正确')
  const { fen, couponId } = priceLinkMic(member, rate, minutes, coupon_id)
  // Without its coupon the order would cost more than the sheet has shown.
  if (Number(coupon_id) && !couponId) return refuse('优惠券已使用或已过期')
  const listPrice = minutes * rate
  const terms = { title: '连麦咨询', seconds: minutes * 60, listPrice, couponSaving: listPrice - fen, couponId }
  return { response_data: { sn: placeConsultation({ clientId: member.id, counsellorId, ...terms }).sn } }
})

// No PIN is asked here, so nothing else may be paid this way.
forMembers(api.payLinkMic, ({ sn }, member) => {
  const order = consultationOf(member, sn)
  if (order?.clientId !== member.id || !isLinkMic(order)) return NO_ORDER
  const outcome = settle(paymentOf(order), PayType.coins)
  return outcome instanceof Refusal ? outcome : { response_data: { sn: order.sn, group_id: openRoomFor(order) } }
})
