import { main, mirror, type Numeric } from '@/core/endpoints'

/** `code` 1: the given coupon can still be claimed, and `text` says what it is. */
export const givenCoupon = main<{ id: Numeric; from_id: Numeric }, { text: string }>('/Coupons/isReceptionCoupon')

/** A check-in photo, by the id of its message. */
export const deleteGroupMessage = mirror<{ group_id: string; id: string }>('/api/deleteGroupMessage', { once: 'untilHeard' })

export interface OfferedCoupon {
  couponId: Numeric
  from_id: Numeric
  text: string
}
