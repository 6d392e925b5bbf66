/** The coupon for the next order. It travels through the storage, from the picker to the page that orders. */
import { reactive, shallowRef, watch } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { toast } from '@/platform/feedback'
import { loginStorage } from '@/platform/login'
import { pages, usePage } from '@/platform/pages'

const changes = shallowRef(0)

/** `least` is what the order must come to, in CNY. */
export function storeCouponChoice(coupon_num: number, bargain_id: Numeric, least: Numeric = 0) {
  loginStorage.set('coupon_num', coupon_num)
  loginStorage.set('bargain_id', bargain_id)
  loginStorage.set('coupon_least', least)
  changes.value++
}

/**
 * An order may become too small for its coupon, and the server would refuse it. `due` is in fen, before the coupon, and
 * undefined while nothing is being ordered.
 */
export function keepFittingCoupon(due: () => number | undefined) {
  watch(due, fen => {
    if (fen === undefined) return
    const [coupon, least] = ['coupon_num', 'coupon_least'].map(name => Number(loginStorage.get(name)) || 0)
    // One that pays for everything is worth less than 0.
    if (!(coupon! > 0) || fen >= toFen(least)) return
    storeCouponChoice(0, 0)
    void toast('订单金额未达到优惠券的使用条件，请重新选择')
  })
}

/** For a page that orders: `reset` before each purchase; the choice is read whenever the page shows. */
export function useCouponChoice() {
  const choice = reactive({
    coupon_num: 0,
    bargain_id: 0 as Numeric,
    /** Chooses a coupon in the buyer's place, who can still pick another. */
    choose: storeCouponChoice,
    reset: () => storeCouponChoice(0, 0),
  })

  function read() {
    choice.coupon_num = Number(loginStorage.get('coupon_num')) || 0
    choice.bargain_id = loginStorage.get<Numeric>('bargain_id') || 0
  }
  usePage().onShow(read)
  watch(changes, read, { flush: 'sync' })
  return choice
}

export interface PickerQuery {
  /** The kind of coupon that the order accepts. */
  type: number
  /** What is due, in fen. */
  price?: Numeric
  member_id?: Numeric
  is_coupon?: Numeric
  ready_second?: Numeric
  appraisal_id?: Numeric
  is_class?: Numeric
}

export const pickCoupon = (order: PickerQuery) => pages.open('/pages/new_counsel/consult/c-page', order, { anim: 'fade-in' })
