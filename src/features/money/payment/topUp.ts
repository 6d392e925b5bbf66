/** Buying coins: the same two steps for the recharge page and for a payment that falls short. */
import { succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { toast, withLoading } from '@/platform/feedback'
import { rechargeOrder } from './api'
import type { AppChannel } from './channels'
import { mayOrder } from './doubts'
import { payCall, payInApp, payTarget, tellRefusal } from './payCall'

export const TOP_UP_PATH = '/amount/amount_pay'

/** The order's number, or the person has been told. `paidAfterAll` gets an order in doubt that turns out to be paid. */
export async function orderTopUp(fen: number, bonusFen = 0, paidAfterAll?: (sn: Numeric) => unknown) {
  if (!(await mayOrder(paidAfterAll))) return undefined
  const refused = (reason: string) => void toast(`错误：${reason}`)
  const answer = await withLoading('加载中', rechargeOrder({ amount: fen, amount_giving: bonusFen }))
  if (!succeeded(answer, { refused })) return undefined
  return answer.response_data?.sn || refused(UNREADABLE)
}

/** True when it is paid, or the person has been told. No payment app opens for somebody who has left meanwhile. */
export async function payTopUp(sn: string, channel: AppChannel, stillWanted: () => boolean) {
  const verdict = await withLoading('加载中', payCall(payTarget(sn, TOP_UP_PATH, 'main'), channel))
  if (verdict.is === 'unclear') void toast('错误')
  if (verdict.is === 'refused') tellRefusal(verdict.answer)
  if (verdict.is !== 'accepted' || !stillWanted()) return false
  return payInApp(sn, channel, verdict.reply, '未能成功支付')
}
