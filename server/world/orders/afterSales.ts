/** What went wrong with an order, as its buyer has told the platform. */
import type { addAfterSale } from '@/features/help/support/api'
import type { Sent } from '../../frame'
import { seededSn } from '../counselling/consultations'
import { daysAgo, state } from '../state'
import { type Order, orders } from './orders'
import { Seeded } from './seeds'

export interface AfterSale extends Sent<Parameters<typeof addAfterSale>[0]> {
  id: number
  sn: string
  member: number
  /** Unix seconds. */
  filedAt: number
  /** The state that a need had before the after-sale. */
  before?: number
}

const seeded = (): AfterSale[] => [
  {
    id: 1,
    sn: seededSn(Seeded.underReview),
    member: 1,
    filedAt: daysAgo(1),
    order_id: String(Seeded.underReview),
    order_type: '2',
    reason_id: '203',
    content: '通话中断了三次，重新接通后咨询师已经离开，剩下的时间没有用上。',
    thumb: '',
    audio: '',
    mobile: '13800000001',
  },
]

/** The last one of each order, by its `sn`. */
export const filed = state(() => new Map(seeded().map(one => [one.sn, one])))

/** Those that the platform has yet to decide on. An order that was refunded otherwise needs no decision. */
export const afterSales = () => [...filed().values()].filter(({ sn }) => orders().get(sn)?.status === 'paid')

export const isUnderReview = (order: Pick<Order, 'sn'>) => afterSales().some(({ sn }) => sn === order.sn)
