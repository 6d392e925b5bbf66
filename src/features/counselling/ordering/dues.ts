import type { Answer } from '@/core/endpoints'
import { amountToPay } from '@/features/money/checkout/prices'
import type { CheckoutChoice } from '@/features/money/checkout/purchase'
import { BALANCE_ONLY } from '@/features/money/payment/hosting'
import type { PlacedOrder } from './api'

/**
 * What the payment box asks for: the reply's price, else a record's `list` price less the savings. With neither the box
 * stays shut; with nothing to pay it opens at the PIN.
 */
export function dueFor({ response_data: order }: Answer<PlacedOrder>, list = NaN, savings: Partial<CheckoutChoice> = {}) {
  const fen = amountToPay(list, savings, order ?? {})
  return { sn: order?.sn, fen, mode: fen === 0 ? BALANCE_ONLY : undefined }
}
