/** For a page that shows the channels itself: its order, and the payment app that pays it. */
import { succeeded } from '@/core/answers'
import { type Answer, type Numeric, UNREADABLE } from '@/core/endpoints'
import { toast, withLoading } from '@/platform/feedback'
import type { AppChannel } from './channels'
import { mayOrder } from './doubts'
import { payCall, payInApp, type PayTarget, tellRefusal } from './payCall'

interface Placing {
  /** Stands before the reason for a refused order. */
  refused: string
  loading?: string
  /** Gets an order in doubt that turns out to be paid. */
  paidAfterAll?: (sn: Numeric) => unknown
}

/** The order's number, or the person has been told. */
export async function placeOrder(
  order: () => Promise<Answer<{ response_data: { sn: string } }>>,
  { refused, loading = '加载中', paidAfterAll }: Placing,
) {
  if (!(await mayOrder(paidAfterAll))) return undefined
  const tell = (reason: string) => void toast(refused + reason)
  const answer = await withLoading(loading, order())
  if (!succeeded(answer, { refused: tell })) return undefined
  return answer.response_data?.sn || tell(UNREADABLE)
}

/** True when it is paid, or the person has been told. No payment app opens for somebody who has left meanwhile. */
export async function payThroughApp(target: PayTarget, channel: AppChannel, stillWanted: () => boolean, failure: string) {
  const verdict = await withLoading('加载中', payCall(target, channel))
  if (verdict.is === 'unclear') void toast('错误')
  if (verdict.is === 'refused') tellRefusal(verdict.answer)
  if (verdict.is !== 'accepted' || !stillWanted()) return false
  return payInApp(target.sn, channel, verdict.reply, failure)
}
