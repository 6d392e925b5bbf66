import { verifyMedicalWorker } from '@/features/counselling/booking/api'
import { acceptInstantOrder } from '@/features/counselling/immediateCall/api'
import * as api from '@/features/counselling/ordering/api'
import { stretchesOf } from '@/features/counselling/slots/grid'
import { GoodsType } from '@/features/live/commerce/api'
import { presenceKey, toMember } from '@/features/kit/sending/targets'
import { PayType } from '@/features/money/payment/payTypes'
import { answer, forMembers, Refusal, refuse, type Sent } from '@server/frame'
import { isOnline } from '@server/messaging/accounts'
import { pushTo } from '@server/messaging/pushes'
import { examples } from '@server/routeList'
import { refusalTo } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { isTalkingPast } from '@server/world/calls/meetings'
import { presentIn } from '@server/world/calls/rooms'
import { isPresent } from '@server/world/chat/presence'
import { accept } from '@server/world/counselling/consultationSteps'
import {
  type Consultation,
  consultationOf,
  consultationsOf,
  isUsable,
  paymentOf,
  placeConsultation,
  questionOf,
  seedConsultations,
  seededSn,
  Status,
} from '@server/world/counselling/consultations'
import { bookedTerms, bookingOf, NO_OFFER, OWN_OFFER, priceOf, provenanceOf } from '@server/world/counselling/consultationTerms'
import { Mode, packageById, type Service, serviceById } from '@server/world/counselling/counsellors'
import { ifOnShelf } from '@server/world/counselling/shelf'
import { isListening } from '@server/world/counselling/openSettings'
import { bindToSale, orderedFrom, runningSale, type ShelfEntry, whyTooFew } from '@server/world/live/shelves'
import { NO_ORDER, settle } from '@server/world/orders/orders'
import { daysAgo, state } from '@server/world/state'

const LONGEST = 900 * 60

function placed(order: Consultation, entry?: ShelfEntry, pieces?: number) {
  bindToSale(paymentOf(order), entry, pieces)
  return { response_data: { sn: order.sn, price: order.fen, isprice: Number(order.fen === 0) } }
}

/** Whether the two are together, in a consultation room or in a chat with a usable order. */
function isTalkingWith(client: Member, { counsellorId }: Service) {
  const inChat = isPresent(String(client.id), presenceKey(client.id, toMember(counsellorId)))
  return consultationsOf(client).some(
    order =>
      order.clientId === client.id &&
      (presentIn(order).includes(String(counsellorId)) || (inChat && order.counsellorId === counsellorId && isUsable(order))),
  )
}

/** `isOffered`: sold in the counsellor's show, or while the two talk. That works without being open for instant orders. */
function instantTerms(service: Service, ready_second: string, isOffered: boolean) {
  const seconds = Number(ready_second)
  if (service.mode === Mode.inPerson) return refuse('线下咨询请先预约时间')
  if (!isOffered && !isListening(service.counsellorId)) return refuse('咨询师暂未开启即刻倾听', -2)
  if (seconds % 60 !== 0 || seconds < service.minutes * 60 || seconds > LONGEST) return refuse('咨询时长不正确')
  return { serviceId: service.id, seconds, booking: undefined }
}

/** What stations have handed to their medical workers. Each is good for one hour, once its worker is verified. */
const medicalCodes = state(
  () => new Map(['YH202601', 'YH202602'].map(code => [code, 'issued' as 'issued' | 'verified' | 'spent'])),
)

answer(verifyMedicalWorker, ({ rand_code }) => {
  const stage = medicalCodes().get(rand_code)
  if (!stage || stage === 'spent') return refuse('验证码不正确或已使用')
  medicalCodes().set(rand_code, 'verified')
})

function freeHour(
  service: Service,
  fields: Sent<Pick<api.SlotsOrdered, 'str_date' | 'detail'> & { medical: string }>,
  client: Member,
) {
  const byCode = service.price > 0
  if (byCode && medicalCodes().get(fields.medical) !== 'verified') return refuse('该服务需先验证医护身份')
  const terms = bookedTerms(service, bookingOf(fields), 60)
  if (terms instanceof Refusal) return terms
  if (terms.seconds > 3600) return refuse('免费服务一个小时')
  if (byCode) medicalCodes().set(fields.medical, 'spent')
  const order = placeConsultation({ ...terms, clientId: client.id, listPrice: 0, medical: byCode ? fields.medical : '' })
  settle(paymentOf(order), PayType.coins)
  return placed(order)
}

