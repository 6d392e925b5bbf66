import { known } from '@/core/text'
import type { FeeQuote } from './api'

/** The tax on a withdrawal and the amount that arrives, in words. What is 0 is left out. */
export const feeWords = ({ tax, tax_rate, amountnew }: Partial<FeeQuote> = {}) => [
  ...(Number(tax) ? [`税费：¥${tax} / ${tax_rate}`] : []),
  ...(Number(amountnew) ? [`实际到账金额：¥${amountnew}`] : []),
]

/** Tax and arriving amount in short, for the row of a withdrawal that has been made. */
export const feeNote = ({ tax, amountnew }: Partial<FeeQuote>) => (Number(tax) ? `税费¥${tax}${known`，到账¥${amountnew}`}` : '')
