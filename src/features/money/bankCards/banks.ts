import { settings } from '@/platform/settings'
import type { BankCardRecord } from './api'

const names = {
  '01020000': '中国工商银行',
  '01030000': '中国农业银行',
  '01040000': '中国银行',
  '01050000': '中国建设银行',
  '01000000': '中国邮政储蓄银行',
  '03010000': '交通银行',
  '03020000': '中信银行',
  '03030000': '中国光大银行',
  '03050000': '中国民生银行',
  '03080000': '招商银行',
  '03090000': '兴业银行',
  '03100000': '浦发银行',
}

/** By a card's `issuer_id`. */
export const banksObj: Readonly<Record<string, { name: string; icon: string }>> = Object.fromEntries(
  Object.entries(names).map(([issuer, name]) => [issuer, { name, icon: `/static/pay/banks/${issuer}.svg` }]),
)

export const bankOf = (card: BankCardRecord) => banksObj[card.issuer_id] ?? { name: card.bank_name, icon: settings.bankCardIcon }
