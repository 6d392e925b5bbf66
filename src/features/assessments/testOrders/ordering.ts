import { isOk, succeeded } from '@/core/answers'
import { type Answer, type Numeric, type Outcome, UNREADABLE } from '@/core/endpoints'
import { formatPrice } from '@/core/money'
import type { Purchase } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { agrees, toast } from '@/platform/feedback'
import { PLACED, type PlacedOrder } from './api'

/** True, or the person has been told. Here `code` 1 is no success. */
export function isPlaced(answer: Outcome) {
  if (same(answer.code, PLACED)) return true
  if (isOk(answer)) void toast(answer.msg || UNREADABLE)
  else succeeded(answer)
  return false
}

type Placing = Pick<Purchase<Answer<PlacedOrder>>, 'accepts' | 'toPay'>

/** How the reply to a test's order is read. The `listed` price counts only where the reply names none. */
export const testOrder = (listed: Numeric | undefined): Placing => ({
  accepts: isPlaced,
  toPay: ({ response_data: order }) => ({ sn: order?.sn, fen: order?.price ?? listed }),
})

export const agreesToFee = async (fen: Numeric | undefined) =>
  await agrees({ title: '提示', text: `需支付${formatPrice(fen)}元测评费用` })
