/** Buying coins: the same two steps for the recharge page, a live room and a payment that falls short. */
import { succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE, viaLive } from '@/core/endpoints'
import { toast, withLoading } from '@/platform/feedback'
import { rechargeOrder } from './api'
import type { AppChannel } from './channels'
import { mayOrder } from './doubts'
import { payCall, payInApp, type PayTarget, payTarget, tellRefusal } from './payCall'

export const TOP_UP_PATH = '/amount/amount_pay'

export interface TopUpRoad {
  order(amounts: { amount: number; amount_giving: number }): ReturnType<typeof rechargeOrder>
  target(sn: string): PayTarget
  /** Stands before the reason for a refused order. */
  refused: string
  /** Said when the payment app has failed or was left. */
  failed: string
}

const MAIN_TOP_UP: TopUpRoad = {
  order: rechargeOrder,
  target: sn => payTarget(sn, TOP_UP_PATH, 'main'),
  refused: '错误：',
  failed: '未能成功支付',
}

export const LIVE_ROOM = { zbj: 9 } as const

export const LIVE_TOP_UP: TopUpRoad = {
  order: amounts => viaLive(rechargeOrder)({ ...LIVE_ROOM, ...amounts }),
  target: sn => payTarget(sn, `/api${TOP_UP_PATH}`, 'live'),
  refused: '',
  failed: '支付失败',
}

/** The order's number, or the person has been told. `paidAfterAll` gets an order in doubt that turns out to be paid. */
export async function orderTopUp(fen: number, bonusFen = 0, paidAfterAll?: (sn: Numeric) => unknown, road = MAIN_TOP_UP) {
  if (!(await mayOrder(paidAfterAll))) return undefined
  const refused = (reason: string) => void toast(road.refused + reason)
  const answer = await withLoading('加载中', road.order({ amount: fen, amount_giving: bonusFen }))
  if (!succeeded(answer, { refused })) return undefined
  return answer.response_data?.sn || refused(UNREADABLE)
}

/** True when it is paid, or the person has been told. No payment app opens for somebody who has left meanwhile. */
export async function payTopUp(sn: string, channel: AppChannel, stillWanted: () => boolean, road = MAIN_TOP_UP) {
  const verdict = await withLoading('加载中', payCall(road.target(sn), channel))
  if (verdict.is === 'unclear') void toast('错误')
  if (verdict.is === 'refused') tellRefusal(verdict.answer)
  if (verdict.is !== 'accepted' || !stillWanted()) return false
  return payInApp(sn, channel, verdict.reply, road.failed)
}
