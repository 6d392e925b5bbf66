/** The orders that came through a store, for its owner. */
import { type Numeric, type PageFields, rest } from '@/core/endpoints'

/** Money is in fen, and every moment a text. Which fields there are depends on what was ordered. */
export interface StoreOrder {
  id: Numeric
  sn?: string
  order_status?: Numeric
  created_time?: string
  pay_time?: string
  /** The buyer. */
  member_id?: Numeric
  mai_member_name?: string
  /** The counsellor. */
  member_name?: string
  member_head_img?: string
  /** 0: the buyer of an unpaid order hasn't been reminded. */
  is_notice?: Numeric

  subscribe_title?: string
  subscribe_description?: string
  subscribe_thumb?: string
  subscribe_sale_num?: Numeric
  class_name?: string
  /** Both are an `AdvisoryType`. */
  advisory_type?: Numeric
  subscribe_type?: Numeric
  total_price?: Numeric
  store_name?: string
  /** When the consultation is or was; a listening group's orders say it in `detail`. */
  s_starttime?: string
  detail?: string
  /** Minutes, as ordered. */
  time_num?: Numeric
  /** Seconds consulted so far; a listening group's orders say it in `hour`. */
  ready_second?: Numeric
  hour?: Numeric

  /** Of a course. */
  project_title?: string
  project_content?: string
  project_type?: Numeric
  cover_thumb?: string
  y_total_price?: Numeric

  /** Of a live. */
  live_title?: string
  live_thumb?: string
  live_sn?: string
  live_price?: Numeric
  member_t_content?: string
  updated_time?: string
  create_time?: string
  /** How long it was on. */
  live_start_time?: string
}

type Orders = { response_data: { lists: StoreOrder[]; count: Numeric } }

export const StoreOrderType = { online: 2, inStore: 3 } as const
/** `type` is a `StoreOrderType`. Without a store, the orders of all that the member owns. */
export const storeOrders = rest<PageFields<'num'> & { type: number; store_id?: Numeric }, Orders>('/store/store/store_order')
/** The orders of a listening group. `order_status` 2: paid and not finished; 3: finished. */
export const groupOrders = rest<PageFields<'num'> & { order_status: number; store_id?: Numeric }, Orders>(
  '/store/store/store_order_sub',
)

export const remindBuyer = rest<{ order_id: Numeric; to_member_id?: Numeric }>('/store/store/addnotice', { once: 'untilHeard' })
/** Takes it off the store's list; its two parties keep it. */
export const removeFromStore = rest<{ type: 2; ids: Numeric; status: 3 }>('/myorder/myorder/del_order', { once: 'untilHeard' })
