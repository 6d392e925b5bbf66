import { reactive, ref, shallowRef } from 'vue'
import { succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { type AppChannel, WECHAT } from '@/features/money/payment/channels'
import { mayOrder } from '@/features/money/payment/doubts'
import { usePayment } from '@/features/money/payment/hosting'
import { payCall, payInApp, payTarget, tellRefusal } from '@/features/money/payment/payCall'
import { MEMBERS_ZONE } from '@/features/promotion/zones/api'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { hideToast, toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { CLAIM_PAY, claimGift } from './api'

export const MEMBERS_COURSES = ['/pages/min/poster/DiscountZone/DiscountZone', { istype: MEMBERS_ZONE }] as const

const TO_READ_SUCCESS = 1000
const BEFORE_THE_BOX = 600

/** Claiming a gift: at once where it is free, else through the payment box on iOS and through a payment app elsewhere. */
export function useClaim(record_id: Numeric | undefined, congratulate: () => unknown) {
  const page = usePage()
  const payment = usePayment()
  const channel = shallowRef<AppChannel>(WECHAT)
  const claimed = ref(false)
  let lastOrder: Numeric | undefined

  function finish(words: string, leave: () => unknown) {
    claimed.value = true
    void toast(words)
    page.laterIfOnTop(TO_READ_SUCCESS, leave)
  }
  const paidInApp = () => finish('支付成功!', () => pages.replace('/pages/min/my/myWallet'))

  /** True when there is something to pay. */
  function accepts(answer: Awaited<ReturnType<typeof claimGift>>) {
    if (!succeeded(answer, { refused: reason => toast(`错误：${reason}`) })) return false
    if (!same(answer.data?.total_price, 0)) return true
    finish('激活成功', () => pages.replace(...MEMBERS_COURSES))
    return false
  }

  const throughBox = () =>
    payment.buy({
      payapi: CLAIM_PAY,
      order: () => claimGift({ record_id }),
      accepts,
      toPay: ({ data }) => ({ sn: data?.sn, fen: data?.total_price }),
      paid() {
        claimed.value = true
        page.later(BEFORE_THE_BOX, () => {
          // "支付成功" would cover the box's words.
          hideToast()
          congratulate()
        })
      },
    })

  const throughApp = () =>
    payment.during('paying in app', async () => {
      if (!(await mayOrder(sn => same(sn, lastOrder) && paidInApp()))) return
      const answer = await withLoading('加载中', claimGift({ record_id }))
      if (!accepts(answer)) return
      const sn = (lastOrder = answer.data?.sn ?? '')
      const verdict = await withLoading('加载中', payCall(payTarget(sn, CLAIM_PAY, 'main'), channel.value))
      if (verdict.is === 'unclear') return toast('错误')
      if (verdict.is === 'refused') return tellRefusal(verdict.answer)
      if (page.isOnTop() && (await payInApp(sn, channel.value, verdict.reply, '未能成功支付'))) paidInApp()
    })

  const paysInApp = device.platform !== 'ios'
  return Object.assign(reactive({ channel, claimed }), { payment, paysInApp, start: paysInApp ? throughApp : throughBox })
}
