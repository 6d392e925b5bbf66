import { succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { openChat } from '@/features/chat/sending/openChat'
import { toMember } from '@/features/chat/sending/targets'
import { openCaseEditor } from '@/features/counselling/caseRecords/caseRecords'
import * as api from '@/features/orders/records/api'
import { evaluationKindOf, kindOf, OrderStatus, OrderUseState, standingOf } from '@/features/orders/records/codes'
import { openDetail, openOrderedCourse, openProduct } from '@/features/orders/records/routes'
import { modal, toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import type { OrderCardAction } from './cardRules'

type Order = api.OrderRecord

const agrees = async (text?: string) => (await modal({ title: '提示', text })) === 'ok'

/** The row shows what a step has changed until its list is loaded again. */
async function step(order: Order, request: Promise<Outcome>, change: Partial<Order>, done?: string) {
  if (!succeeded(await withLoading('加载中', request))) return
  Object.assign(order, change)
  void toast(done)
}

/** The server words the question: it knows what is lost or comes back. */
async function agreesToClose({ id }: Order) {
  const answer = await withLoading('加载中', api.closingQuestion({ order_id: id }))
  return succeeded(answer) && agrees(answer.data)
}

const decide = (order: Order, status: number, order_status: number, done: string) =>
  step(order, api.decideOrder({ order_id: order.id, status }), { order_status }, done)

export const chatWithOther = ({ duifangID }: Order) => Number(duifangID) > 1 && openChat(toMember(duifangID!))

/** `drop` takes the card off its list. */
export const ACTIONS: Record<OrderCardAction, (order: Order, drop: () => void) => unknown> = {
  async 删除(order, drop) {
    const type = api.DELETE_TYPES[kindOf(order) as keyof typeof api.DELETE_TYPES]
    if (!(await agrees('是否删除此订单？')) || !succeeded(await withLoading('', api.deleteOrder({ type, ids: order.id })))) return
    void toast('删除成功！')
    drop()
  },
  async 结束咨询(order) {
    if (!(await agreesToClose(order))) return
    await step(order, api.finishConsultation({ id: order.id }), {
      state: OrderUseState.finished,
      order_status: OrderStatus.finished,
    })
  },
  async 完成(order) {
    if (standingOf(order).underReview) return toast('退款审核中')
    if (!(await agrees('您确定要完成当前订单吗?'))) return
    await step(order, api.finishPackage({ order_id: order.id }), { order_status: OrderStatus.finished }, '操作成功')
  },
  async 取消订单(order) {
    if (!(await agreesToClose(order))) return
    await step(order, api.cancelOrder({ order_id: order.id }), { order_status: OrderStatus.refunded }, '取消成功')
  },
  拒绝: order => decide(order, api.Decision.reject, OrderStatus.refunded, '操作成功'),
  接受: order => decide(order, api.Decision.accept, OrderStatus.paid, '接单成功'),

  再次下单: openProduct,
  观看课程: openOrderedCourse,
  去评价: order => openDetail(order, 'buyer'),
  请及时填写个案记录: order => openCaseEditor(evaluationKindOf(order), order.id),
  查看测评报告: ({ appraisal_id, qingan_id, member_id }) =>
    pages.open('/pages/Personalreport/index', { id: appraisal_id, submit_id: qingan_id, appraisal_id, member_id, istype: 9 }),
  去改签: ({ num, to_member_id, id, on_type }) =>
    pages.open('/pages/counsel/onlineCounsel/selectCounselTime-new', {
      numss: num,
      member_id: to_member_id,
      order_id: id,
      type: on_type,
    }),
  发信息: ({ duifangID = '' }) => openChat(toMember(duifangID)),
}
