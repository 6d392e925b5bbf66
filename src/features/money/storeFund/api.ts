import { type Numeric, rest } from '@/core/endpoints'

/** Amounts are in fen. */
export interface StoreIncome {
  subscribe_name?: string
  created_time?: string
  /** Who bought it. */
  member_name?: string
  /** What the order cost, and the store's share of it. */
  total_price?: Numeric
  amount?: Numeric
}
export interface StoreAccount {
  store_amount: Numeric
  /** Today's income, and that of the month asked for. */
  store_amount_new: Numeric
  store_amount_list_amount: Numeric
  store_amount_list: StoreIncome[]
}
/** `show_time`: a month as YYYY-MM; empty for all. */
export const storeAccount = rest<{ store_id: Numeric; show_time?: string }, { response_data: StoreAccount }>(
  '/store/store/store_account',
)

export const PayoutChannel = { wechat: 1, alipay: 2, wallet: 3 } as const

export interface StorePayout {
  id: Numeric
  /** `PayoutChannel` */
  pay_type?: Numeric
  created_time?: string
  amount?: Numeric
}
export const storePayouts = rest<
  { store_id: Numeric; page: number; num: number },
  { response_data: { amount: Numeric; /** Withdrawals that aren't through yet. */ frozen_money: Numeric; lists: StorePayout[] } }
>('/store/store/amount_log')

interface Amount {
  store_id: Numeric
  amount: number
  pay_password: string
}
/** To the owner's own earnings. */
export const moveToWallet = rest<Amount>('/store/store/store_alipay', { once: true })
export const withdrawFund = rest<Amount & { type: number }>('/amount/amount/store_withdraw_alipay', { once: true })
