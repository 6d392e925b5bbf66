import type { Answer, Numeric } from '@/core/endpoints'
import { BALANCE_ONLY } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import type { PlacedOrder } from './api'

/** What the payment box asks for: the reply's price, else the one worked out from a record. With nothing to pay it opens at the PIN. */
export function dueFor({ response_data: order }: Answer<PlacedOrder>, worked?: number) {
  const named: Numeric | undefined = order?.price === '' ? undefined : order?.price
  const fen = same(order?.isprice, 1) ? 0 : (named ?? worked)
  return { sn: order?.sn, fen, mode: Number(fen) === 0 ? BALANCE_ONLY : undefined }
}
