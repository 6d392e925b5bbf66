import { main, type Numeric } from '@/core/endpoints'
import type { CouponFace, CouponRecord } from '@/features/money/coupons/api'

/** A coupon on sale. `price` is what it sells for; at 0 or less it is claimed without a payment. */
export interface CouponSaleItem extends CouponFace {
  name?: string
  /** How long it is valid. */
  time?: string
  /** Its face value. */
  worth?: Numeric
  worth_txt?: string
  /** The sale price in fen. */
  price_new?: Numeric
  /** 1: free, and the member has taken it. */
  is_receive?: Numeric
  mobile_back?: Numeric
}

export interface Campaign {
  title: string
  thumb: string
  /** Its end in Unix seconds; 0 for none. */
  time: Numeric
  /** The rules. */
  ttt: string
  /** The summary and the headline for sharing. */
  tt: { txt1: string; txt2: string }
}

export const couponsOnSale = main<
  { page: number; num: number; from_id?: number },
  Campaign & { data: CouponSaleItem[]; count: Numeric }
>('/Coupons/coupons_sell_list')

/** `code` 1: the invited member is greeted. */
export const invitationGreeting = main<{ from_id: number }>('/Coupons/tantantan')

export interface CouponOrder {
  id: Numeric
  /** The referrer's. */
  mobile: string
  /** Of whoever gets the gift. */
  seek_mobile: string
  /** 1 for oneself, 2 a gift */
  buy_type?: number
  from_id: Numeric
}

export const OrderCode = { granted: 2, unregistered: 3 } as const

/** `code` 1: the coupon is to be paid, as order `sn`, `price` in fen. Granted: the coupons are in `lists`, `price` in CNY. */
type OrderReply = { sn: string; price: Numeric; lists: CouponRecord[] }
export const orderCoupon = main<CouponOrder & { is?: 0 }, OrderReply>('/Coupons/create', { once: 'untilHeard' })
/** Registers whoever gets the gift, then orders. */
export const registerAndOrder = main<CouponOrder & { is: 1 }, OrderReply>('/Coupons/createWap', { once: 'untilHeard' })
