import { listOf } from '@/core/answers'
import { usePaging } from '@/core/paging'
import type { Query } from '@/platform/routes'
import { type CouponRecord, couponsForOrder } from './api'

export interface JudgedCoupon {
  section: 'tiyan' | 'keyong' | 'bukeyong'
  coupon: CouponRecord
}

const given = (value: string | undefined) => (!value || value === 'null' || value === 'undefined' ? undefined : value)

/** The member's coupons as the server judges them for the order that the picker's query describes. */
export function useCouponsForOrder(query: Query) {
  const type = given(query.type)
  const order = {
    type: type ?? 0,
    price: (type && given(query.price)) ?? 0,
    from_id: given(query.member_id) ?? 0,
    is_coupon: given(query.is_coupon) ?? 0,
    ready_second: given(query.ready_second) ?? 0,
    ...(given(query.appraisal_id) && { appraisal_id: query.appraisal_id }),
  }

  return usePaging(({ page, limit }) => couponsForOrder({ ...order, page, num: limit }), {
    rows: ({ response_data }) =>
      (['tiyan', 'keyong', 'bukeyong'] as const).flatMap(section =>
        listOf(response_data?.[section]).map((coupon): JudgedCoupon => ({ section, coupon })),
      ),
    byPages: true,
  })
}
