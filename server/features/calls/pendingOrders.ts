import { formatTime } from '@/core/time'
import * as api from '@/features/calls/pendingOrders/api'
import { PoolMode, PoolStatus } from '@/features/calls/pendingOrders/api'
import { PayType } from '@/features/money/payment/payTypes'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse, type Refusal } from '@server/frame'
import { ServiceMode } from '@server/world/calendar'
import { paymentOf, placeConsultation, whyUnbookable } from '@server/world/consultations'
import { counsellorById, packagesOf, serviceById } from '@server/world/counsellors'
import { type Member, memberById } from '@server/world/members'
import { daysAgo, state } from '@server/world/state'
import { receive } from '@server/world/wallet'

const pool = state(() => {
  const paid = { clientId: 1, paidAt: daysAgo(0.2), takenAt: daysAgo(0.05), jiaji: 1, status: PoolStatus.toConfirm as number }
  const [service, bundle] = [serviceById(1002)!, packagesOf(2)[0]!]
  return [
    { ...paid, id: 1, mode: PoolMode.appointment, type: 2, offer: service, minutes: service.minutes },
    { ...paid, id: 2, mode: PoolMode.package, type: 2, offer: bundle, minutes: bundle.minutes * bundle.sessions },
    {
      ...paid,
      id: 3,
      mode: PoolMode.appointment,
      type: 1,
      offer: service,
      minutes: service.minutes,
      status: PoolStatus.toDispatch,
    },
  ].map(order => ({ ...order, counsellorId: order.status === PoolStatus.toConfirm ? order.offer.counsellorId : 0 }))
})
type Pending = ReturnType<typeof pool>[number]

function rowOf({ id, status, mode, type, jiaji, offer, minutes, paidAt, takenAt, counsellorId }: Pending): api.ReceivingRecord {
  const counsellor = memberById(counsellorId)
  return {
    id,
    status,
    mode: String(mode),
    type,
    jiaji,
    title: offer.title,
    price: offer.price,
    num: 1,
    duration: `${minutes}分钟`,
    pay_time: formatTime(paidAt, 'YYYY-MM-DD HH:MM'),
    seektime: formatTime(takenAt, 'YYYY-MM-DD HH:MM'),
    end_time: takenAt + 86_400,
    to_member_id: counsellorId,
    nickname: counsellor?.name ?? (status === PoolStatus.toDispatch ? '正在为您寻找咨询师' : ''),
    head_img: counsellor?.head_img ?? '',
    grade: counsellorById(counsellorId)?.grade ?? 0,
  }
}

export const poolOf = (member: Member) =>
  pool().filter(order => order.clientId === member.id && order.status !== PoolStatus.taken)

forMembers(api.pendingOrders, (fields, member) => paged(poolOf(member).map(rowOf), fields))

/** A step on the member's own order, from a state that `allows` it. */
const step =
  <Fields extends { id: string }>(
    allows: (order: Pending) => boolean,
    take: (order: Pending, member: Member, fields: Fields) => Refusal | void,
  ) =>
  (fields: Fields, member: Member) => {
    const order = poolOf(member).find(one => same(one.id, fields.id))
    if (!order) return refuse('订单不存在')
    return allows(order) ? take(order, member, fields) : refuse('订单状态已变化，请刷新后再试')
  }

const toConfirm = ({ status }: Pending) => status === PoolStatus.toConfirm

forMembers(
  api.hurryPending,
  step(
    ({ status }) => status === PoolStatus.toDispatch,
    order => void (order.jiaji = api.URGENT),
  ),
)

forMembers(
  api.refusePending,
  step(toConfirm, order => void Object.assign(order, { status: PoolStatus.toDispatch, counsellorId: 0 })),
)

forMembers(
  api.cancelPending,
  step(
    ({ status, type }) => type === 1 && status !== PoolStatus.refunded,
    (order, client) => {
      order.status = PoolStatus.refunded
      receive(client, 'coins', order.offer.price, { title: '购买咨询退款', payType: PayType.coins })
    },
  ),
)

forMembers(
  api.confirmPending,
  step<{ id: string; str_date: string; detail: string }>(toConfirm, (order, client, { str_date: date, detail }) => {
    const { counsellorId, offer } = order
    const booking = order.mode === PoolMode.appointment ? { date, slots: detail.split(',').filter(Boolean) } : undefined
    const obstacle = booking && whyUnbookable({ counsellorId, mode: ServiceMode.online }, booking)
    if (obstacle) return refuse(obstacle)
    if (booking && booking.slots.length > 1) return refuse('所选时间段多于订单时长')

    order.status = PoolStatus.taken
    const payment = paymentOf(
      placeConsultation({ clientId: client.id, ...(booking ? { serviceId: offer.id, booking } : { packageId: offer.id }) }),
    )
    // Its money came when it went into the pool.
    Object.assign(payment, { status: 'paid', payType: PayType.coins, paidAt: order.paidAt })
    payment.kind.paid(payment, client)
  }),
)
