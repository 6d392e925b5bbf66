/** Paid orders that have lost their counsellor and wait for another to grab them. */
import { PoolMode, PoolStatus, URGENT } from '@/features/calls/pendingOrders/api'
import { PayType } from '@/features/money/payment/payTypes'
import { beforeAnswering, beforeTimeEnds } from '../../frame'
import { hasSpokenIn, records } from '../../messaging/records'
import { membersOf, newGroup } from '../../messaging/seed'
import type { Booking } from './calendar'
import { type Consultation, consultations, paymentOf, placeConsultation, Use } from './consultations'
import { tellParty } from '../chat/notices'
import { MY_ORDERS, settleWithoutMoney } from '../orders/orders'
import { counsellorById, Mode, type Offer, packageById, packagesOf, refreshHalls, serviceById, servicesOf } from './counsellors'
import { areApart } from '../account/blocks'
import { TO_FIND } from './lifetimes'
import { type Member, memberById } from '../account/members'
import { cycle, DAY, daysAgo, drop, state } from '../state'
import { receive } from '../money/wallet'
import { NEIGHBOUR_IDS } from '../account/townsfolk'

/** Moments are in Unix seconds. */
export interface PoolOrder {
  id: number
  clientId: number
  /** 0 while there is none. */
  counsellorId: number
  status: number
  kind: number
  /** 1 may be cancelled, 2 may be refused */
  type: number
  jiaji: number
  title: string
  /** Why it went into the pool. */
  reason: string
  topicIds: number[]
  fen: number
  minutes: number
  paidAt: number
  /** When it came into the hall last. */
  waitsSince: number
  takenAt: number
  groupID: string
  /** What it has become, once it is taken. */
  consultation?: Consultation
}

const TO_CONFIRM_SECONDS = DAY
const REASONS = ['咨询师超时未接单', '咨询师时间冲突', '用户申请更换咨询师']
const GROUP_MODES = { [PoolMode.group]: '群聊咨询', 4: '图文答疑', 5: '情感陪伴', 7: '解惑咨询' }
const UNTAKEN = { status: PoolStatus.toDispatch, counsellorId: 0, takenAt: 0, groupID: '' }

function seed(id: number, clientId: number, kind: number, own: Partial<PoolOrder> = {}): PoolOrder {
  const [service, bundle] = [serviceById(1002)!, packageById(2001)!]
  const bought = {
    [PoolMode.appointment]: { title: service.title, fen: service.price, minutes: service.minutes },
    [PoolMode.package]: { title: bundle.title, fen: bundle.price, minutes: bundle.minutes * bundle.sessions },
  }[kind] ?? { title: GROUP_MODES[kind as 4], fen: 6900 + (id % 3) * 3000, minutes: 30 }
  const paidAt = own.paidAt ?? daysAgo(0.2)
  const topicIds = [11, 21, 31].map(first => first + (id % 3) * 10 + (id % 5))
  return {
    id,
    clientId,
    kind,
    ...bought,
    ...UNTAKEN,
    topicIds,
    type: 2,
    jiaji: 1,
    reason: cycle(REASONS, id),
    paidAt,
    waitsSince: paidAt,
    ...own,
  }
}

export const pool = state(() => {
  const grabbed = { status: PoolStatus.toConfirm, counsellorId: 2, takenAt: daysAgo(0.05) }
  const modes = [PoolMode.appointment, PoolMode.package, ...Object.keys(GROUP_MODES).map(Number)]
  return [
    seed(1, 1, PoolMode.appointment, grabbed),
    seed(2, 1, PoolMode.package, grabbed),
    seed(3, 1, PoolMode.appointment, { type: 1 }),
    seed(4, 202, PoolMode.group, grabbed),
    ...Array.from({ length: 23 }, (_, index) =>
      seed(5 + index, cycle(NEIGHBOUR_IDS, index), cycle(modes, index), {
        paidAt: daysAgo(0.25 + index * 0.04),
        jiaji: index % 8 === 1 ? URGENT : 1,
      }),
    ),
  ]
})

/** What stands under the client's "我的待确认". */
export const poolOf = (client: Member) =>
  pool().filter(order => order.clientId === client.id && order.status !== PoolStatus.taken)

