import type { Numeric, Outcome } from '@/core/endpoints'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { walletSummary, type WalletSummary } from '@/features/money/wallet/api'
import { pages, usePage } from '@/platform/pages'
import type { BillDetailRecord, LedgerFields } from './api'

export const Account = { balance: 1, deposit: 2, commission: 3 } as const
export const NO_RECORDS = '~暂无记录~'

export const useLedger = <A extends Outcome>(ask: (fields: LedgerFields) => Promise<A>) =>
  usePaging(paging => ask({ ...paging, num: paging.limit }), { limit: 20 })

/** One figure of the wallet, read anew whenever the page shows. */
export function useWalletFigure(name: keyof WalletSummary) {
  const figure = useLoading(walletSummary, answer => answer.data?.[name])
  keepCurrent(figure.again)
  return figure
}

/** The figure, in CNY, that the opening page has handed over. */
export function useHandedAmount() {
  return usePage().handedText('amount')
}

/** Opens the transfer of an amount out of the account `istype`, or without one out of the deposit. */
export const openTransfer = (amount: Numeric | undefined, istype?: typeof Account.commission) =>
  pages.open('/pages/min/my/consultationcurrencyconversion', { istype }, { note: { amount } })

export const openWithdrawal = () => pages.open('/pages/min/my/cashWidthdraw')
export const openBill = (info: BillDetailRecord) => pages.open('/pages/min/my/yj', {}, { note: { info } })
