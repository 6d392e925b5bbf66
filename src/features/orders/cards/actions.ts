import { succeeded } from '@/core/answers'
import { stepOn } from '@/core/current'
import type { Outcome } from '@/core/endpoints'
import type { Paging } from '@/core/paging'
import { openMyOrders } from '@/features/kit/routes/openers'
import { openChat } from '@/features/kit/sending/openChat'
import { toMember } from '@/features/kit/sending/targets'
import { openCaseEditor } from '@/features/orders/caseRecords/caseRecords'
import * as api from '@/features/orders/records/api'
import { evaluationKindOf, kindOf, OrderStatus, OrderUseState, standingOf, UNDER_REVIEW } from '@/features/orders/records/codes'
import { agreesToReject } from '@/features/orders/records/order'
import { openDetail, openOrderedCourse, openProduct } from '@/features/orders/records/routes'
import { same } from '@/platform/basics'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { awaitsAcceptance, type OrderCardAction } from './cardRules'

type Order = api.OrderRecord

const accepts = (text?: string) => agrees({ title: '提示', text })

type Orders = Paging<Order>

/** Takes a step on an order. The card takes on `change`; what else has changed comes with the list, which is read again. */
async function step(order: Order, orders: Orders, request: Promise<Outcome>, change: Partial<Order> = {}, done?: string) {
  if (!(await stepOn(orders.again, request))) return
  Object.assign(order, change)
  void toast(done)
}

/** Whether an order still waits for its counsellor, who may have accepted it since the card was drawn. */
async function stillWaits({ id }: Order, orders: Orders) {
  await withLoading('加载中', orders.again())
  const order = orders.rows.find(one => same(one.id, id))
  if (order && awaitsAcceptance(order)) return true
  void toast('订单状态已变化')
  return false
}

/** The server words the question: it knows what is lost or comes back. */
async function agreesToClose({ id }: Order) {
  const answer = await withLoading('加载中', api.closingQuestion({ order_id: id }))
  return succeeded(answer) && accepts(answer.data)
}

const decide = (order: Order, orders: Orders, status: number, order_status: number, done: string) =>
  step(order, orders, api.decideOrder({ order_id: order.id, status }), { order_status }, done)

export const chatWithOther = ({ duifangID, sn }: Order) =>
  void (Number(duifangID) > 0 ? openChat(toMember(duifangID!), { sn }) : toast('暂时无法联系对方'))

/** `orders` is the list that the card stands in. */
export const ACTIONS: Record<OrderCardAction, (order: Order, orders: Orders) => unknown> = {
  async 删除(order, orders) {
    const type = api.DELETE_TYPES[kindOf(order) as keyof typeof api.DELETE_TYPES]
    if (!(await accepts('是否删除此订单？')) || !(await stepOn(orders.again, api.deleteOrder({ type, ids: order.id })))) return
    void toast('删除成功！')
    orders.drop(order)
  },
  async 结束咨询(order, orders) {
    if (!(await agreesToClose(order))) return
    // It is finished, or refunded: the list that is read again tells.
    await step(order, orders, api.finishConsultation({ id: order.id }))
  },
  async 完成(order, orders) {
    if (standingOf(order).underReview) return toast(UNDER_REVIEW)
    const loss = Number(order.hour_second) ? `还剩${order.hour_seconds}，完成后不能再使用，费用不予退还。` : ''
    const begun = !same(order.state, OrderUseState.unused)
    if (!(await (begun ? accepts(`${loss}您确定要完成当前订单吗?`) : agreesToClose(order)))) return
    await step(order, orders, api.finishPackage({ order_id: order.id }), {}, '操作成功')
  },
  async 取消订单(order, orders) {
    if (!(await stillWaits(order, orders)) || !(await agreesToClose(order))) return
    await step(order, orders, api.cancelOrder({ order_id: order.id }), { order_status: OrderStatus.refunded }, '取消成功')
  },
  async 拒绝(order, orders) {
    if (!(await agreesToReject(order))) return
    await decide(order, orders, api.Decision.reject, OrderStatus.refunded, '操作成功')
  },
  接受: (order, orders) => decide(order, orders, api.Decision.accept, OrderStatus.paid, '接单成功'),

  再次下单: openProduct,
  去核销: () => openMyOrders('onSiteCases'),
  观看课程: openOrderedCourse,
  去支付: order => openDetail(order, 'buyer'),
  去评价: order => openDetail(order, 'buyer'),
  请及时填写个案记录: order => openCaseEditor(evaluationKindOf(order), order.id),
  查看测评报告: ({ appraisal_id, qingan_id, member_id }) =>
    pages.open('/pages/Personalreport/index', { id: appraisal_id, submit_id: qingan_id, member_id, istype: 9 }),
  去改签: ({ num, to_member_id, id, on_type }) =>
    pages.open('/pages/counsel/onlineCounsel/selectCounselTime-new', {
      numss: num,
      member_id: to_member_id,
      order_id: id,
      type: on_type,
    }),
  发信息: ({ duifangID = '', sn }) => openChat(toMember(duifangID), { sn }),
}
