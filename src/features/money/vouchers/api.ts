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
}

const list = (path: string) =>
  main<PageFields & { keywords: string; id: Numeric }, { data: VoucherRecord[]; count: Numeric }>(path)

export const vouchersOnOffer = list('/Voucher/getCouponsRule')
export const myVouchers = list('/Voucher/getMyCouponsRule')
export const usableVouchers = list('/Voucher/getUsableCoupons')
export const claimVoucher = main<{ id: Numeric }>('/Voucher/receiveCouponsRule', { once: true })
