import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const PoolStatus = { toDispatch: 1, toConfirm: 2, taken: 3, refunded: 9 } as const
export const PoolMode = { appointment: 1, package: 2, group: 3 } as const
/** The `jiaji` of an order whose dispatch was sped up. */
export const URGENT = 2

/** A paid order in the common pool, which waits for a counsellor or for its client's word. */
export interface ReceivingRecord {
  id: Numeric
  status: Numeric
  mode: Numeric
  /** 1 may be cancelled, 2 may be refused */
  type: Numeric
  jiaji: Numeric
  title: string
  /** Fen. */
  price: Numeric
  /** Slots to book. */
  num: Numeric
  /** These three as shown. */
  duration: string
  pay_time: string
  seektime: string
  /** Unix seconds. */
  end_time: Numeric
  /** The counsellor; 0 while there is none. */
  to_member_id: Numeric
  nickname: string
  head_img: string
  grade: Numeric
}

export const pendingOrders = main<PageFields & { type: 1 }, { data: ReceivingRecord[]; count: Numeric }>(
  '/Receiving/confirmedList',
)
export const hurryPending = main<{ id: Numeric }>('/Receiving/urgent')
export const cancelPending = main<{ id: Numeric }>('/Receiving/cancelOrder')
export const refusePending = main<{ id: Numeric }>('/Receiving/memberDisagree')
/** An appointment names its day, and that day's slots joined by commas. */
export const confirmPending = main<{ id: Numeric; order_id?: Numeric; str_date?: string; detail?: string }>(
  '/Receiving/memberAgree',
)
