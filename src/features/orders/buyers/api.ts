import { type Numeric, rest, sister } from '@/core/endpoints'
import type { OrderRecord } from '@/features/orders/records/api'

/** The `mode_type` by which buyers are called; 3 is by video. */
export const VOICE = 2

export interface SaleBuyerRecord extends OrderRecord {
  member_id: Numeric
  member_name?: string
  member_head_img?: string
  member_mobile?: string
  /** 1 accepted, 2 not. */
  is_jiedan?: Numeric
  created_time?: string
  mode_type?: Numeric
  /** The sister service's referral code; up to five characters are none. */
  medical?: string
  /** The booked times as JSON text, for the timetable page. */
  time_range?: string
}

/** `id` is the product's. */
export const buyers = rest<
  { id: Numeric; type: Numeric; page: number; num: number },
  { response_data: { lists: SaleBuyerRecord[]; count: Numeric } }
>('/saleorder/saleorder/sale_detail_list')
export const refundBooking = rest<{ sn: string }>('/suborder/suborder/refund_suborder', { once: 'untilHeard' })
export const completeOrder = rest<{ order_id: Numeric; member_id: Numeric }>('/suborder/suborder/suborder_order_status', {
  once: 'untilHeard',
})
/** Code 0 is a failure. */
export const reportCompletion = sister<{ rand_code: string }>('/Medical/order_ove')
