import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface BankCardRecord {
  id: Numeric
  member_id: Numeric
  /** The key in `banksObj`. */
  issuer_id: string
  bank_name: string
  card_type: string
  card_no: string
}

export interface CardHolder {
  card_no: string
  card_name: string
  cert_no: string
  mobile_no: string
}

/** The bank's record of a card that waits for its SMS code; it goes back whole. */
export type PendingBind = Record<string, Numeric>

/** Without paging: all cards. */
export const bankList = main<Partial<PageFields & { keywords: string }>, { data: BankCardRecord[]; count: Numeric }>(
  '/Bspay/bankList',
)
export const unbindCard = main<BankCardRecord>('/Bspay/unbind', { once: 'untilHeard' })
export const applyForCard = main<CardHolder, { data: PendingBind }>('/Bspay/apply')
export const confirmCard = main<PendingBind & { verify_code: string }>('/Bspay/confirm', { once: 'untilHeard' })
