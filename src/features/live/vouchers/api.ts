import { live, type Numeric } from '@/core/endpoints'
import type { LiveCouponCard } from '@/features/live/commerce/api'

/** The `code` of a claim or an order for a coupon that can be had no longer. */
export const GONE = 5

/** `number` is a voucher's code, 0 for other coupons. `price` is its value as it is shown, and `txt` is for the person. */
export const claimRoomCoupon = live<{ id: Numeric }, { txt: string; number: Numeric; price: Numeric }>('/Lives/User/getCoupon', {
  once: 'untilHeard',
})

/** `num`: how many can be taken; 0 stands for all that are left. */
export const issueVoucher = live<{ coupo_id: Numeric; num: number }>('/Lives/LiveOrder/GiveVouchers', { once: 'untilHeard' })

/** A coupon as the anchor of a live has it. `min_price` and `max_price` are amounts with two decimals. */
export interface LiveCoupon extends LiveCouponCard {
  /** How many are left. */
  num: Numeric
  /** Its value is drawn between the two prices; `randomTip` says so. */
  isRange?: boolean
  randomTip?: string
}
export const liveCoupons = live<{ appointment_id?: Numeric }, { data: LiveCoupon[] }>('/Lives/Courseware/abc6')

/** A card's `jiacan`, and an order's `buy_type`. */
export const BuyMode = { own: 1, gift: 2 } as const

/** `price` is in fen. */
export const orderRoomCoupon = live<
  { coupon_id: Numeric; buy_type: number; seek_mobile: string; from_id: Numeric },
  { txt: string; response_data: { sn: string; price: Numeric } }
>('/Api/Pay/CouponOrder')

export const COUPON_PAY = '/api/Pay/CouponPay'
