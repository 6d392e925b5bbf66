import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const VoucherState = { unused: 1, used: 2, expired: 3 } as const

export interface VoucherRecord {
  id: Numeric
  /** What an order names it by. */
  voucher_id: Numeric
  title: string
  /** In fen. */
  amount: Numeric
  is_use?: Numeric
  /** How it is used, and what it is limited to. */
  mode_txt?: string
  type_txt?: string
  start_time: string
  end_time: string
  /** How many there were, and how many are left. */
  num?: Numeric
  over_num?: Numeric
  /** 1: the member has claimed this voucher on offer, and not used it yet. */
  is_receive?: Numeric
}

const list = (path: string) =>
  main<PageFields & { keywords: string; id: Numeric }, { data: VoucherRecord[]; count: Numeric }>(path)

export const vouchersOnOffer = list('/Voucher/getCouponsRule')
export const myVouchers = list('/Voucher/getMyCouponsRule')
export const usableVouchers = list('/Voucher/getUsableCoupons')
export const claimVoucher = main<{ id: Numeric }>('/Voucher/receiveCouponsRule', { once: 'untilHeard' })

/** Vouchers that are claimed with printed codes. */
export interface VoucherBatchInfo {
  /** How many codes have been claimed, of how many. */
  over: Numeric
  num: Numeric
  rules: string
}

/** `id` 0: whichever batch a code belongs to. */
interface CodeFields {
  id: Numeric
  bianhao: string
}
export const voucherBatch = main<CodeFields, { data: VoucherBatchInfo }>('/Coupons/couponsInfo')
export const claimByCode = main<CodeFields>('/Coupons/claimCoupons', { once: 'untilHeard' })
/** Ties a range of codes to one's own shop; without an end it is a single one. */
export const bindCodes = main<{ snum: string; enum: string }>('/Coupons/bangdingNum')
