import { shallowReactive, watch } from 'vue'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { modal, toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { type AppChannel, COINS, firstUsable, type PayChannel, WECHAT } from './channels'
import { attempt, IF_CHARGED, type Standing, standing, wasPaidUnheard } from './doubts'
import { BALANCE_ONLY, type Payment, type Reply } from './hosting'
import { leadToRecharge, payCall, payInApp, type PayReply, type PayTarget, payTarget, tellRefusal, type Verdict } from './payCall'
import { hasPin } from './pin'

export interface FlowRules {
  road(): PayTarget['road']
  /** In place of the usual pay call. */
  call?: typeof payCall
  /** The sheet goes away before a payment app opens, or when that returns. */
  closes: 'before the app' | 'after the app'
  /** What the PIN pays from; without it the coins. */
  balance?(): PayChannel
  /** It never opens straight on the PIN. */
  channelsFirst?(): boolean
}

/** One order's way from the choice of a channel to its outcome, under the payment box and the live-room chooser. */
export function usePaymentFlow(payment: Payment, rules: FlowRules) {
  const page = usePage()
  const usual = () => firstUsable([WECHAT, rules.balance?.() ?? COINS])!
  const state = shallowReactive({
    face: 'channels' as 'channels' | 'pin',
    channel: usual(),
    /** `target` and `fen` belong to the last opened order, and stay while the sheet slides away. */
    target: payTarget('', '', 'main'),
    fen: 0,
  })

  watch(
    () => payment.shown && payment.order,
    order => {
      if (!order) return
      // Where nothing is to be paid, there is no channel to choose.
      const isBalanceOnly = !order.fen || order.mode === BALANCE_ONLY
      const startsWithPin = (isBalanceOnly || device.platform === 'ios') && !rules.channelsFirst?.()
      state.face = startsWithPin ? 'pin' : 'channels'
      if (startsWithPin) void hasPin()
      state.target = { ...payTarget(order.sn, order.payapi, rules.road()), paidCodes: order.paidCodes }
      state.fen = order.fen
    },
    { immediate: true },
  )

  function paid(reply?: PayReply) {
    void toast('支付成功', { icon: 'success', mask: true })
    return payment.conclude(state.target.sn, reply?.body as Reply)
  }

  // Once the line is back, a payment that went unheard is asked about without a tap.
  events.on('own_records_stale', async () => {
    if (payment.stage === 'idle' && payment.order && page.isOnTop() && (await wasPaidUnheard(payment.order.sn))) await paid()
  })

  const request = (channel: PayChannel, pin?: string) =>
    withLoading('支付中', (rules.call ?? payCall)(state.target, channel, pin))

  function tell(verdict: Exclude<Verdict, { is: 'accepted' }>, mayBeCharged = false) {
    if (verdict.is === 'unclear')
      return void modal({ title: verdict.msg || '获得订单信息失败', text: mayBeCharged ? IF_CHARGED : undefined, cancel: false })
    tellRefusal(verdict.answer)
    // The page may show old records, such as a group that has become full or a coupon that is used up.
    events.emit('own_records_stale')
    leadToRecharge(verdict.answer, (ms, open) => page.laterIfOnTop(ms, open))
  }

  /** After a pay call that was not accepted, with what the look-up says of its order. */
  function tellUnpaid(verdict: Exclude<Verdict, { is: 'accepted' }>, { paid: hasPaid, lapsed }: Standing) {
    if (hasPaid) return paid()
    if (!lapsed) return tell(verdict, hasPaid === undefined)
    payment.close()
    // This order can't be paid any more: the next attempt makes a new one.
    payment.order = undefined
    tell({ is: 'refused', answer: { msg: lapsed } })
  }

  async function askForPin() {
    if (await hasPin()) state.face = 'pin'
  }

  const payFromBalance = (channel: PayChannel, pin: string) =>
    payment.during('paying from balance', async () => {
      const { sn } = state.target
      if (!(await hasPin())) return
      if (await wasPaidUnheard(sn)) return paid()
      const { verdict, ...found } = await attempt(sn, () => request(channel, pin))
      return verdict.is === 'accepted' ? paid(verdict.reply) : tellUnpaid(verdict, found)
    })

  const payWithApp = (channel: AppChannel) =>
    payment.during('paying in app', async () => {
      const { sn } = state.target
      if (rules.closes === 'before the app') payment.close()
      if (await wasPaidUnheard(sn)) return paid()
      const verdict = await request(channel)
      if (verdict.is === 'unclear') return tell(verdict)
      if (verdict.is === 'refused') return tellUnpaid(verdict, await standing(sn))
      if (!page.isOnTop()) return
      if (await payInApp(sn, channel, verdict.reply, '支付失败')) return paid(verdict.reply)
      payment.close()
      payment.order?.failed?.()
    })

  return Object.assign(state, { usual, askForPin, payFromBalance, payWithApp, paid })
}

export type PaymentFlow = ReturnType<typeof usePaymentFlow>
