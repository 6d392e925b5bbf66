import { ref, watch } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { openRecharge } from '@/features/kit/routes/openers'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { usePage } from '@/platform/pages'
import { pay } from '@/platform/pay'
import { coinsCover } from './api'
import { type AppChannel, COINS, WECHAT } from './channels'
import type { PaymentFlow } from './flow'
import type { Payment } from './hosting'
import { hasPin } from './pin'
import { orderTopUp, payTopUp } from './topUp'

/** When the coins don't cover the price: what is missing, in fen, and the top-up that makes it good. */
export function useShortage(payment: Payment, flow: PaymentFlow) {
  const page = usePage()
  const price = () => flow.fen
  const missing = ref(0)

  function leave() {
    if (missing.value) flow.channel = flow.usual()
    missing.value = 0
  }
  watch(price, leave)

  async function check() {
    if (!pay.hasApps()) return
    const asked = price()
    const answer = await quietly(coinsCover({ price: asked }))
    const stillChoosingCoins = payment.shown && flow.face === 'channels' && flow.channel === COINS && asked === price()
    if (!answer || !stillChoosingCoins || succeeded(answer) || !(Number(answer.cha) > 0)) return
    missing.value = Number(answer.cha)
    flow.channel = WECHAT
  }

  function goOnWithCoins() {
    leave()
    flow.channel = COINS
    flow.face = 'pin'
  }

  /** For an order in doubt that turns out to be paid: this one, or an earlier top-up, with which the coins suffice. */
  const paidAfterAll = (sn: Numeric) => (same(sn, payment.order?.sn) ? payment.conclude(sn) : goOnWithCoins())

  const topUp = (channel: AppChannel) =>
    payment.during('topping up', async () => {
      const fen = missing.value
      const stillWanted = () => page.isOnTop() && missing.value === fen
      if (!(await hasPin())) return
      const sn = await orderTopUp(fen, 0, paidAfterAll)
      if (!sn || !stillWanted()) return
      if (device.platform === 'ios') {
        // On iOS coins are sold only through the phone's store.
        leave()
        openRecharge()
      } else if (await payTopUp(sn, channel, stillWanted)) goOnWithCoins()
    })

  return { missing, check, leave, topUp }
}
