/** What a room's purchase popup shows before the order is made. Amounts are in fen, rates in tenths. */
import type { VipState } from '@/core/api'
import type { Numeric } from '@/core/endpoints'
import { couponFen } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { FULL, rate, savingAt, savingOnOneHour } from './prices'

/** For each group of goods: its entry in `rebate`, and what the first order's rate covers, if it applies. */
const GROUPS = {
  platformCourse: { rebate: 1, first: 'for others than members' },
  course: { rebate: 1, first: 'whole' },
  consultation: { rebate: 0, first: 'one hour' },
  package: { rebate: 2, first: undefined },
} as const

export type PriceGroup = keyof typeof GROUPS

export interface Estimated {
  /** Of one unit. */
  price: number
  /** What one unit lasts. */
  minutes?: number
  units?: number
  /** Without a group or the buyer's state there are no savings. */
  group?: PriceGroup
  vip?: Partial<VipState>
  coupon_num?: Numeric
}

function ratesOf({ group, vip }: Estimated) {
  if (!group || !vip) return { member: FULL, first: FULL }
  const { rebate, first } = GROUPS[group]
  const isMember = same(vip.isvip, 1)
  const isFirst = same(vip.isfirst, 0) && first && !(isMember && first === 'for others than members')
  return { member: isMember ? rate(vip.rebate?.[rebate]?.rebate_bili) : FULL, first: isFirst ? rate(vip.firstzk) : FULL }
}

/** Both savings are worked out from the list price, and the coupon comes last. */
export function estimateOf(purchase: Estimated) {
  const { price, minutes = 0, units = 1, group } = purchase
  const rates = ratesOf(purchase)
  const hours = group && GROUPS[group].first === 'one hour' ? minutes / 60 : 1
  const forAll = (fen: number) => Math.round(fen * units)

  const list = forAll(price)
  const discount = forAll(savingAt(price, rates.member))
  const first_order = forAll(savingOnOneHour(price, hours, rates.first))
  const beforeCoupon = list - discount - first_order
  const total = Math.max(0, beforeCoupon - couponFen(purchase.coupon_num))
  return { rates, hours, list, discount, first_order, beforeCoupon, total }
}