/** None for a member who is no counsellor. */
export const openTo = ({ id }: Member) =>
  counsellorById(id)
    ? pool().filter(order => order.status === PoolStatus.toDispatch && order.clientId !== id && !areApart(order.clientId, id))
    : []

export const poolOrderIn = (groupID: string) => pool().find(order => order.groupID && order.groupID === groupID)

/** Until when its client has to confirm the counsellor, or one has to be found. */
export const endsAt = ({ status, takenAt, waitsSince }: PoolOrder) =>
  status === PoolStatus.toDispatch ? waitsSince + TO_FIND.pool : takenAt && takenAt + TO_CONFIRM_SECONDS

/** The counsellor's own offer under which an appointment or a package is served. */
export const offerFor = ({ kind }: PoolOrder, counsellorId: number): Offer | undefined =>
  kind === PoolMode.package ? packagesOf(counsellorId)[0] : servicesOf(counsellorId).find(service => service.mode === Mode.booked)

export function openGroup(order: PoolOrder) {
  order.groupID ||= `pool-${crypto.randomUUID()}`
  if (records().groups.has(order.groupID)) return
  const [owner, client] = [String(order.counsellorId), String(order.clientId)]
  records().groups.set(
    order.groupID,
    newGroup(order.groupID, order.title, owner, { joinOption: 'NeedPermission', members: membersOf(owner, client) }),
  )
}

/** It becomes a counselling order at the price and length that were paid for, whatever the counsellor's own offer asks. */
export function take(order: PoolOrder, offer?: { serviceId: number; booking: Booking } | { packageId: number }) {
  const { clientId, counsellorId, title, fen, minutes, paidAt } = order
  const terms = { clientId, counsellorId, title, listPrice: fen, seconds: minutes * 60, ...offer }
  // Its counsellor has said yes by grabbing it.
  const consultation = placeConsultation({ ...terms, acceptedAt: daysAgo(0) })
  const payment = paymentOf(consultation)
  const refusal = settleWithoutMoney(payment)
  if (refusal) {
    drop(consultations(), one => one === consultation)
    return refusal
  }
  // Its money came when it went into the pool.
  payment.paidAt = paidAt
  Object.assign(order, { status: PoolStatus.taken, consultation })
  refreshHalls()
}

export const tellClient = ({ clientId, status }: PoolOrder, text: string) =>
  tellParty(clientId, { text }, status === PoolStatus.taken ? MY_ORDERS : '/pages/trtcMeeting/chatList?ist=1')

/** Takes an order from the counsellor who has grabbed it, telling them `why`. It returns to the hall, unless `status` ends it. */
export function putBack(order: PoolOrder, why: string, status: number = PoolStatus.toDispatch) {
  const page = status === PoolStatus.toDispatch ? '/pages/min/Order_center/Order_center' : ''
  if (order.counsellorId) tellParty(order.counsellorId, { text: why }, page)
  Object.assign(order, UNTAKEN, { status, waitsSince: daysAgo(0) })
  refreshHalls()
}

/** Its client wants nobody any more, or nobody was found. */
export function payBack(order: PoolOrder, why = '') {
  putBack(order, why, PoolStatus.refunded)
  receive(memberById(order.clientId)!, 'coins', order.fen, { title: '购买咨询退款', payType: PayType.coins })
}

/** No time is measured in a group: an order that is answered there is used once its counsellor has written. */
beforeTimeEnds(() => {
  for (const { consultation, groupID, counsellorId } of pool())
    if (consultation?.use === Use.unused && groupID && hasSpokenIn(groupID, counsellorId)) consultation.use = Use.used
})

beforeAnswering(() => {
  for (const order of pool()) {
    const { status, title } = order
    if (endsAt(order) >= daysAgo(0)) continue
    if (status === PoolStatus.toConfirm) {
      putBack(order, `订单“${title}”未在24小时内得到确认，已回到接单大厅。`)
      tellClient(order, `您未在24小时内确认订单“${title}”，我们正在重新为您寻找咨询师。`)
    } else if (status === PoolStatus.toDispatch) {
      payBack(order)
      tellClient(order, `暂时没有找到合适的咨询师，订单“${title}”的费用已原路退回。`)
    }
  }
})
