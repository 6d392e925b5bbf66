import type { OrderRecord } from '@/features/orders/records/api'
import { OrderStatus, standingOf } from '@/features/orders/records/codes'
import { same } from '@/platform/basics'
import { type SaleBuyerRecord, VOICE } from './api'

/** What the list is of: it decides what a row shows, and when its buyer may be called. */
export const ListKind = { plain: 1, online: 2, inPerson: 3 } as const

const EARLY_CALL_SECONDS = 7200
const STATES: Record<string, string> = { 1: '未支付', 2: '已支付', 3: '已使用' }
const ACCEPTANCE: Record<string, string> = { 1: '已接单', 2: '未接单' }

export const hasCalls = (kind: number) => kind === ListKind.online || kind === ListKind.inPerson

export const referralCodeOf = ({ medical }: SaleBuyerRecord) => (String(medical ?? '').length > 5 ? medical : undefined)

export function tagOf(row: SaleBuyerRecord, kind: number) {
  if (kind !== ListKind.online) return STATES[String(row.order_status)]
  return standingOf(row).instant ? ACCEPTANCE[String(row.is_jiedan)] : undefined
}

/** A sold order as a row of a list of buyers, where an order that waits for its counsellor counts as paid but not accepted. */
export function asBuyerRow(order: OrderRecord): SaleBuyerRecord {
  const { medical: _, member_id = '', pay_time, ...row } = order
  const waiting = standingOf(order).is('waiting')
  const order_status = waiting ? OrderStatus.paid : order.order_status
  return { ...row, member_id, order_status, is_jiedan: waiting ? 2 : 1, created_time: pay_time, mode_type: VOICE }
}

/** The order's state, as shown under a row of the online kind. */
export function stateOf(row: SaleBuyerRecord) {
  const { is, ended } = standingOf(row)
  if (is('refunded')) return '已退款'
  return ended && (is('paid') || is('finished')) ? '已结束' : STATES[String(row.order_status)]
}

/** Whether the buyer may be called: true, the reason why not, or false without one. `now` is in Unix seconds. */
export function mayCall(row: SaleBuyerRecord, kind: number, now: number) {
  const { is, ended, instant, booked } = standingOf(row)
  const start = Number(row.s_starttime)
  if (!hasCalls(kind)) return false
  if (ended) return '该订单已结束'
  if (!instant && !booked) return false
  if (is('unpaid')) return '该订单未支付'
  if (is('refunded')) return '该订单已退款'
  if (!is('paid') && !is('finished')) return false
  if (instant && is('paid') && !same(row.is_jiedan, 1)) return '您未接单不可通话'
  if (kind === ListKind.online && now < start) return '未到约定时间'
  if (kind === ListKind.inPerson && now + EARLY_CALL_SECONDS < start) return '预约前两小时才可拨打电话'
  return now > Number(row.o_endtime) ? '已超过约定时间' : true
}
