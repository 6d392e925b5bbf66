import { main, type Numeric, type PageFields, rest } from '@/core/endpoints'

export const addFeedback = main<{ name: string; mobile: string; content: string }>('/Website/add_feedback', {
  once: 'untilHeard',
})

export interface AfterSaleReason {
  id: Numeric
  title: string
}
/** `type` is the kind of order, as the request sends it. */
export const afterSaleReasons = rest<{ type: string }, { response_data: { lists: AfterSaleReason[] } }>(
  '/aftersale/aftersale/aftersale_reason_list',
)
export const addAfterSale = main<{
  order_id: string
  order_type: string
  reason_id: Numeric
  content: string
  /** The photos' addresses, joined by commas. */
  thumb: string
  audio: string
  mobile: string
}>('/aftersale/add_aftersale', { once: 'untilHeard' })

export const WorkOrderStatus = { waiting: 1, inHand: 2, processed: 3, withdrawn: 4 } as const

export interface WorkOrder {
  work_id: Numeric
  /** The code that the member sees. */
  workorder: string
  status: Numeric
  content: string
  /** What the member wants to come of it. */
  result: string
  thumb: string[]
  /** The platform's answer; empty until there is one. */
  result_content: string
  result_thumb: string[]
  create_time: string
}
export const addWorkOrder = main<{ content: string; result: string; thumb: string }>('/Work/addWorkOrder', { once: 'untilHeard' })
export const workOrderDetail = main<{ work_id: Numeric }, { data: WorkOrder }>('/Work/workOrderDetail')
export const workOrders = main<PageFields, { data: WorkOrder[]; count: Numeric }>('/Work/workOrderList')
export const withdrawWorkOrder = main<{ work_id: Numeric }>('/Work/revocationWorkOrder', { once: 'untilHeard' })

export interface DemoVideo {
  title?: string
  thumb?: string
  video?: string
}

export const demoVideos = rest<{ page: number; num: number }, { response_data: { list: DemoVideo[] } }>(
  '/protocol/protocol/video_list',
)
