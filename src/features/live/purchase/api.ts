import { live, main, type Numeric } from '@/core/endpoints'

/** `types`: 1 in an interactive room, else 0. */
export const liveShopId = live<{ types: number; roomnumber: string; record_id: Numeric }, { small_shop_id: Numeric }>(
  '/Lives/LiveOrder/GetLiveShopId',
)

/** `from_member_id` is the anchor. */
export const orderTicket = live<
  { live_id: Numeric; bargain_id: ''; is_live: number; from_member_id: Numeric },
  { response_data: { sn: string; price?: Numeric } }
>('/Lives/LiveOrder/create_order')

/** `price` is in fen. */
export const orderPointsMembership = main<{ id: Numeric }, { sn: string; price: Numeric }>('/Integral/createVip')

/** The codes of an order's reply that lead somewhere. With `settled` there is nothing to pay, and `msg` says why. */
export const OrderCode = { settled: 3, membersOnly: 9 } as const
