import { computed, reactive, ref } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { oneAtATime } from '@/core/taps'
import { useSavedCards } from '@/features/money/bankCards/savedCards'
import { documentSet } from '@/features/help/documents/api'
import { rechargePackages } from '@/features/money/payment/api'
import { ALIPAY, cardChannels, isApp, type PayChannel, WECHAT } from '@/features/money/payment/channels'
import { orderTopUp, payTopUp } from '@/features/money/payment/topUp'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { buyInStore, collectCoins, handInReceipts, hasUnsentReceipts } from './storePurchase'

const BONUS_PERCENT_SET = 46
const BONUS_FROM = 66
const BEFORE_WALLET_MS = 1000

export interface Tile {
  /** In CNY. */
  amount: Numeric
  /** Coins that the order asks for. */
  bonus: number
  /** Coins that the server adds by itself. */
  memberBonus: number
  product?: string
}

/** Whole coins. The order of the steps decides the rounding. */
export const bonusFor = (amount: number, percent: number, benefit: number) =>
  amount >= BONUS_FROM ? Math.floor(amount * (percent / 100 + benefit)) : 0

/** `payByCard` opens the SMS confirmation for `sn`, which ends in `paid`. */
export function useRecharge(payByCard: (cardId: Numeric) => void) {
  const page = usePage()
  const inStore = device.platform === 'ios'
  const rates = reactive({ percent: 0, benefit: 0 })
  const packages = ref<Tile[]>()
  const typed = ref('')
  const chosen = ref<Tile | 'free'>()
  const cards = useSavedCards()
  const channel = ref<PayChannel>(WECHAT)
  const sn = ref('')

  const tile = computed<Tile | undefined>(() =>
    chosen.value === 'free'
      ? { amount: typed.value, bonus: bonusFor(Number(typed.value), rates.percent, rates.benefit), memberBonus: 0 }
      : chosen.value,
  )

  page.onLoad(async () => {
    const answer = await documentSet({ type: BONUS_PERCENT_SET })
    if (succeeded(answer)) rates.percent = Number(answer.response_data?.lists?.[0]?.content) || 0
  })

  page.onLoad(async () => {
    const answer = await rechargePackages().finally(() => (packages.value = []))
    if (!succeeded(answer)) return
    rates.benefit = Number(answer.benefit) || 0
    packages.value = listOf(answer.data).map(offer => ({
      amount: offer.recharge_coin,
      bonus: Number(offer.give_coin) || 0,
      memberBonus: Number(offer.vip_coin) || 0,
      product: offer.is_new,
    }))
    chosen.value ??= packages.value[0]
  })

  if (inStore) page.onLoad(() => quietly(handInReceipts()))

  function selectNum(next: Tile | 'free') {
    chosen.value = next
    typed.value = ''
  }

  function changes(text: string) {
    chosen.value = 'free'
    typed.value = text
  }

  function paid(text = '支付成功') {
    sn.value = ''
    void toast(text, { icon: 'success', mask: true })
    page.later(BEFORE_WALLET_MS, () => page.isOnTop() && pages.replace('/pages/min/my/myWallet'))
  }

  const confirm = oneAtATime(async () => {
    // Somebody whose coins didn't come taps again: that must not buy them twice.
    if (inStore && hasUnsentReceipts()) return (await collectCoins()) && paid()

    const { amount = 0, bonus = 0, product = '' } = tile.value ?? {}
    const way = channel.value
    const wellFormed = inStore || /^\d{1,8}(\.\d{1,2})?$/.test(String(amount))
    if (!passes([Number(amount) >= 1, '金额不能小于1元'], [wellFormed, '金额输入错误'])) return

    const order = await orderTopUp(toFen(amount), toFen(bonus), earlier => earlier === sn.value && paid())
    if (!order || !page.isOnTop()) return
    sn.value = order
    if (inStore) return (await buyInStore(product, order)) && paid()
    if (isApp(way)) return (await payTopUp(order, way, page.isOnTop)) && paid('支付成功!')
    payByCard(way.id)
  })

  const channels = computed(() => [WECHAT, ALIPAY, ...cardChannels(cards.value)])
  return reactive({ inStore, packages, typed, chosen, tile, channels, channel, sn, selectNum, changes, confirm, paid })
}
