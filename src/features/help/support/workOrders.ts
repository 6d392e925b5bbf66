import { same } from '@/platform/basics'
import { type WorkOrder, WorkOrderStatus } from './api'

const looks: Record<string, { text: string; color: string }> = {
  [WorkOrderStatus.waiting]: { text: '待处理', color: '#FC9E25' },
  [WorkOrderStatus.inHand]: { text: '处理中', color: '#F82400' },
  [WorkOrderStatus.processed]: { text: '已处理', color: '#15BA11' },
  [WorkOrderStatus.withdrawn]: { text: '已撤回', color: '#666' },
}
export const statusOf = (order: WorkOrder) => looks[order.status]

export const isOpen = ({ status }: WorkOrder) => same(status, WorkOrderStatus.waiting) || same(status, WorkOrderStatus.inHand)
