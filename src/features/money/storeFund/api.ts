import { type Numeric, rest } from '@/core/endpoints'
import type { FeeQuote } from '@/features/money/earnings/api'

/** Amounts are in fen. */
export interface StoreIncome {
  subscribe_name?: string
  created_time?: string
  /** Who bought it. */
  member_name?: string
  /** What the order cost, and the store's share of it. */
  total_price?: Numeric
  amount?: Numeric
  /** 1: its order isn't over, so that the share can't be taken out yet. */
  is_waiting?: Numeric
}
export interface StoreAccount {
  /** What can be taken out, and what waits for its orders to be over. */
  store_amount: Numeric
  waiting_amount?: Numeric
  /** Today's income, and that of the month asked for. */
  store_amount_new: Numeric
  store_amount_list_amount: Numeric
  store_amount_list: StoreIncome[]
}
/** `show_time`: a month as YYYY-MM; empty for all. */
export const storeAccount = rest<{ store_id: Numeric; show_time?: string }, { response_data: StoreAccount }>(
  '/store/store/store_account',
)

export interface StorePayout extends Partial<FeeQuote> {
  id: Numeric
  /** 1 to WeChat, 2 to Alipay; any other value: into its owner's earnings. */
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
