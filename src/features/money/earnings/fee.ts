import { known } from '@/core/text'
import type { FeeQuote } from './api'

/** What is kept back of a withdrawal and what arrives, where that isn't nothing. */
export const feeWords = ({ tax, tax_rate, amountnew }: Partial<FeeQuote> = {}) => [
  ...(Number(tax) ? [`税费：¥${tax} / ${tax_rate}`] : []),
  ...(Number(amountnew) ? [`实际到账金额：¥${amountnew}`] : []),
]

/** The same beside a withdrawal that has been made. */
export const feeNote = ({ tax, amountnew }: Partial<FeeQuote>) => (Number(tax) ? `税费¥${tax}${known`，到账¥${amountnew}`}` : '')
