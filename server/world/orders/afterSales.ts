/** What went wrong with an order, as its buyer has told the platform. */
import type { addAfterSale } from '@/features/help/support/api'
import { same } from '@/platform/basics'
import type { Sent } from '../../frame'
import { state } from '../state'
import { Seeded } from './seeds'

export interface AfterSale extends Sent<Parameters<typeof addAfterSale>[0]> {
  id: number
  member: number
  /** The state of a need until now. */
  before?: number
}

/** Those that wait for the platform. */
export const afterSales = state<AfterSale[]>(() => [
  {
    id: 1,
    member: 1,
    order_id: String(Seeded.underReview),
    order_type: '2',
    reason_id: '203',
    content: '通话中断了三次，重新接通后咨询师已经离开，剩下的时间没有用上。',
    thumb: '',
    audio: '',
    mobile: '13800000001',
  },
])

export const isUnderReview = ({ id }: { id: number }) => afterSales().some(({ order_id }) => same(order_id, id))
