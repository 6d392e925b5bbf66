import { computed, reactive, ref } from 'vue'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { oneAtATime } from '@/core/taps'
import { useSavedCards } from '@/features/money/bankCards/savedCards'
import type { RechargePackage } from '@/features/money/payment/api'
import { ALIPAY, cardChannels, firstUsable, isApp, type PayChannel, WECHAT } from '@/features/money/payment/channels'
import { orderTopUp, payTopUp, type TopUpRoad } from '@/features/money/payment/topUp'
import { device } from '@/platform/device'
import { usePage } from '@/platform/pages'
import { buyInStore, collectCoins, hasUnsentReceipts } from './storePurchase'

export interface Tile {
  /** In CNY. */
  amount: Numeric
  /** Coins that the order asks for. */
  bonus: number
  /** Coins that the server adds by itself. */
  memberBonus: number
  product?: string
}

export const tileOf = (offer: RechargePackage): Tile => ({
  amount: offer.recharge_coin,
  bonus: Number(offer.give_coin) || 0,
  memberBonus: Number(offer.vip_coin) || 0,
  product: offer.is_new,
})

export interface Host {
  road?: TopUpRoad
  /** Opens the SMS confirmation for `sn`, which ends in `paidByCard`. Without it no cards are offered. */
  payByCard?(cardId: Numeric): void
  /** `inApp`: just now, with WeChat Pay or Alipay. */
  paid(inApp: boolean): unknown
}

/** Buying coins: in the phone's store on iOS, elsewhere through the chosen channel. */
export function useCoinPurchase(host: Host) {
  const page = usePage()
  const inStore = device.platform === 'ios'
  const cards = host.payByCard && useSavedCards()
  const channels = computed(() => [WECHAT, ALIPAY, ...cardChannels(cards?.value)])
  const chosen = ref<PayChannel>()
  const channel = computed({ get: () => chosen.value ?? firstUsable(channels.value), set: way => (chosen.value = way) })
  const sn = ref('')

  function paid(inApp = false) {
    sn.value = ''
    return host.paid(inApp)
  }

  const buy = oneAtATime(async (tile: Tile | undefined) => {
    // Somebody whose coins didn't come taps again: that must not buy them twice.
    if (inStore && hasUnsentReceipts()) return (await collectCoins()) && paid()

    const { amount = 0, bonus = 0, product = '' } = tile ?? {}
    const way = channel.value
    const wellFormed = inStore || /^\d{1,8}(\.\d{1,2})?$/.test(String(amount))
    if (!passes([Number(amount) >= 1, '金额不能小于1元'], [wellFormed, '金额输入错误'], [inStore || way, '请选择支付方式']))
      return

    const order = await orderTopUp(toFen(amount), toFen(bonus), earlier => earlier === sn.value && paid(), host.road)
    if (!order || !page.isOnTop()) return
    sn.value = order
    if (inStore) return (await buyInStore(product, order)) && paid()
    if (way && isApp(way)) return (await payTopUp(order, way, page.isOnTop, host.road)) && paid(true)
    if (way) host.payByCard?.(way.id)
  })

  return reactive({ inStore, channels, channel, sn, buy, paidByCard: () => paid() })
}
