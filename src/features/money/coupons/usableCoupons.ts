import { listOf } from '@/core/answers'
import { usePaging } from '@/core/paging'
import { givenIn, type Query } from '@/platform/routes'
import { type CouponRecord, couponsForOrder } from './api'

export interface JudgedCoupon {
  section: 'tiyan' | 'keyong' | 'bukeyong'
  coupon: CouponRecord
}

/** The member's coupons as the server judges them for the order that the picker's query describes. */
export function useCouponsForOrder(query: Query) {
  const { type, price, member_id = 0, is_coupon = 0, ready_second = 0, appraisal_id, is_class } = givenIn(query)
  const order = {
    type: type ?? 0,
    price: (type && price) ?? 0,
    from_id: member_id,
    is_coupon,
    ready_second,
    appraisal_id,
    is_class,
  }

  return usePaging(paging => couponsForOrder({ ...order, ...paging }), {
    num: 10,
    rows: ({ response_data }) =>
      (['tiyan', 'keyong', 'bukeyong'] as const).flatMap(section =>
        listOf(response_data?.[section]).map((coupon): JudgedCoupon => ({ section, coupon })),
      ),
    byPages: true,
  })
}
