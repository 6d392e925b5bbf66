import { reactive } from 'vue'
import { isOk, quietly, saysLoggedOut, signInAgain, succeeded } from '@/core/answers'
import { oneAtATime } from '@/core/taps'
import { SITE, Section } from '@/features/website/site/sections'
import { useSigningIn } from '@/features/website/site/signingIn'
import { type Off, same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { followPaymentForm } from '@/platform/paymentForm'
import { ALREADY_PAID, orderStatus, PayChannel, projectPay } from './api'

const ASKS_EVERY = 2000
const LEAVES_AFTER = 1200
const PAID = 2

/** Pays an order at a desk: by a code that the buyer's phone scans, or on Alipay's own page. */
export function useDeskPayment(sn: string) {
  const page = usePage()
  const { loggedOut } = useSigningIn()
  const payment = reactive({
    channel: PayChannel.wechat as number,
    /** What WeChat scans. */
    code: '',
    paid: false,
  })
  let stopAsking: Off | undefined

  function rest() {
    stopAsking?.()
    stopAsking = undefined
  }

  function paid(leave: () => unknown) {
    if (payment.paid) return
    payment.paid = true
    rest()
    void toast('支付成功', { icon: 'success' })
    page.later(LEAVES_AFTER, () => page.whenOnTop(leave))
  }

  const ask = oneAtATime(async () => {
    const answer = await quietly(orderStatus({ sn }))
    if (!answer) return
    if (isOk(answer)) paid(() => pages.replace('/website/cg/cg', { istype: PAID, out_trade_no: sn }))
    // The page would never learn of a payment by this code, so it asks for a sign-in instead of showing the code.
    else if (saysLoggedOut(answer)) signInAgain(answer, () => {})
  })

  function keepAsking() {
    rest()
    if (payment.code && !payment.paid) stopAsking = page.every(ASKS_EVERY, ask)
  }

  async function start() {
    const answer = await withLoading('加载中', projectPay({ pay_type: payment.channel, sn }))
    if (same(answer.code, ALREADY_PAID)) return paid(() => pages.relaunch(SITE, { istype: Section.orders }))
    if (!succeeded(answer, { loggedOut })) return
    const result = answer.result ?? ''
    if (payment.channel === PayChannel.alipay) {
      if (!followPaymentForm(result, 'alipaysubmit')) void toast('支付宝暂时无法打开，请使用微信支付')
      return
    }
    payment.code = result
    if (page.isOnTop()) keepAsking()
  }

  const choose = oneAtATime((channel: number) => {
    payment.channel = channel
    return start()
  })

  if (sn) page.onLoad(start)
  page.onHide(rest)
  // It may have been paid meanwhile.
  page.onShow(() => {
    if (!payment.code || payment.paid) return
    keepAsking()
    return ask()
  })

  return Object.assign(payment, { choose })
}