forMembers(api.orderService, (fields, client) => {
  const service = ifOnShelf(serviceById(fields.subscribe_id))
  if (!service) return NO_OFFER
  if (service.counsellorId === client.id) return OWN_OFFER
  if (fields.medical) return freeHour(service, fields, client)
  const entry = orderedFrom(fields, GoodsType.consultation, service.id)
  const terms =
    fields.advisory_type === '2'
      ? bookedTerms(service, bookingOf(fields))
      : instantTerms(service, fields.ready_second, !!entry || isTalkingWith(client, service))
  if (terms instanceof Refusal) return terms
  const units = terms.booking?.slots.length ?? terms.seconds / 60 / service.minutes
  const [sale, pieces] = [runningSale(entry), Math.ceil(units)]
  const tooFew = whyTooFew(sale, pieces)
  const price = tooFew ? refuse(tooFew) : priceOf(service, units, fields, client, { sale, inRoom: !!entry })
  return price instanceof Refusal
    ? price
    : placed(
        placeConsultation({ clientId: client.id, ...terms, ...price, ...provenanceOf(fields, client, service) }),
        entry,
        pieces,
      )
})

forMembers(api.orderPackage, (fields, client) => {
  const bundle = ifOnShelf(packageById(fields.package_id))
  if (!bundle) return NO_OFFER
  if (bundle.counsellorId === client.id) return OWN_OFFER
  if (fields.num !== '1') return refuse('购买数量不正确')
  const entry = orderedFrom(fields, GoodsType.package, bundle.id)
  const price = priceOf(bundle, 1, fields, client, { sale: runningSale(entry), inRoom: !!entry })
  if (price instanceof Refusal) return price
  return placed(
    placeConsultation({ clientId: client.id, packageId: bundle.id, ...price, ...provenanceOf(fields, client, bundle) }),
    entry,
  )
})

function whetherThere({ clientId, counsellorId }: Consultation) {
  if (!isOnline(counsellorId)) return 'TA现在不在线，您可以先留言'
  return isTalkingPast(clientId, counsellorId) ? 'TA正在与他人咨询，请稍候' : '您现在可以联系TA了'
}

function reminderOf(order: Consultation) {
  const { status, booking } = order
  if (status === Status.waiting) return '已通知咨询师，请等待咨询师接单。超时未接单将自动退款。'
  if (booking) return `预约成功，请于 ${booking.date.slice(5)} ${stretchesOf(booking.slots)} 准时出席。`
  return `下单成功，已通知咨询师，${whetherThere(order)}。`
}

/** Sends no reminder: the counsellor is told of an order when it is paid. */
forMembers(api.orderRemind, ({ sn }, client) => {
  const order = consultationOf(client, sn)
  if (order?.clientId !== client.id) return NO_ORDER
  if (order.status !== Status.paid && order.status !== Status.waiting) return refuse('订单未支付或已结束')
  return { msg: reminderOf(order), data: { sn: order.sn, to_member_id: order.counsellorId, phonenox: '' } }
})

forMembers(api.callPush, ({ member_id }, caller) => {
  if (!memberById(member_id)) return refuse('用户不存在')
  const refusal = refusalTo(caller.id, member_id)
  if (refusal) return refusal
  pushTo(member_id, { content: `${caller.nickname}正在呼叫您` })
})

forMembers(acceptInstantOrder, ({ sn }, counsellor) => {
  const order = consultationOf(counsellor, sn)
  return order?.counsellorId === counsellor.id ? accept(order) : NO_ORDER
})

const WAITING = { id: 470, clientId: 201, serviceId: 1001 }
seedConsultations(() => [{ ...WAITING, status: Status.waiting, paidAt: daysAgo(0), acceptBy: daysAgo(-1) }])

examples({
  '/pages/live/isNowCall': {
    query: { ...questionOf({ ...WAITING, sn: seededSn(WAITING.id) }), remark: '这几天总是睡不着，想现在聊一聊。' },
    as: '13800000002',
  },
})
