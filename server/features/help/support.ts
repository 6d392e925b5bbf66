import type { Numeric } from '@/core/endpoints'
import { formatPrice, inCny } from '@/core/money'
import { formatTime, unixNow } from '@/core/time'
import { DemandState } from '@/features/counselling/needs/api'
import { stretchesOf } from '@/features/counselling/slots/grid'
import * as api from '@/features/help/support/api'
import { isOpen } from '@/features/help/support/workOrders'
import type { OrderType } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { giveBack, resume } from '@server/world/counselling/consultationSteps'
import { consultationOf, isUsable, Refund, Status } from '@server/world/counselling/consultations'
import { needTitle, OWN_NEEDS, ownNeed } from '@server/world/counselling/needs'
import { type AfterSale, afterSales, filed, isUnderReview } from '@server/world/orders/afterSales'
import { changed, refund } from '@server/world/orders/orders'
import { listedFor } from '@server/world/orders/rows'
import { Seeded } from '@server/world/orders/seeds'
import { daysAgo, nextId, state } from '@server/world/state'

const addressesIn = (thumb: string) => thumb.split(',').filter(Boolean)

export const feedback = state<{ member: number; name: string; mobile: string; content: string }[]>(() => [])

forMembers(api.addFeedback, ({ name, mobile, content }, member) => {
  if (!content.trim() || !name.trim() || !mobile.trim()) return refuse('请填写完整信息')
  feedback().push({ member: member.id, name, mobile, content })
})

const OF_CONSULTATIONS = ['咨询师未按时开始', '咨询时长不足', '通话中断，无法继续', '对咨询过程不满意']
/** By the kind of order. */
const REASONS: Record<string, string[]> = {
  1: ['课程无法播放', '内容与介绍不符', '课程长期未更新', '重复购买'],
  2: OF_CONSULTATIONS,
  3: ['到店后无法接待', '门店地址或时间有误', '对咨询过程不满意'],
  4: ['剩余次数不再使用', '一直约不到时间', ...OF_CONSULTATIONS],
  12: ['接单后无人联系', '服务与需求不符', ...OF_CONSULTATIONS],
}
const reasonsFor = (kind: string) =>
  [...(REASONS[Number(kind)] ?? []), '其他原因'].map((title, index) => ({ id: (Number(kind) || 0) * 100 + index + 1, title }))

answer(api.afterSaleReasons, ({ type }) => ({ response_data: { lists: reasonsFor(type) } }))

const KINDS: Record<string, OrderType> = { 1: 'course', 2: 'counselling', 3: 'counselling', 4: 'package' }
const A_NEED = '12'

/** What a request is about: a need, or an order of the lists, which may be a consultation. */
function subjectOf({ order_id, order_type }: Pick<AfterSale, 'order_id' | 'order_type'>, client: Member) {
  const need = order_type === A_NEED ? ownNeed(client, order_id) : undefined
  const bought = listedFor(client, 'buyer').find(({ kind, row }) => kind === KINDS[order_type] && same(row.id, order_id))
  const consultation = bought && consultationOf(client, bought.row.sn)
  const order = need ?? bought?.order
  /** What would go back, with all that was paid for it later. */
  const fen = order && [order, ...(order.joined ?? [])].reduce((sum, one) => sum + one.fen, 0)
  const title = need ? needTitle(need.detail) : (bought?.row.title ?? '')
  return { need, bought, order, consultation, fen, title }
}

const PASSED = '售后已通过，费用已退还'

/** Removes the request, and gives what it was about. */
function close(request: AfterSale) {
  filed().delete(request.sn)
  return subjectOf(request, memberById(request.member)!)
}

reviewed('afterSale', {
  title: '售后申请',
  page: ({ order_type }) => (order_type === A_NEED ? OWN_NEEDS : '/pages/min/order/index'),
  waiting: afterSales,
  member: request => request.member,
  facts(request) {
    const { consultation, fen, title } = subjectOf(request, memberById(request.member)!)
    const { counsellorId, booking } = consultation ?? {}
    return {
      订单: `${title} ${request.sn}`,
      ...(counsellorId && { 咨询师: memberById(counsellorId)!.nickname }),
      ...(booking && { 预约时间: `${booking.date} ${stretchesOf(booking.slots)}` }),
      金额: formatPrice(fen),
      原因: reasonsFor(request.order_type).find(({ id }) => same(id, request.reason_id))?.title ?? '',
      说明: request.content,
      照片: addressesIn(request.thumb),
      电话: request.mobile,
    }
  },
  passed(request) {
    const { title, fen } = subjectOf(request, memberById(request.member)!)
    return `“${title}”的售后申请已通过，${inCny(fen)} 已原路退回。`
  },
  rejected: request => `“${subjectOf(request, memberById(request.member)!).title}”的售后申请未通过审核`,
  pass(request) {
    const { order, consultation } = close(request)
    if (consultation) giveBack(consultation, { others: PASSED })
    else if (order) refund(order, { why: PASSED })
  },
  reject(request) {
    const { order, need, consultation, title } = close(request)
    if (consultation) resume(consultation, request.filedAt)
    if (need && request.before) need.detail.state = request.before
    const goesOn = !consultation || isUsable(consultation) ? '，订单照常进行' : ''
    if (order) changed(order, { others: `“${title}”的售后申请未通过${goesOn}。` })
  },
})

