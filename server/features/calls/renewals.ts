import * as api from '@/features/calls/room/api'
import { PayType } from '@/features/money/payment/payTypes'
import { forMembers, refuse } from '@server/frame'
import { isLinkMic, isRenewableBy } from '@server/world/calls/rooms'
import { linkMicRate } from '@server/world/chat/linkMic'
import { type Consultation, consultationOf, isOpen, renew } from '@server/world/counselling/consultations'
import { priceToday, serviceById } from '@server/world/counselling/counsellors'
import { createOrder, NO_ORDER, type Order, type OrderKind, orderOf, SALES, settle } from '@server/world/orders/orders'

const NOT_RENEWABLE = refuse('该订单不能续费')

interface Renewal {
  of: Consultation
  seconds: number
}

const renewal: OrderKind<Renewal> = {
  obstacle: ({ detail }) => (isOpen(detail.of) ? undefined : '该订单已结束'),
  paid: order => renew(order.detail.of, order.detail.seconds, order),
  concerns: ({ detail: { of, seconds } }) => [
    { member: of.counsellorId, page: SALES, did: `为“${of.title}”续费了${seconds / 60}分钟` },
  ],
}

forMembers(api.orderRenewal, ({ sn }, member) => {
  const order = consultationOf(member, sn)
  const service = serviceById(order?.serviceId)
  if (!order || !service || !isRenewableBy(member, order)) return NOT_RENEWABLE
  const detail = { of: order, seconds: service.minutes * 60 }
  const { sn: number, fen } = createOrder(renewal, member, { title: '咨询续费', fen: priceToday(service), detail })
  return { sn: number, price: fen, ready_second: service.minutes }
})

forMembers(api.orderMinutes, ({ sn, ready_second }, member) => {
  const order = consultationOf(member, sn)
  const rate = linkMicRate(order?.counsellorId)
  const minutes = Number(ready_second)
  if (!order || !rate || !isLinkMic(order) || !isRenewableBy(member, order)) return NOT_RENEWABLE
  if (!(minutes >= 5 && minutes <= 1000 && minutes % 5 === 0)) return refuse('续费时长不正确')
  const detail = { of: order, seconds: minutes * 60 }
  return { response_data: { sn: createOrder(renewal, member, { title: '连麦续费', fen: minutes * rate, detail }).sn } }
})

forMembers(api.payMinutes, ({ sn }, member) => {
  const order = orderOf(member, sn) as Order<Renewal> | undefined
  // No PIN is asked here, so nothing else may be paid this way.
  return order?.kind === renewal && isLinkMic(order.detail.of) ? settle(order, PayType.coins) : NO_ORDER
})
