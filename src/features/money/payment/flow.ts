import { shallowReactive } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { modal, toast, withLoading } from '@/platform/feedback'
import { device } from '@/platform/device'
import { pages, usePage } from '@/platform/pages'
import { type AppChannel, isApp, type PayChannel, WECHAT } from './channels'
import { IF_CHARGED, isPaid, payCall, payInApp, type PayReply, type PayTarget, tellRefusal } from './payCall'
import { hasPin } from './pin'

const TOO_FEW_COINS = '您的钱包Quarni币不足！'
const BEFORE_RECHARGE_MS = 1000

/** The mode of an opening that goes straight to the PIN. */
export const BALANCE_ONLY = 2
export const startsWithPin = (mode?: number) => mode === BALANCE_ONLY || device.platform === 'ios'

export const tellPaid = () => void toast('支付成功', { icon: 'success', mask: true })

/** What money is doing. Whatever it is, nothing else starts until it is "idle" again. */
export type Stage = 'idle' | 'paying from balance' | 'paying in app' | 'topping up' | 'exchanging points'

export interface FlowRules {
  target(): PayTarget
  /** In place of the usual pay call. */
  call?: typeof payCall
  /** The sheet goes away before a payment app opens, or when that returns. */
  closes: 'before the app' | 'after the app'
  close(): void
  ended(result: unknown, paid: boolean, reply?: PayReply): void
}

/** One order's way from the choice of a channel to its outcome, under the payment box and the live-room chooser. */
export function usePaymentFlow(rules: FlowRules) {
  const page = usePage()
  const state = shallowReactive({
    shown: false,
    face: 'channels' as 'channels' | 'pin',
    stage: 'idle' as Stage,
    channel: WECHAT as PayChannel,
  })

  async function during(stage: Stage, work: () => Promise<unknown>) {
    if (state.stage !== 'idle') return
    state.stage = stage
    try {
      await work()
    } finally {
      state.stage = 'idle'
    }
  }

  /** The host hears only of the order that it holds now: it would take any outcome for that one's. */
  const isCurrent = (target: PayTarget) => target.sn === rules.target().sn

  /** The order that money may have left for without a word. It is looked up before anything pays it again. */
  let doubted: Numeric | undefined
  const doubt = (sn: Numeric) => void (doubted = sn)

  /** The accepted reply, "paid" for an order that turns out to be, or the person has been told. */
  async function request(target: PayTarget, channel: PayChannel, pin?: string) {
    if (target.sn === doubted && (await isPaid(target.sn))) return 'paid'
    const verdict = await withLoading('支付中', (rules.call ?? payCall)(target, channel, pin))
    if (verdict.is === 'accepted') return verdict.reply
    if (verdict.is === 'refused') {
      tellRefusal(verdict.answer)
      if (verdict.answer.msg === TOO_FEW_COINS) page.later(BEFORE_RECHARGE_MS, () => pages.open('/pages/min/my/toRecharge'))
      return
    }
    if (!isApp(channel)) doubt(target.sn)
    const paid = target.sn === doubted && (await isPaid(target.sn))
    if (paid) return 'paid'
    void modal({ title: '获得订单信息失败', text: paid === undefined ? IF_CHARGED : undefined, cancel: false })
  }

  async function askForPin() {
    if (await hasPin()) state.face = 'pin'
  }

  const payFromBalance = (channel: PayChannel, pin: string) =>
    during('paying from balance', async () => {
      const target = rules.target()
      const reply = (await hasPin()) && (await request(target, channel, pin))
      if (!reply) return
      tellPaid()
      if (!isCurrent(target)) return
      rules.ended(channel, true, reply === 'paid' ? undefined : reply)
      rules.close()
    })

  const payWithApp = (channel: AppChannel) =>
    during('paying in app', async () => {
      const target = rules.target()
      if (rules.closes === 'before the app') rules.close()
      const reply = await request(target, channel)
      if (!reply || (reply !== 'paid' && !(isCurrent(target) && page.isOnTop()))) return

      const { ok, result } =
        reply === 'paid' ? { ok: true, result: channel } : await payInApp(target.sn, channel, reply, '支付失败')
      if (ok) tellPaid()
      if (!isCurrent(target)) return
      if (rules.closes === 'after the app') rules.close()
      if (ok) rules.ended(result, true, reply === 'paid' ? undefined : reply)
      else rules.ended(result, false)
    })

  return Object.assign(state, { during, doubt, askForPin, payFromBalance, payWithApp })
}

export type PaymentFlow = ReturnType<typeof usePaymentFlow>
