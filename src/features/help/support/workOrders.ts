import { same } from '@/platform/basics'
import { type WorkOrder, WorkOrderStatus } from './api'

const looks: Record<string, { text: string; color: string }> = {
  [WorkOrderStatus.waiting]: { text: '待处理', color: 'var(--brand-text)' },
  [WorkOrderStatus.inHand]: { text: '处理中', color: 'var(--danger-text)' },
  [WorkOrderStatus.processed]: { text: '已处理', color: 'var(--good-text)' },
  [WorkOrderStatus.withdrawn]: { text: '已撤回', color: 'var(--text-2)' },
}
export const statusOf = (order: WorkOrder) => looks[order.status]

export const isOpen = ({ status }: WorkOrder) => same(status, WorkOrderStatus.waiting) || same(status, WorkOrderStatus.inHand)
