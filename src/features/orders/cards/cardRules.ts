/** What an order's card shows and offers. */
import { listOf } from '@/core/answers'
import { inCny } from '@/core/money'
import { projectType } from '@/core/text'
import { formatSeconds, formatTime } from '@/core/time'
import type { OrderRecord } from '@/features/orders/records/api'
import { bookedTimeOf, OrderUseState, type Side, standingOf, UNDER_REVIEW, wordsFor } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'

const COURSE_STATES: Record<string, string> = {
  1: '未支付',
  2: '已支付',
  3: '已使用',
  4: '已退款',
  7: '已重新派单',
  99: '已取消',
}
const COMMISSIONS: Record<string, string> = { 1: '提成审核中', 2: '提成审核中', 3: '提成被驳回', 4: '提成已发放' }

export const originOf = (order: OrderRecord) => (same(order.is_live, 2) ? '直播' : same(order.recom_type, 3) ? '小程序' : '')

function statesForBuyer(order: OrderRecord) {
  const { kind, is, finished, consultation, underReview } = standingOf(order)
  if (underReview) return [UNDER_REVIEW]
  if (kind === 'course') return [COURSE_STATES[String(order.order_status)]]
  if (!consultation) return []
  return wordsFor({
    待付款: is('unpaid'),
    未使用: is('paid') && same(order.state, OrderUseState.unused),
    [kind === 'package' ? '使用中' : '已使用']: is('paid') && same(order.state, OrderUseState.used),
    已完成: finished,
    已退款: is('refunded'),
    待接单: is('waiting'),
    已重新派单: is('redispatched'),
  })
}

function kindForSeller(order: OrderRecord) {
  const { kind, is, offline, instant, booked, underReview } = standingOf(order)
  if (kind === 'package') return [order.class_name]
  if (kind === 'course') return [projectType(order.project_type), is('refunded') && '已退款', underReview && UNDER_REVIEW]
  if (kind !== 'counselling') return []
  return offline ? ['线下咨询'] : wordsFor({ 即刻咨询: instant, 预约咨询: booked })
}

/** The labels at the right of a card's head: buyers read how the order stands, sellers what kind it is. */
export const labelsOf = (order: OrderRecord, side: Side) =>
  (side === 'buyer' ? statesForBuyer(order) : kindForSeller(order)).filter(label => !!label)

/** What the seller gets of it, or has had to give back. */
export function commissionOf(order: OrderRecord) {
  const { is, finished } = standingOf(order)
  if (is('refunded') && Number(order.taken_back)) return `提成已退回 ${inCny(order.taken_back)}`
  return (finished && COMMISSIONS[String(order.is_issue)]) || ''
}

/** Under the seller's name on the buyer's card. */
export function descriptionOf(order: OrderRecord) {
  const { kind, offline } = standingOf(order)
  const tags = listOf(order.tag_arr).map(({ tag_name }) => tag_name)
  if (kind === 'counselling')
    return [
      ...(offline ? [`线下见面：${order.store_name || '地点请与咨询师确认'}`] : []),
      `服务范围：${tags.slice(0, 2).join('、') || '暂无'}`,
      ...wordsFor({ [`订单时长：${formatSeconds(order.ready_second)}`]: Number(order.ready_second) }),
    ]
  const progress: Record<string, string | undefined> = { 1: '未观看', 2: order.look, 3: '已学完' }
  const line = kind === 'course' ? progress[String(order.status)] : kind === 'package' && order.validity
  return line ? [line] : []
}

/** The lines about an order's time: how much is left, when it is booked, and until when it is valid. */
export function timesOf(order: OrderRecord, side: Side) {
  const { kind, is, running, ended, finished, untimed, booked } = standingOf(order)
  if (kind === 'course') return side === 'buyer' && order.endtime ? [`到期时间：${order.endtime}`] : []
  const open = side === 'buyer' ? running : !ended && !finished
  const counselling = kind === 'counselling'
  return wordsFor({
    [`剩余服务时长：${kind === 'package' ? order.hour_seconds : formatSeconds(order.hour_second)}`]:
      open && !is('refunded') && (kind === 'package' || (counselling && untimed)),
    [`预约时间：${bookedTimeOf(order)}`]: counselling && booked && (open || is('waiting')),
    [`有效期至: ${formatTime(order.o_endtime)}`]: open && untimed && !Number(order.medical) && !is('refunded'),
  })
}

export function awaitsAcceptance(order: OrderRecord) {
  const { kind, is } = standingOf(order)
  return kind === 'counselling' && is('waiting')
}

/** `now` is in Unix seconds. */
export function offersContact(order: OrderRecord, now: number) {
  const { kind, running } = standingOf(order)
  return kind !== 'course' && running && Number(order.o_endtime) > now
}

/** Whether "咨询室" enters the room: true, the reason why not, or false without one. */
export function mayEnterRoom(order: Partial<OrderRecord>, now: number) {
  const { kind, is, ended, instant, booked } = standingOf(order)
  if (ended) return '该订单已结束'
  if (!(Number(order.hour_second) > 0)) return '该订单没有服务时长'
  if (same(order.is_case, 1) || kind === 'package' || kind === 'linkMic' || (kind === 'counselling' && instant)) return true
  if (!booked || !is('paid')) return false
  return now <= Number(order.o_endtime) || '已超过约定时间'
}

function buttonsOf(order: OrderRecord, side: Side) {
  const { kind, is, finished, offline, consultation } = standingOf(order)
  const forBuyer = side === 'buyer'
  const over = forBuyer && finished && same(order.is_self, 1) && same(order.status, 1)
  return {
    删除: forBuyer && (kind === 'course' ? !is('paid') : consultation && is('unpaid')),
    去支付: forBuyer && kind !== 'linkMic' && is('unpaid') && !order.lapsed,
    请及时填写个案记录: !forBuyer && consultation && same(order.case_record, 0),
    查看测评报告: Number(order.qingan_id) > 1,
    观看课程: forBuyer && kind === 'course' && is('paid'),
    去改签: forBuyer && is('paid') && same(order.issssss, 1),
    去核销: kind === 'package' && offline && is('paid'),
    完成: forBuyer && kind === 'package' && is('paid'),
    结束咨询: forBuyer && kind === 'counselling' && is('paid'),
    取消订单: forBuyer && awaitsAcceptance(order),
    再次下单: (over && consultation) || (forBuyer && order.lapsed),
    去评价: over && consultation,
    拒绝: !forBuyer && awaitsAcceptance(order),
    接受: !forBuyer && awaitsAcceptance(order),
    发信息: !forBuyer && kind === 'counselling' && finished,
  }
}

/** An action is known by its button. */
export type OrderCardAction = keyof ReturnType<typeof buttonsOf>
export const actionsOf = (order: OrderRecord, side: Side) => wordsFor(buttonsOf(order, side)) as OrderCardAction[]
