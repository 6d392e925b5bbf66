/** A membership coupon on an order: checked when it is placed and again when it is paid, and spent only then. */
import { Kind } from '@/features/money/coupons/kinds'
import { refuse } from '@server/frame'
import { couponOf, fits } from '@server/world/coupons'
import type { Member } from '@server/world/members'

export interface Couponed {
  couponId?: number
  /** In fen. */
  couponSaving?: number
}

export function withCoupon(listFen: number, coupons_id: string, buyer: Member) {
  if (!Number(coupons_id)) return { listFen, fen: listFen, coupon: {} }
  const coupon = couponOf(buyer, coupons_id)
  if (!coupon || !fits(coupon, { kind: Kind.membership, fen: listFen })) return refuse('该优惠券不可用')
  const couponSaving = Math.min(listFen, coupon.definition.value * 100)
  return { listFen, fen: listFen - couponSaving, coupon: { couponId: coupon.id, couponSaving } }
}
