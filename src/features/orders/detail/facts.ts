/** The rows of the two pages that show one order. */
import type { Numeric } from '@/core/endpoints'
import { inCny } from '@/core/money'
import { ellipsText } from '@/core/text'
import { formatSeconds, formatTime } from '@/core/time'
import type { OrderRecord } from '@/features/orders/records/api'
import { amountOf, bookedTimeOf, paidFor, progressOf, type Side, standingOf } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'

/** Without a label it is a notice. */
export interface Fact {
  label: string
  value: string
}

type Row = [label: string, value: Numeric | undefined, holds?: unknown]

/** The rows that have a value, and whose condition, where they have one, holds. */
export const those = (...rows: Row[]): Fact[] =>
  rows.flatMap(([label, value = '', ...condition]) =>
    value !== '' && condition.every(Boolean) ? { label, value: String(value) } : [],
  )

/** The seller's name, chosen as in the search, on the profile and on the order's card. */
const sellerOf = ({ name, nickname }: OrderRecord) => name || nickname

const BY_VOUCHER = '本订单通过咨询券抵扣，咨询相应收益请前往《我的》---《我的钱包》查看。'

const STATES: Record<string, string> = { 1: '待付款', 2: '已支付', 3: '已使用', 4: '已退款', 5: '待接单', 99: '已取消' }

/** `consulting`: the page was opened for a service or a package, not a course. */
export function factsOf(order: OrderRecord, side: Side, consulting: boolean) {
  const { is, offline, untimed, fromZone, finished } = standingOf(order)
  const isLeft = consulting && untimed && !finished && !is('refunded')
  const [coupon, membership, firstOrder] = [order.bargain_price, order.vip_price, order.firstorder].map(Number)
  const amount = Number(amountOf(order))
  const paid = Number(paidFor(order))
  return those(
    ['订单号', order.sn],
    side === 'seller' ? ['下单用户', order.nickname] : [consulting ? '咨询师' : '讲师', sellerOf(order)],
    ['催眠中心', order.store_name, offline && order.store_name],
    consulting ? ['购买产品', ellipsText(order.title, 20)] : ['所购课程', order.title],
    ['订单状态', progressOf(order).join(' ') || STATES[String(order.order_status)], consulting || !is('paid')],
    ['支付时间', order.pay_time, order.pay_time],
    ['接单时间', order.sstarttime, order.sstarttime],
    ['订单时长', formatSeconds(order.ready_second), consulting && Number(order.ready_second)],
    ['剩余时长', formatSeconds(order.hour_second), isLeft],
    ['有效期至', formatTime(order.o_endtime), isLeft && Number(order.o_endtime)],
    ['订单金额', inCny(amount)],
    ['优惠金额', inCny(coupon), coupon && !fromZone],
    // Also what a group purchase or a shared cart has saved: no other line tells it.
    ['支付金额', inCny(paid), paid !== amount],
    ['', BY_VOUCHER, amount && !paid && same(order.is_project_invite, 0)],
    ['会员折扣', inCny(membership), membership && !fromZone],
    ['首单优惠', inCny(firstOrder), firstOrder],
    ['咨询方式', offline ? '线下预约' : '线上咨询', consulting && order.package_id === ''],
    ['预约时间', bookedTimeOf(order), consulting && offline && order.str_date],
  )
}

/** By the summary's `type`: a course, a consultation, a live. */
const NAMES: Record<string, [seller: string, product: string]> = {
  0: ['老师名称', '所购课程'],
  1: ['咨询师', '购买咨询'],
  2: ['讲师名称', '购买直播'],
}

export function summaryOf(order: OrderRecord, type = '') {
  const { is, offline, instant } = standingOf(order)
  const [seller = '', product = ''] = NAMES[type] ?? []
  const consulting = type === '1'
  // `o_endtime` may be the end of the order's validity, weeks away, so it counts only where no length is known.
  const seconds = Number(order.ready_second) || Number(order.o_endtime) - Number(order.s_starttime) || 0
  return those(
    ['订单号', order.sn],
    ['催眠中心', order.store_name, offline && order.store_name],
    [seller, sellerOf(order), seller],
    [product, order.title, product],
    ['订单状态', STATES[String(order.order_status)]],
    ['支付时间', order.pay_time, !is('unpaid')],
    ['订单时长', `${seconds / 60} 分钟`, consulting && seconds],
    ['订单金额', inCny(order.total_prices)],
    ['咨询方式', offline ? '线下咨询' : instant ? '即刻预约' : '预约咨询', consulting],
    ['预约时间', bookedTimeOf(order), consulting && offline && order.str_date],
    ['退款时间', order.refund_time, is('refunded')],
  )
}
