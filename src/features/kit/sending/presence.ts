import { quietly } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { agrees, withLoading } from '@/platform/feedback'
import { pairSettings } from './api'

/** Asked before minutes of an immediate talk are paid: a counsellor who is away or busy makes the buyer wait. */
export async function agreesToWait(to_account: Numeric = '') {
  const peer = await withLoading('', quietly(pairSettings({ to_account })))
  if (same(peer?.data?.talks, 1)) return agrees('咨询师正在与他人咨询，支付后需等待TA结束。继续支付吗？')
  return !same(peer?.data?.online, 2) || agrees('咨询师现在不在线，支付后需等待TA上线。继续支付吗？')
}
