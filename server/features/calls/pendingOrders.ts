import * as api from '@/features/calls/pendingOrders/api'
import { GrabRefusal, inGroupChat, PoolMode, PoolStatus } from '@/features/calls/pendingOrders/api'
import { waitingOrders } from '@/features/chat/noticeCounts/api'
import { confirmPending } from '@/features/counselling/booking/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse, type Refusal } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { concernTitle, counsellorById, refreshHalls } from '@server/world/counselling/counsellors'
import {
  endsAt,
  offerFor,
  openGroup,
  openTo,
  payBack,
  pool,
  poolOf,
  type PoolOrder,
  putBack,
  take,
  tellClient,
} from '@server/world/counselling/pool'
import { momentText } from '@server/world/orders/rows'
import { daysAgo } from '@server/world/state'

const as = '13800000002'
examples({ '/pages/min/Order_center/Order_center': { as }, '/pages/min/Order_center/Graborders': { as } })

const COUNSELLORS_ONLY = refuse('认证咨询师才能接单')

/** An order as its client sees it. */
function rowOf(order: PoolOrder): api.ReceivingRecord {
  const { id, status, type, jiaji, title, counsellorId } = order
  const counsellor = memberById(counsellorId)
  return {
    id,
    status,
    mode: String(order.kind),
    type,
    jiaji,
    title,
    tag_name: order.topicIds.map(concernTitle),
    price: order.fen,
    num: 1,
    duration: `${order.minutes}分钟`,
    pay_time: momentText(order.paidAt),
    seektime: momentText(order.takenAt),
    end_time: endsAt(order),
    member_id: order.clientId,
    to_member_id: counsellorId,
    group_id: order.groupID,
    nickname: counsellor?.nickname ?? (status === PoolStatus.toDispatch ? '正在为您寻找咨询师' : ''),
    head_img: counsellor?.head_img ?? '',
    grade: counsellorById(counsellorId)?.grade ?? 0,
  }
}

function counsellorsRowOf(order: PoolOrder) {
  const { nickname, head_img } = memberById(order.clientId)!
  return { ...rowOf(order), nickname, head_img, title: order.reason }
}

forMembers(waitingOrders, (_, member) => ({ count: openTo(member).length }))

forMembers(api.openOrders, (fields, member) => {
  if (!counsellorById(member.id)) return COUNSELLORS_ONLY
  const rows = openTo(member)
    .sort((a, b) => b.jiaji - a.jiaji || b.paidAt - a.paidAt)
    .map(counsellorsRowOf)
    .filter(row => [row.nickname, row.title, ...row.tag_name].some(text => text.includes(fields.keywords)))
  return paged(rows, fields)
})

const grabbedBy = ({ id }: Member) =>
  pool()
    .filter(order => order.counsellorId === id && order.status !== PoolStatus.refunded)
    .sort((a, b) => b.takenAt - a.takenAt)

forMembers(api.grabbedOrders, (fields, member) => paged(grabbedBy(member).map(counsellorsRowOf), fields))

const grabbed = ({ status, groupID }: PoolOrder) => ({
  msg: status === PoolStatus.toConfirm ? '抢单成功，请等待用户确认。' : '抢单成功，请开始服务。',
  group_id: groupID,
})

forMembers(api.grabOrder, ({ id }, counsellor) => {
  if (!counsellorById(counsellor.id)) return COUNSELLORS_ONLY
  // Who asks again has not heard the first answer, and must not think the order lost.
  const held = grabbedBy(counsellor).find(one => same(one.id, id))
  if (held) return grabbed(held)
  const order = openTo(counsellor).find(one => same(one.id, id))
  if (!order) return refuse('手慢了，该订单已被抢走或已取消', GrabRefusal.gone)
  const inGroup = inGroupChat(order.kind)
  if (!inGroup && !offerFor(order, counsellor.id))
    return order.kind === PoolMode.package
      ? refuse('请先发布一个套餐', GrabRefusal.noPackage)
      : refuse('请先发布一个预约咨询', GrabRefusal.noService)

  Object.assign(order, { status: PoolStatus.toConfirm, counsellorId: counsellor.id, takenAt: daysAgo(0) })
  refreshHalls()
  if (inGroup) openGroup(order)
  if (inGroup && order.kind !== PoolMode.group) take(order)
  tellClient(order, `咨询师${counsellor.nickname}已接下您的订单“${order.title}”。`)
  return grabbed(order)
})

forMembers(api.pendingOrders, (fields, member) => paged(poolOf(member).map(rowOf), fields))

/** A step on the member's own order, from a state that `allows` it. */
const step =
  <Fields extends { id: string }>(
    allows: (order: PoolOrder) => boolean,
    run: (order: PoolOrder, member: Member, fields: Fields) => Refusal | void,
  ) =>
  (fields: Fields, member: Member) => {
    const order = poolOf(member).find(one => same(one.id, fields.id))
    if (!order) return refuse('订单不存在')
    return allows(order) ? run(order, member, fields) : refuse('订单状态已变化，请刷新后再试')
  }

const toConfirm = ({ status }: PoolOrder) => status === PoolStatus.toConfirm

forMembers(
  api.hurryPending,
  step(
    ({ status }) => status === PoolStatus.toDispatch,
    order => {
      order.jiaji = api.URGENT
      refreshHalls()
    },
  ),
)

forMembers(
  api.refusePending,
  step(toConfirm, (order, client) => putBack(order, `${client.nickname}没有接受您接下的订单“${order.title}”。`)),
)

forMembers(
  api.cancelPending,
  step(
    ({ status, type }) => status === PoolStatus.toDispatch || (type === 1 && status === PoolStatus.toConfirm),
    (order, client) => payBack(order, `${client.nickname}取消了订单“${order.title}”。`),
  ),
)

forMembers(
  confirmPending,
  step<{ id: string; str_date: string; detail: string }>(toConfirm, (order, _, { str_date: date, detail }) => {
    if (order.kind === PoolMode.group) return take(order) ?? openGroup(order)
    const offer = offerFor(order, order.counsellorId)
    if (!offer) return refuse('咨询师的服务已下架，请拒绝后重新派单')
    if (order.kind === PoolMode.package) return take(order, { packageId: offer.id })

    const booking = { date, slots: detail.split(',').filter(Boolean) }
    if (booking.slots.length > 1) return refuse('所选时间段多于订单时长')
    return take(order, { serviceId: offer.id, booking })
  }),
)
