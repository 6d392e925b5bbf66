import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const PoolStatus = { toDispatch: 1, toConfirm: 2, taken: 3, refunded: 9 } as const
export const PoolMode = { appointment: 1, package: 2, group: 3 } as const
/** Three more modes are served in a group chat, and need no word of the client. */
export const inGroupChat = (mode: Numeric) => [PoolMode.group, 4, 5, 7].includes(Number(mode))
/** The orders that are open to counsellors, a client's own, and those that a counsellor has grabbed. */
export const PoolLayout = { open: 2, own: 3, grabbed: 4 } as const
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
  /** Among the open orders: why it went into the pool. */
  title: string
  tag_name: string[]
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
  /** The client, and the counsellor: 0 while there is none. */
  member_id: Numeric
  to_member_id: Numeric
  /** Empty until it has a group chat. */
  group_id: string
  /** Of the other party. */
  nickname: string
  head_img: string
  grade: Numeric
}

interface PoolPage {
  data: ReceivingRecord[]
  count: Numeric
}

export const pendingOrders = main<PageFields & { type: 1 }, PoolPage>('/Receiving/confirmedList')
export const hurryPending = main<{ id: Numeric }>('/Receiving/urgent')
export const cancelPending = main<{ id: Numeric }>('/Receiving/cancelOrder', { once: 'untilHeard' })
export const refusePending = main<{ id: Numeric }>('/Receiving/memberDisagree', { once: 'untilHeard' })

type Search = PageFields & { keywords: string }
export const openOrders = main<Search, PoolPage>('/Receiving/getReceivingList')
export const grabbedOrders = main<Search, PoolPage>('/Receiving/myReceivingList')

/** The codes of a refused grab: another was quicker, or the counsellor has nothing published to serve it with. */
export const GrabRefusal = { gone: 2, noService: 3, noPackage: 4 } as const
export const grabOrder = main<{ id: Numeric }, { group_id: string }>('/Receiving/receiving')
