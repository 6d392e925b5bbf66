/** By `grade_id`; `off` is in tenths. */
export const MEMBER_GRADES: Partial<Record<number, { name: string; off: number }>> = {
  1: { name: '黄金会员', off: 1 },
  2: { name: '钻石会员', off: 2 },
}

export type CartSums = ReturnType<typeof cartSums>

/** In fen: first the member's discount, on what is left the full reduction, and the coupon last. */
export function cartSums({ ticked = 0, grade = 0, reduction = 0, coupon = 0 }) {
  const member = Math.floor((ticked * (MEMBER_GRADES[grade]?.off ?? 0)) / 10)
  const discounted = ticked - member
  const beforeCoupon = Math.max(0, discounted - reduction)
  const total = Math.max(0, beforeCoupon - coupon)
  return { ticked, member, discounted, reduction, beforeCoupon, coupon, total, saved: ticked - total }
}
