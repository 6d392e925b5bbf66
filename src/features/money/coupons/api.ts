import { main, type Numeric } from '@/core/endpoints'

/** What a held coupon and one on sale have in common. Amounts are in CNY. */
export interface CouponFace {
  id: Numeric
  /** The definition that it was issued from. */
  coupon_id?: Numeric
  /** The kind: see `kinds.ts`. */
  type: Numeric
  title: string
  price: Numeric
  /** The smallest order that it applies to. */
  use_price?: Numeric
  /** A deduction from `price_old`. */
  youhui?: Numeric
  price_old?: Numeric
  voucher_benefits?: string
  /** The counsellor who issued a trial coupon. */
  from_id?: Numeric
  /** Only for 1 the discount zone, 2 yellow-V counsellors. */
  xian?: Numeric
}

export interface CouponRecord extends CouponFace {
  type_txt?: string
  unit?: string
  use_price_txt?: string
  end_time?: string
  /** A voucher's code. */
  number?: string
  /** A voucher's rules; `is` 1: there is an explanation. */
  msg?: { txt: string; is?: Numeric }[]
  /** How often it was given away. */
  used_count?: Numeric
  /** 1 usable, 2 used, 3 expired */
  status?: Numeric
  /** How it was issued. */
  mode?: Numeric
}

/** With `read` 1: only those not announced yet, worth `price` together. `iss` 1: the shop is open. */
export const myCoupons = main<
  { type: number; page: number; num: number; read?: 1 },
  { response_data: { count: Numeric; lists: CouponRecord[]; iss?: Numeric; price?: Numeric } }
>('/Coupons/my_coupons_list')

/** The order that coupons are judged against: `type` is the kind that it accepts, `price` is in fen. */
export interface CouponUse {
  type: Numeric
  price: Numeric
  from_id: Numeric
  is_coupon: Numeric
  ready_second: Numeric
  appraisal_id?: Numeric
  /** 1: an offline class, which vouchers pay for too. */
  is_class?: Numeric
}

/** Usable, not usable and trial coupons. */
export const couponsForOrder = main<
  CouponUse & { page: number; num: number },
  { response_data: { count: Numeric; keyong: CouponRecord[]; bukeyong: CouponRecord[]; tiyan: CouponRecord[] } }
>('/Coupons/my_use_coupons_list')

/** 1 a voucher's code, 3 the explanation of its rules */
export type PromptKind = 1 | 3
/** `msg` is a text for the code, and a list of `{ txt }` for the explanation. */
export const voucherPrompt = main<{ id: Numeric; type: PromptKind }>('/Coupons/PromptCopy')

export const claimCoupon = main<{ id: Numeric; from_id: Numeric }>('/Coupons/receptionCoupon', { once: 'untilHeard' })
