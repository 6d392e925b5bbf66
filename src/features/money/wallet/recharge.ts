import { computed, reactive, ref, toRefs } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { documentSet } from '@/features/help/documents/api'
import { rechargePackages } from '@/features/money/payment/api'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { type Host, type Tile, tileOf, useCoinPurchase } from './coinPurchase'
import { handInReceipts } from './storePurchase'

const BONUS_PERCENT_SET = 46
const BONUS_FROM = 66
const BEFORE_WALLET_MS = 1000

/** Whole coins. The order of the steps decides the rounding. */
export const bonusFor = (amount: number, percent: number, benefit: number) =>
  amount >= BONUS_FROM ? Math.floor(amount * (percent / 100 + benefit)) : 0

/** The choice of a package or a free amount, and its purchase. */
export function useCoinTiles(host: Host, freeBonus: (amount: number) => number = () => 0) {
  const purchase = useCoinPurchase(host)
  const packages = ref<Tile[]>()
  const typed = ref('')
  const chosen = ref<Tile | 'free'>()

  const tile = computed<Tile | undefined>(() =>
    chosen.value === 'free' ? { amount: typed.value, bonus: freeBonus(Number(typed.value)), memberBonus: 0 } : chosen.value,
  )

  function offer(tiles: Tile[]) {
    packages.value = tiles
    chosen.value ??= packages.value[0]
  }

  function selectNum(next: Tile | 'free') {
    if (next !== chosen.value) typed.value = ''
    chosen.value = next
  }

  function changes(text: string) {
    chosen.value = 'free'
    typed.value = text
  }

  const confirm = () => purchase.buy(tile.value)
  return reactive({ ...toRefs(purchase), packages, typed, chosen, tile, offer, selectNum, changes, confirm })
}

/** `payByCard` opens the SMS confirmation for `sn`, which ends in `paidByCard`. */
export function useRecharge(payByCard: (cardId: Numeric) => void) {
  const page = usePage()
  const rates = reactive({ percent: 0, benefit: 0 })
  const tiles = useCoinTiles({ payByCard, paid }, amount => bonusFor(amount, rates.percent, rates.benefit))

  page.onLoad(async () => {
    const answer = await documentSet({ type: BONUS_PERCENT_SET })
    if (succeeded(answer)) rates.percent = Number(answer.response_data?.lists?.[0]?.content) || 0
  })

  page.onLoad(async () => {
    const answer = await rechargePackages({}).finally(() => tiles.offer([]))
    if (!succeeded(answer)) return
    rates.benefit = Number(answer.benefit) || 0
    tiles.offer(listOf(answer.data).map(tileOf))
  })

  if (tiles.inStore) page.onLoad(() => quietly(handInReceipts()))

  function paid(inApp: boolean) {
    void toast(inApp ? '支付成功!' : '支付成功', { icon: 'success', mask: true })
    page.laterIfOnTop(BEFORE_WALLET_MS, () => pages.replace('/pages/min/my/myWallet'))
  }

  return tiles
}
