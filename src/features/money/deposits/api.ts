import { main, type Numeric, rest } from '@/core/endpoints'

/** From `firstFee` up, the kinds are certification fees. */
export const DepositKind = { all: 0, online: 1, inStore: 2, affiliation: 3, slowResponse: 4, firstFee: 9 } as const

/** Amounts are in fen. */
export interface DepositRecord {
  type: Numeric
  title?: string
  /** What the kind requires, and what the member has paid into it. */
  price?: Numeric
  my_amount?: Numeric
  /** A certification's fee. */
  min_price?: Numeric
  /** Before a reduction; 0 without one. */
  original_price?: Numeric
  /** The rules, as escaped markup. */
  content?: string
  /** 1: it must be paid before publishing. */
  now_go_pay?: Numeric
}

export const deposits = main<{ type: Numeric }, { response_data: { lists: DepositRecord[] } }>('/Margin/margin_list')
export const depositOrder = main<{ type: Numeric }, { response_data: { sn: string }; price: Numeric }>('/Margin/create_order')
export const DEPOSIT_PAY_PATH = '/Margin/margin_pay'
export const returnDeposit = main<{ type: Numeric; pay_password: string }>('/Margin/return_margin', { once: 'untilHeard' })

export const SecurityDepositState = { unpaid: 0, paid: 1, returnable: 2, movedOut: 3 } as const
/** Its `code` is a `SecurityDepositState`, not a success flag. */
export const securityDepositState = main('/Deposit/deposit_bond')

export const slowResponseGuarantee = rest<{ is_slow: 0 | 1 }>('/user/user/slowwillpay')

export const affiliationFeeOrder = rest<{ type: Numeric }, { response_data: { sn: string } }>('/margin/margin/create_order')

/** `code` 0: the deposit for online consultations hasn't been paid. */
export const hasDeposit = main('/User/isGuarantee')
