import { reactive, ref } from 'vue'
import { toFen } from '@/core/money'
import { oneAtATime } from '@/core/taps'
import { ALIPAY, COINS, firstUsable, isApp, type PayChannel, WECHAT } from '@/features/money/payment/channels'
import { BALANCE_ONLY, usePayment } from '@/features/money/payment/hosting'
import { payThroughApp, placeOrder } from '@/features/money/payment/ownChannels'
import { payTarget } from '@/features/money/payment/payCall'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { bookOrder } from './api'
import type { PaymentRecord } from './infos'

const PAY_PATH = '/Vuvuradavo/pay'
const BEFORE_LEAVING_MS = 800

/** Orders at the server what the partner's shop asks to be paid, and pays it. */
export function useCashier(record: PaymentRecord) {
  const page = usePage()
  const payment = usePayment()
  const channels = device.platform === 'ios' ? [] : [WECHAT, ALIPAY, COINS]
  const channel = ref<PayChannel>(firstUsable(channels) ?? COINS)
  const fen = toFen(record.money)
  let ordered = ''
  const showBooks = () => page.isOnTop() && pages.replace('/website/library/order')

  const pay = oneAtATime(async () => {
    const way = channel.value
    const sn = await placeOrder(() => bookOrder({ pay_data: JSON.stringify(record) }), {
      refused: '错误：',
      loading: '支付中',
      paidAfterAll: earlier => same(earlier, ordered) && showBooks(),
    })
    if (!sn || !page.isOnTop()) return
    ordered = sn
    if (!isApp(way)) return payment.pay({ sn, fen, mode: BALANCE_ONLY, payapi: PAY_PATH, paid: showBooks })
    if (!(await payThroughApp(payTarget(sn, PAY_PATH, 'main'), way, page.isOnTop, '未能成功支付'))) return
    void toast('支付成功!', { mask: true })
    page.later(BEFORE_LEAVING_MS, showBooks)
  })

  return reactive({ fen, channels, channel, payment, pay })
}
