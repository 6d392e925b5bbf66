import type { Answer } from '@/core/endpoints'
import { amountToPay } from '@/features/money/checkout/prices'
import type { CheckoutChoice } from '@/features/money/checkout/purchase'
import type { PlacedOrder } from './api'

/**
 * What the payment box asks for: the reply's price, else a record's `list` price less the savings. With neither the box
 * stays shut.
 */
export function dueFor({ response_data: order }: Answer<PlacedOrder>, list = NaN, savings: Partial<CheckoutChoice> = {}) {
  return { sn: order?.sn, fen: amountToPay(list, savings, order ?? {}) }
}
