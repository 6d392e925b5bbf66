import * as api from '@/features/counselling/booking/api'
import { comingDates, stretchesOf } from '@/features/counselling/slots/grid'
import { answerSocket, forMembers, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import {
  consultationOf,
  mayRebook,
  paymentOf,
  placeConsultation,
  seedConsultations,
  Status,
  whyUnbookable,
} from '@server/world/counselling/consultations'
import { bookedTerms, bookingOf, NO_OFFER, OWN_OFFER, priceOf, provenanceOf } from '@server/world/counselling/consultationTerms'
import { serviceById } from '@server/world/counselling/counsellors'
import { acceptanceEnds } from '@server/world/counselling/lifetimes'
import { habitsOf } from '@server/world/counselling/openSettings'
import { ifOnShelf } from '@server/world/counselling/shelf'
import { changed } from '@server/world/orders/orders'
import { daysAgo } from '@server/world/state'

forMembers(api.orderSlots, (fields, client) => {
  const service = ifOnShelf(serviceById(fields.subscribe_id))
  if (!service) return NO_OFFER
  if (service.counsellorId === client.id) return OWN_OFFER
  const terms = bookedTerms(service, bookingOf(fields))
  if (terms instanceof Refusal) return terms
  const price = priceOf(service, terms.booking.slots.length, fields, client)
  if (price instanceof Refusal) return price
  const { sn, fen } = placeConsultation({ clientId: client.id, ...terms, ...price, ...provenanceOf(fields, client, service) })
  return { response_data: { sn, detail: fields.detail, price: fen } }
})

forMembers(api.rebook, (fields, client) => {
  const order = consultationOf(client, fields.order_id)
  if (order?.clientId !== client.id || !order.booking) return refuse('订单不存在')
  if (!mayRebook(order)) return refuse('该订单不可改签，咨询开始前24小时内无法改签')
  const booking = bookingOf(fields)
  const { length } = order.booking.slots
  const obstacle = booking.slots.length === length ? whyUnbookable(order, booking) : `需选择${length}个时间段`
  if (obstacle) return refuse(obstacle)
  // A counsellor who accepts orders by hand must accept the new hour too.
  const waits = order.status === Status.waiting || habitsOf(order.counsellorId).acceptsByHand
  const acceptBy = waits ? acceptanceEnds({ ...order, booking }, daysAgo(0)) : 0
  Object.assign(order, { booking, acceptBy }, waits && { status: Status.waiting, acceptedAt: 0 })
  const when = `${booking.date.slice(5)} ${stretchesOf(booking.slots)}`
  const question = waits ? '，请确认' : ''
  changed(paymentOf(order), { others: `${client.nickname}把咨询“${order.title}”改签到了 ${when}${question}。` })
})

/** Anybody may say anything on this line, so nothing of it is passed on: counsellors hear of an order when it is paid. */
answerSocket('/socket/orders', () => ({ heard() {}, closed() {} }))

seedConsultations(() => [
  { id: 471, clientId: 202, serviceId: 1002, booking: { date: comingDates()[1]!, slots: ['15:00-16:00'] } },
  { id: 472, clientId: 203, serviceId: 1003, place: 2, booking: { date: comingDates()[2]!, slots: ['16:00-17:00'] } },
])

const online = { member_id: 2, subscribe_id: 1002 }
examples({
  '/pages/counsel/onlineCounsel/selectCounselTime-new': { query: { ...online, type: 1 } },
  '/pages/counsel/releaseCounsel/time': { query: { ...online, zixun_type: 1, numge: 2 } },
  '/pages/counsel/offlineCounsel/selectCounselTime-new': { query: { member_id: 2, subscribe_id: 1003, type: 2 } },
  // These three prefer the service whose detail was opened last.
  '/pages/counsel/onlineCounsel/selectCounselTime': { query: { fromUserID: 1, to_member_id: 2, subscribe_id: 1002 } },
  '/pages/counsel/offlineCounsel/selectCounselTime': { query: { set_range_time: 60, subscribe_id: 1003 } },
  '/pages/counsel/releaseCounsel/time-new': { query: { subscribe_id: 1003 } },
  '/pages/counsel/selectCounselTime/index': {},
})
