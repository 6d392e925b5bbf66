import { main, type Numeric } from '@/core/endpoints'

export interface Choice {
  text: string
  value: Numeric
}

/** The rooms that can be given a coupon, and the coupons. */
export const liveCouponConditions = main<void, { room: Choice[]; coupons: Choice[] }>('/Live/getLiveCouponCondition')

/** `type`: 1 on the outside platform, 2 the app's own live. */
export const makeLiveFree = main<{ id: string; type: string }>('/live/livechang')

export const giveRoomCoupon = main<{ group_id: string; coupons_id: string }>('/Live/addLiveCoupon', { once: 'untilHeard' })
