import { live, main, type Numeric } from '@/core/endpoints'

/** In CNY, shown as sent. */
export interface WalletSummary {
  property: Numeric
  currency: Numeric
  amount: Numeric
  deposit: Numeric
}

/** What a bill tells beside its amount. Money is in fen, but in a withdrawal's quote and in `price` and `scribe_price`. */
type BillField =
  // The order and its parties; `to_member_name` is a counsellor, a teacher or a payee.
  | 'order_sn'
  | 'member_name'
  | 'to_member_name'
  | 'store_name'
  | 'pay_type'
  | 'pay_time'
  | 'end_time'
  // What it was for.
  | 'subscribe_title'
  | 'project_title'
  | 'package_title'
  | 'live_title'
  | 'margin_title'
  | 'viptypetitle'
  | 'advisory_type'
  | 'ready_second'
  | 'roomnumber'
  // What that cost, and what was taken off.
  | 'subscribe_price'
  | 'project_price'
  | 'package_price'
  | 'scribe_price'
  | 'price'
  | 'bargain_price'
  | 'vip_price'
  | 'firstorder'
  // A refund's, a live room's and a bonus's own.
  | 'refund_time'
  | 'refund_time_c'
  | 'money'
  | 'rex'
  | 'monthtime'
  | 'jdjiangjin'
  | 'description'
  | 'remarks'
  // A withdrawal's, as it was quoted.
  | 'tax'
  | 'tax_rate'
  | 'amountnew'
export type BillDescription = Partial<Record<BillField, Numeric | null>>

export interface BillRecord {
  /** The kind. */
  do_type?: Numeric
  title?: string
  created_time?: string
  sn?: string
  /** This and the next two are in fen. */
  amount?: Numeric
  total_price?: Numeric
  violation_money?: Numeric
  pay_type?: Numeric
  /** 1 money out, 2 money in */
  type?: Numeric
  /** The purse of an adjustment: 1 coins, 2 earnings */
  model?: Numeric
  nickname?: string
  store_name?: string
  advisory_type?: string
  description?: BillDescription | null
}

export interface WalletLedgerRow extends BillRecord {
  id: Numeric
  /** 1: the row is a whole `BillRecord`. Else the server lays out its detail. */
  version: Numeric
  money: string
}

export interface BillingDetail {
  title: string
  money: string
  description: { title: string; details: Numeric }[]
  remarks: string | null
}

export const walletSummary = main<void, { data: WalletSummary }>('/Wallet/getMyWallet')
/** `pay_type` 0: all channels. */
export const ledger = main<{ page: number; num: number; pay_type: number }, { data: WalletLedgerRow[] }>(
  '/Wallet/getMyWalletList',
)
export const billingDetail = main<{ id: Numeric }, { data: BillingDetail }>('/Wallet/getMyWalletInfo', { uncoded: true })

export const commission = main<void, { revenue: Numeric }>('/Revenue/identity')
export const presidentDeposit = main<void, { price: Numeric }>('/AwardDeposit/isHave')
/** Code 2: the member has none. */
export const lecturerDeposit = main<void, { price: Numeric }>('/AwardDepositTwo/isHave')
export const cartDeposit = live<void, { price_pay: Numeric }>('/Lives/LiveOfo/getCarRecord')
export const returnCarDeposit = live('/Lives/LiveOfo/returnCarDeposit', { once: 'untilHeard' })
