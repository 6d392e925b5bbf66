import { computed, reactive, ref, watch } from 'vue'
import { listOf, quietly, SILENT, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE, viaLive } from '@/core/endpoints'
import { formatPrice } from '@/core/money'
import { oneAtATime } from '@/core/taps'
import { linkMicPrice } from '@/features/money/checkout/api'
import { roomRechargePackages } from '@/features/money/payment/api'
import { mayOrder, payWithoutPin } from '@/features/money/payment/doubts'
import { type Tile, tileOf, useCoinPurchase } from '@/features/money/wallet/coinPurchase'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { orderMinutes, payMinutes } from './api'

export const STEP = 5
/** Of steps in quick succession only the last is priced. */
const PRICED_AFTER = 100

interface Terms {
  sn: string
  counsellor(): Numeric | undefined
  payByCard(cardId: Numeric): void
  renewed(): void
}

/** More minutes for a voice room, paid with coins; coins that fall short are topped up first. */
export function useMinutes({ sn, counsellor, payByCard, renewed }: Terms) {
  const page = usePage()
  const open = ref(false)
  const toppingUp = ref(false)
  const minutes = ref(STEP)
  /** The last price that was told, in fen. */
  const quote = ref({ minutes: 0, price: 0, coins: 0, covered: true })
  const packages = ref<Tile[]>()
  const chosen = ref<Tile>()
  let question = 0
  let lastOrder: string | undefined

  const purchase = useCoinPurchase({
    payByCard,
    paid(inApp) {
      open.value = false
      void toast(inApp ? '支付成功!' : '支付成功')
      if (inApp) return renew()
    },
  })

  /** A refusal for lack of coins brings the price too. */
  async function askPrice(judging = {}) {
    const mine = ++question
    const asked = minutes.value
    const answer = await viaLive(linkMicPrice)({ to_member_id: counsellor() ?? '', ready_second: asked, type: 1 })
    if (mine !== question) return false
    const priced = answer.price != null
    const covered = succeeded(answer, priced ? judging : {})
    if (priced) quote.value = { minutes: asked, price: Number(answer.price), coins: Number(answer.have_price) || 0, covered }
    return priced
  }

  watch(minutes, (_now, _before, onOutdated) => open.value && onOutdated(page.later(PRICED_AFTER, () => quietly(askPrice()))))

  async function loadPackages() {
    packages.value = chosen.value = undefined
    const answer = await roomRechargePackages().finally(() => (packages.value = []))
    if (succeeded(answer)) packages.value = listOf(answer.data).map(tileOf)
    chosen.value = packages.value?.[0]
  }

  const show = oneAtATime(async () => {
    minutes.value = STEP
    if (!(await withLoading('加载中', askPrice(SILENT)))) return
    toppingUp.value = !quote.value.covered
    open.value = true
    if (purchase.inStore) await loadPackages()
  })

  function done() {
    open.value = false
    void toast('续费成功')
    renewed()
  }

  async function renew() {
    if (!(await mayOrder(earlier => earlier === lastOrder && done()))) return
    const answer = await withLoading('加载中', orderMinutes({ sn, ready_second: minutes.value }))
    if (!succeeded(answer)) return
    lastOrder = answer.response_data?.sn
    if (!lastOrder) return toast(UNREADABLE)
    if (await payWithoutPin(lastOrder, payMinutes)) done()
  }

  /** The store sells packages only; elsewhere the top-up is the price of the minutes. */
  const total = computed(() =>
    purchase.inStore && toppingUp.value ? chosen.value : { amount: formatPrice(quote.value.price), bonus: 0, memberBonus: 0 },
  )

  const confirm = oneAtATime(async () => {
    if (toppingUp.value) return purchase.buy(total.value)
    // No PIN follows: nothing is paid whose price hasn't been on the screen.
    if (quote.value.minutes !== minutes.value) return withLoading('加载中', askPrice())
    if (quote.value.covered) return renew()
    toppingUp.value = true
  })

  return reactive({ open, toppingUp, minutes, quote, packages, chosen, total, purchase, show, confirm })
}
