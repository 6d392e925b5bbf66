import type { Numeric } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { same } from '@/platform/basics'
import type { CouponFace, CouponRecord } from './api'

/** Markers that stand in `coupon_num` instead of an amount in CNY. */
export const FREE_USE = -1
export const REBOOKING = -2

/** What a `coupon_num` takes off a price: a marker takes nothing. */
export const couponFen = (coupon_num: Numeric | undefined) => Math.max(0, toFen(coupon_num))

export const Kind = {
  personal: 1,
  centre: 2,
  group: 3,
  course: 4,
  setMeal: 5,
  store: 6,
  voucher: 7,
  general: 8,
  rebooking: 9,
  trial: 10,
  counselling: 11,
  gift: 12,
  evaluation: 13,
  linkMic: 14,
  membership: 15,
} as const

export const isKind = (coupon: CouponFace, ...kinds: number[]) => kinds.includes(Number(coupon.type))

export const isReadingPass = (coupon: CouponFace) => [106, 107, 108].includes(Number(coupon.coupon_id))
const isSessionPass = (coupon: CouponFace) => same(coupon.coupon_id, 75)

/** Whether a coupon has no amount to show: it pays for a whole order, or is only for giving away. */
export const hasNoAmount = (coupon: CouponFace) =>
  isKind(coupon, Kind.trial, Kind.gift) || isReadingPass(coupon) || isSessionPass(coupon)

/** The `coupon_num` by which an order knows the chosen coupon. */
export function choiceValue(coupon: CouponFace) {
  if (isKind(coupon, Kind.rebooking)) return REBOOKING
  const free = isKind(coupon, Kind.trial) || isReadingPass(coupon) || (isKind(coupon, Kind.personal) && isSessionPass(coupon))
  return free ? FREE_USE : Number(coupon.price) || 0
}

const awardLabels: Record<number, string> = {
  [Kind.personal]: '个人券',
  [Kind.centre]: '中心券',
  [Kind.group]: '小组券',
  [Kind.course]: '课程券',
  [Kind.setMeal]: '套餐券',
  [Kind.store]: '门店券',
  [Kind.general]: '通用券',
  [Kind.rebooking]: '改签券',
  [Kind.trial]: '体验券',
}

export const awardLabel = (coupon: CouponRecord) =>
  isKind(coupon, Kind.personal) && same(coupon.mode, 8) ? '双11膨胀优惠券' : (awardLabels[Number(coupon.type)] ?? '')
