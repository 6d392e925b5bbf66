import { ref, watch } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import { device } from '@/platform/device'
import { pages, usePage } from '@/platform/pages'
import { coinsCover } from './api'
import { type AppChannel, COINS, WECHAT } from './channels'
import type { PaymentFlow } from './flow'
import { isPaid } from './payCall'
import { hasPin } from './pin'
import { orderTopUp, payTopUp } from './topUp'

/** When the coins don't cover the price: what is missing, in fen, and the top-up that makes it good. */
export function useShortage(flow: PaymentFlow, price: () => number) {
  const page = usePage()
  const missing = ref(0)

  function leave() {
    if (missing.value) flow.channel = WECHAT
    missing.value = 0
  }
  watch(price, leave)

  async function check() {
    const asked = price()
    const answer = await quietly(coinsCover({ price: asked }))
    const stillChoosingCoins = flow.shown && flow.face === 'channels' && flow.channel === COINS && asked === price()
    if (!answer || !stillChoosingCoins || succeeded(answer) || !(Number(answer.cha) > 0)) return
    missing.value = Number(answer.cha)
    flow.channel = WECHAT
  }

  /** The top-up that was not heard to be paid. */
  let unsettled: string | undefined

  function goOnWithCoins() {
    unsettled = undefined
    leave()
    flow.channel = COINS
    flow.face = 'pin'
  }

  const topUp = (channel: AppChannel) =>
    flow.during('topping up', async () => {
      const fen = missing.value
      const stillWanted = () => page.isOnTop() && missing.value === fen
      if (!(await hasPin())) return
      if (unsettled && (await isPaid(unsettled))) return goOnWithCoins()

      const sn = await orderTopUp(fen)
      if (!sn || !stillWanted()) return
      if (device.platform === 'ios') {
        // There, coins are sold only through the store.
        leave()
        pages.open('/pages/min/my/toRecharge')
      } else if (await payTopUp(sn, channel, stillWanted)) goOnWithCoins()
      else unsettled = sn
    })

  return { missing, check, leave, topUp }
}
