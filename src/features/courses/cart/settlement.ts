import { computed, onScopeDispose, reactive, watch } from 'vue'
import { isOk, succeeded } from '@/core/answers'
import { vipState } from '@/core/api'
import type { PageFields } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { toFen } from '@/core/money'
import { usePaging } from '@/core/paging'
import { useCart } from '@/core/store'
import { oneAtATime } from '@/core/taps'
import { viewCart } from '@/features/courses/cards/api'
import { toPay } from '@/features/courses/purchase/purchases'
import { openMyOrders } from '@/features/kit/routes/openers'
import { pickCoupon, useCouponChoice } from '@/features/money/coupons/choice'
import { couponFen } from '@/features/money/coupons/kinds'
import { Kind } from '@/features/money/coupons/kinds'
import type { Payment } from '@/features/money/payment/hosting'
import { agrees, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { cartOrder, clearCart, fullReduction } from './api'
import { cartSums } from './sums'

export type Settlement = ReturnType<typeof useSettlement>

/** The cart's entries, what is ticked of them, what that costs, and its order. */
export function useSettlement(payment: Payment) {
  const page = usePage()
  const ticks = useCart()
  const coupon = useCouponChoice()
  let wholePrice = 0

  async function askForEntries(paging: PageFields) {
    const answer = await viewCart({ ...paging, keywords: '' })
    if (paging.page === 1 && isOk(answer)) {
      wholePrice = Number(answer.price) || 0
      tickAll(false)
    }
    return answer
  }
  const list = usePaging(askForEntries, { limit: 100 })

  function tickAll(on: boolean) {
    for (const row of list.rows) row.selected = on
    ticks.updateGouxuanNum(on ? list.rows.length : 0)
    ticks.updateTotlePrice(on ? wholePrice : 0)
  }
  function reset() {
    tickAll(false)
    coupon.reset()
  }
  reset()
  onScopeDispose(reset)
  watch(() => ticks.gouxuanNum, coupon.reset)

  const vip = useLoading(vipState, answer => answer.data, { loggedOut() {} })
  const grade = computed(() => Number(vip.value?.grade_id) || 0)
  const discounted = computed(() => cartSums({ ticked: ticks.totlePrice, grade: grade.value }).discounted)
  const offer = useLoading(
    () => fullReduction({ price: discounted.value }),
    ({ price, txt }) => ({ fen: toFen(price), txt }),
    { loggedOut() {} },
  )
  watch(discounted, offer.again, { immediate: true })

  const sums = computed(() =>
    cartSums({
      ticked: ticks.totlePrice,
      grade: grade.value,
      // While the reduction for this sum is unknown there is none: that of an earlier sum doesn't count.
      reduction: offer.state === 'ready' ? offer.value?.fen : 0,
      coupon: couponFen(coupon.coupon_num),
    }),
  )

  // Coming back with a coupon keeps the ticks that it was chosen for.
  page.onShow(() => Promise.all([vip.again(), coupon.coupon_num || coupon.bargain_id || list.again()]))

  function paid() {
    void toast('恭喜你，报课成功！')
    void list.refresh()
    if (page.isOnTop()) openMyOrders('boughtFromCart')
  }

  const order = () =>
    payment.buy({
      payapi: '/ProjectCart/project_pay',
      order() {
        const projectids = list.rows.flatMap(row => (row.selected ? [row.project_id] : [])).join()
        return cartOrder({ projectids, bargain_id: coupon.bargain_id })
      },
      toPay: answer => toPay(answer.response_data),
      paid,
    })

  const clear = oneAtATime(async () => {
    if (!(await agrees('确定清空购物车吗？'))) return
    const answer = await clearCart()
    if (!succeeded(answer)) return
    void toast(answer.msg)
    reset()
    await list.reset()
  })

  return reactive({
    list,
    sums,
    grade,
    coupon,
    rate: computed(() => vip.value?.rebate?.[1]?.rebate_bili),
    offerText: computed(() => offer.value?.txt),
    count: computed(() => ticks.gouxuanNum),
    allTicked: computed(() => ticks.gouxuanNum > 0 && ticks.gouxuanNum === list.rows.length),
    tickAll,
    chooseCoupon: () => pickCoupon({ type: Kind.course, price: sums.value.beforeCoupon }),
    reset,
    order,
    clear,
  })
}
