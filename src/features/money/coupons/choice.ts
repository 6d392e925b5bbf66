/** The coupon for the next order. It travels through the storage, from the picker to the page that orders. */
import { reactive } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { loginStorage } from '@/platform/login'
import { pages, usePage } from '@/platform/pages'

export function storeCouponChoice(coupon_num: number, bargain_id: Numeric) {
  loginStorage.set('coupon_num', coupon_num)
  loginStorage.set('bargain_id', bargain_id)
}

/** For a page that orders: `reset` before each purchase; the choice is read whenever the page shows. */
export function useCouponChoice() {
  const choice = reactive({ coupon_num: 0, bargain_id: 0 as Numeric, choose, reset: () => choose(0, 0) })

  function read() {
    choice.coupon_num = Number(loginStorage.get('coupon_num')) || 0
    choice.bargain_id = loginStorage.get<Numeric>('bargain_id') || 0
  }
  /** For the person, who may still pick another. */
  function choose(coupon_num: number, bargain_id: Numeric) {
    storeCouponChoice(coupon_num, bargain_id)
    read()
  }

  usePage().onShow(read)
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
