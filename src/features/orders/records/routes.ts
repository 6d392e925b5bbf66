import type { Numeric } from '@/core/endpoints'
import { openCourse } from '@/features/kit/routes/openCourse'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import type { OrderRecord } from './api'
import { kindOf, ORDER_TYPES, type OrderType, type Side } from './codes'

export const openOrderedCourse = ({ project_id, project_type }: Pick<OrderRecord, 'project_id' | 'project_type'>) =>
  openCourse({ id: project_id, project_type })

/** The privileges that a counsellor offers, seen by whoever may buy them. */
const TO_BUY = 2

/** The service, package or course that was bought. */
export function openProduct(order: OrderRecord) {
  const kind = kindOf(order)
  const { privilege_of: member_id } = order
  if (member_id) return pages.open('/pages/min/qy/qy', { member_id, istype: TO_BUY })
  const idOr = (own: OrderRecord['pid']) => ({ id: Number(order.type) ? own : order.pid })
  if (kind === 'counselling') pages.open('/pages/counsel/onlineCounsel/onlineCounselDetail', idOr(order.subscribe_id))
  if (kind === 'package') pages.open('/pages/set-meal/set-meal', idOr(order.package_id))
  if (kind === 'course') openOrderedCourse(order)
}

const A_NEED = 12
/** The form for what went wrong with an order. */
export const openAfterSale = (kind: OrderType | 'need', order_id: Numeric) =>
  pages.open('/pages/min/setting/afterSale', { order_type: kind === 'need' ? A_NEED : ORDER_TYPES[kind].buyer, order_id })

/** A link-mic order has no page of its own. */
export function openDetail(order: OrderRecord, side: Side) {
  const kind = kindOf(order)
  if (!kind || kind === 'linkMic') return void toast('该订单没有更多详情')
  const query = { selectType: Number(side === 'seller'), type: Number(kind !== 'course') }
  pages.open('/pages/min/order/order_detail', query, { note: { infos: order } })
}