forMembers(api.addAfterSale, ({ order_id, order_type, reason_id, content, thumb, audio, mobile }, member) => {
  const { need, bought, order, consultation, title } = subjectOf({ order_id, order_type }, member)
  if (!order) return refuse('订单不存在')
  const isServed = need
    ? need.status === 'paid' && need.detail.counsellorId
    : bought?.row.order_status === Status.paid || bought?.row.order_status === Status.finished
  if (!isServed) return refuse('该订单当前不能申请售后')
  if (!reasonsFor(order_type).some(({ id }) => same(id, reason_id))) return refuse('请选择售后原因')
  if (isUnderReview(order)) return refuse('该订单已申请售后，请耐心等待处理')
  const before = need?.detail.state
  if (consultation) consultation.refund = Refund.underReview
  if (need) need.detail.state = DemandState.afterSale
  changed(order, { others: `${member.nickname}为“${title}”申请了售后，平台正在审核。` })
  filed().set(order.sn, {
    id: nextId(),
    sn: order.sn,
    member: member.id,
    filedAt: daysAgo(0),
    before,
    order_id,
    order_type,
    reason_id,
    content,
    thumb,
    audio,
    mobile,
  })
})

function workOrder(
  id: number,
  at: number,
  own: Pick<api.WorkOrder, 'content' | 'result'> & Partial<api.WorkOrder>,
): api.WorkOrder {
  return {
    work_id: id,
    workorder: `GD${formatTime(at).replaceAll('-', '')}${String(id).padStart(5, '0')}`,
    status: api.WorkOrderStatus.waiting,
    thumb: [],
    result_content: '',
    result_thumb: [],
    create_time: formatTime(at, 'YYYY-MM-DD HH:MM'),
    ...own,
  }
}

/** By member, the newest first. */
const workOrders = state(
  () =>
    new Map([
      [
        1,
        [
          workOrder(4, daysAgo(0.2), {
            content: '昨晚充值后余额没有马上更新，重新打开才看到。',
            result: '请帮忙确认没有重复扣款。',
          }),
          workOrder(3, daysAgo(2.1), {
            status: api.WorkOrderStatus.inHand,
            content:
              '上周六的语音咨询进行到一半断线了，重新接通花了七八分钟，这段时间也被算进了咨询时长，最后有些话没来得及说完。',
            result: '希望把断线的时间补回来。',
          }),
          workOrder(2, daysAgo(9.3), {
            status: api.WorkOrderStatus.processed,
            content: '已购课程的第三节只有画面，没有声音，其他章节都正常。',
            result: '希望尽快修复，想按顺序学完。',
            thumb: [cover(2), cover(5)],
            result_content: '您好，第三节的音轨已重新上传，现在可以正常播放。抱歉打断了您的学习，感谢您告诉我们。',
            result_thumb: [cover(7)],
          }),
          workOrder(1, daysAgo(23.4), {
            status: api.WorkOrderStatus.withdrawn,
            content: '找不到之前收藏的文章。',
            result: '帮我找回收藏记录。',
          }),
        ],
      ],
    ]),
)
export const workOrdersOf = (memberId: number) => workOrders().get(memberId) ?? []
const ownOrder = (memberId: number, id: string) => workOrdersOf(memberId).find(order => same(order.work_id, id))

forMembers(api.addWorkOrder, ({ content, result, thumb }, member) => {
  if (!content.trim() || !result.trim()) return refuse('请填写问题描述和预期结果')
  const order = workOrder(nextId(), unixNow(), { content, result, thumb: addressesIn(thumb) })
  workOrders().set(member.id, [order, ...workOrdersOf(member.id)])
})

interface OpenWorkOrder {
  id: Numeric
  member: number
  order: api.WorkOrder
}

/** Each is answered, with the reviewer's words where there are any. */
function reply({ order }: OpenWorkOrder, result_content = '您好，问题已经处理好了，感谢您告诉我们。') {
  Object.assign(order, { status: api.WorkOrderStatus.processed, result_content })
}

reviewed<OpenWorkOrder>('workOrder', {
  title: '工单',
  passed: '您的工单已处理，可以查看回复。',
  rejected: '您的工单有了回复',
  page: '/pages/min/userDetail/historicalWorders',
  waiting: () =>
    [...workOrders()].flatMap(([member, own]) => own.filter(isOpen).map(order => ({ id: order.work_id, member, order }))),
  member: ({ member }) => member,
  facts: ({ order: { workorder, content, result, thumb } }) => ({ 编码: workorder, 问题: content, 期望: result, 截图: thumb }),
  pass: row => reply(row),
  reject: reply,
})

forMembers(api.workOrders, (fields, member) => paged(workOrdersOf(member.id), fields))

forMembers(api.workOrderDetail, ({ work_id }, member) => {
  const data = ownOrder(member.id, work_id)
  return data ? { data } : refuse('工单不存在')
})

forMembers(api.withdrawWorkOrder, ({ work_id }, member) => {
  const order = ownOrder(member.id, work_id)
  if (!order) return refuse('工单不存在')
  if (!isOpen(order)) return refuse('该工单已结束，无法撤销')
  order.status = api.WorkOrderStatus.withdrawn
})

examples({ '/pages/min/setting/afterSale': { query: { order_type: 1, order_id: Seeded.finished } } })
