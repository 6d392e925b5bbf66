import { main, type Numeric, type PageFields, sister } from '@/core/endpoints'
import type { BillingDetail } from '@/features/money/wallet/api'

export const WithdrawalChannel = { wechat: 1, alipay: 2, rozavod: 3, card: 7 } as const
export const WithdrawalState = { inReview: 0, toPay: 1, refused: 2, paid: 3, toConfirm: 6, crediting: 11 } as const

/** In CNY; `amountnew` is what reaches the account. */
export interface FeeQuote {
  tax: Numeric
  tax_rate: string
  amountnew: Numeric
}

export interface Withdrawal extends Partial<FeeQuote> {
  id: Numeric
  cash_type: Numeric
  cash_type_txt: string
  status: Numeric
  cash_time: string
  /** In fen. */
  cash_money: Numeric
  /** Why it was refused. */
  remark?: string
}

export interface CommissionSummary {
  revenue: Numeric
  /** What may be moved out. */
  isrevenue: Numeric
  /** Not empty: why nothing may be moved out now. */
  txt: string
}

export interface CommissionRow {
  /** 1 in, 2 out: the other way round than in a deposit's rows. */
  type: Numeric
  title: string
  addtime: string
  notice?: string
  amount: Numeric
  balance: Numeric
}

export type BillDetailRecord = Omit<BillingDetail, 'remarks'>

export interface DepositLedgerRecord extends BillDetailRecord {
  do_type: Numeric
  /** 1 out, 2 in */
  type: Numeric
  created_time: string
  amount: Numeric
  /** What the deposit holds after this movement. */
  current: Numeric
}

export interface CommissionRecord extends BillDetailRecord {
  addtime: string
  amount: Numeric
  price_txt: string
}

export interface MonthTotals {
  title1: string
  amount: Numeric
  title: string
  revenue: Numeric
}

export type LedgerFields = PageFields & { num: number }
type Ledger<Row> = { response_data: { lists: Row[] } }
/** The amount is in CNY. */
type Move = { amount: string; pay_password: string }

/** Both figures are in fen. */
export const earningsSummary = main<
  { page: number; num: number; pay_type: number },
  { response_data: { amount_info: { amount: Numeric; frozen_money: Numeric } } }
>('/amount/amount_log')

/** Code 1: the number belongs to a member of the sister service. */
export const sisterMembership = sister<{ mobile: string }>('/Somnara/rozavod_member')
/** The amount is in CNY. */
export const feeQuote = main<{ amount: string; pay_type: number }, FeeQuote>('/Amount/getTax')
/** For every channel. The amount is in fen. */
export const withdraw = main<{ type: number; bank_id: Numeric; amount: number; pay_password: string }>(
  '/Amount/withdraw_alipay',
  { once: true },
)
export const withdrawals = main<LedgerFields, Ledger<Withdrawal>>('/CashWithdrawal/getInfo')
/** `mchld` is so spelled. */
export const merchantTransfer = main<{ id: Numeric }, { mchld: string; appId: string; package: string }>(
  '/CashWithdrawal/getWechat',
)

export const commissionSummary = main<{ amount: Numeric }, CommissionSummary>('/Revenue/revenueinfo')
export const commissionLedger = main<LedgerFields, Ledger<CommissionRow>>('/Revenue/revenuelist')
export const moveCommission = main<Move>('/Revenue/transfer', { once: true })
export const commissionMonths = main<void, { data: { value: Numeric; text: string }[] }>('/Revenue/getTimeList')
export const commissionKinds = main<void, { data: { id: Numeric; name: string }[] }>('/Revenue/identity_list')
export const commissionRecords = main<
  PageFields & { type: Numeric; month: Numeric },
  MonthTotals & { data: CommissionRecord[]; count: Numeric }
>('/Revenue/revenue_log_list')

/** Code 1: `can_withdraw` may be moved out. `txt` comes with any code. */
export const depositCheck = main<{ amount: Numeric }, { txt: string; can_withdraw: Numeric }>('/Deposit/deposit_check')
export const depositLedger = main<LedgerFields, Ledger<DepositLedgerRecord>>('/Deposit/deposit_list')
export const moveDeposit = main<Move>('/Deposit/deposit_out', { once: true })
