import { formatTime } from '@/core/time'
import type { CouponRecord } from '@/features/money/coupons/api'
import { Kind } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { refuse } from '@server/frame'
import type { Member } from '../account/members'
import { accountsOf } from '../account/persons'
import { daysAgo, drop, endOfDay, nextId, state } from '../state'

/** What coupons are issued from. `value` and `threshold` are in CNY; a link-mic coupon's value is in minutes. */
export interface Definition {
  id: number
  kind: number
  label: string
  title: string
  value: number
  threshold: number
  days: number
  benefits?: string
}

const define = (id: number, kind: number, label: string, title: string, value: number, threshold = 0, days = 30): Definition => ({
  id,
  kind,
  label,
  title,
  value,
  threshold,
  days,
})

export const Def = {
  welcome: define(1, Kind.general, '通用券', '新人见面礼', 20, 50),
  invitation: define(2, Kind.general, '通用券', '邀请好友答谢券', 15, 50),
  sharing: define(3, Kind.personal, '个人券', '分享有礼券', 5, 30, 7),
  counselling: {
    ...define(4, Kind.personal, '个人券', '安心咨询券', 50, 200, 90),
    benefits: '可用于任意咨询师的语音或视频咨询，单笔订单满200元可用，不与其他优惠券叠加。',
  },
  course: define(5, Kind.course, '课程券', '成长课程券', 30, 99, 60),
  setMeal: define(6, Kind.setMeal, '套餐券', '长程陪伴套餐券', 100, 600, 90),
  centre: define(7, Kind.centre, '中心券', '催眠放松到店券', 80, 300, 60),
  voucher: define(8, Kind.voucher, '代金券', '线下工作坊代金券', 200, 0, 180),
  rebooking: define(9, Kind.rebooking, '改签券', '线下课免费改签', 0, 0, 180),
  trial: define(10, Kind.trial, '体验券', '一对一咨询体验', 0, 0, 14),
  evaluation: define(11, Kind.evaluation, '测评券', '认识自己测评券', 5, 9),
  linkMic: define(12, Kind.linkMic, '连麦券', '连麦解读券', 5),
  goodNight: define(13, Kind.general, '通用券', '晚安关怀券', 10, 50, 15),
  membership: define(23, Kind.membership, '会员券', '会员开通券', 10),
  readingPass: define(106, Kind.evaluation, '测评券', '测评解读次卡', 0),
}

export interface CouponSale {
  definition: Definition
  fen: number
  asksReferrer?: true
}

/** What the coupon shop sells. */
export const COUPON_SALES: CouponSale[] = [
  { definition: Def.goodNight, fen: 0 },
  { definition: Def.counselling, fen: 1990 },
  { definition: Def.course, fen: 990 },
  { definition: Def.setMeal, fen: 3990 },
  { definition: Def.centre, fen: 2990, asksReferrer: true },
]

export interface HeldCoupon {
  id: number
  owner: number
  /** Who has claimed, bought or won it: passing it on gives no right to another. */
  firstOwner: number
  definition: Definition
  /** Unix seconds. */
  expiresAt: number
  used: boolean
  /** The award popup has shown it. */
  announced: boolean
  /** The counsellor whom a trial coupon is for. */
  issuer?: number
  /** It has left its owner as a gift in a chat, and waits to be claimed. */
  given?: boolean
  /** A free coupon, of which the next one can be fetched as soon as it is spent. */
  renewable?: boolean
}

const issue = (id: number, owner: number, definition: Definition, announced: boolean): HeldCoupon => ({
  id,
  owner,
  firstOwner: owner,
  definition,
  announced,
  expiresAt: endOfDay(daysAgo(-definition.days)),
  used: false,
})

const { welcome, counselling, trial, course, voucher, setMeal, rebooking, evaluation, readingPass, linkMic, centre } = Def

/** The newest first. */
export const heldCoupons = state(() => [
  ...[welcome, counselling, trial, course, voucher, setMeal, rebooking, evaluation, readingPass, linkMic, centre].map(
    (definition, index) => ({ ...issue(index + 1, 1, definition, true), issuer: definition === trial ? 2 : undefined }),
  ),
  issue(19, 1, Def.membership, true),
  issue(21, 2, course, true),
  issue(22, 2, Def.invitation, true),
  { ...issue(31, 105, Def.goodNight, true), given: true },
  ...[voucher, Def.goodNight, readingPass].map((definition, index) => issue(41 + index, 3, definition, true)),
  issue(44, 3, Def.membership, false),
])

/** Those that can still be spent. */
export const couponsOf = (member: Member) =>
  heldCoupons().filter(coupon => coupon.owner === member.id && !coupon.used && !coupon.given && coupon.expiresAt > daysAgo(0))

export const couponOf = (member: Member, id: unknown) => couponsOf(member).find(coupon => same(coupon.id, id))

/** Every such coupon that this person has ever had from the platform, also if it is spent or passed on. */
export function everGrantedTo(member: Member, { id }: Definition) {
  const accounts = accountsOf(member)
  return heldCoupons().filter(({ firstOwner, definition }) => accounts.includes(firstOwner) && definition.id === id)
}

/** What is left to pay with the chosen coupon, if one was chosen. */
export function withCoupon(buyer: Member, id: unknown, order: Due) {
  if (!Number(id)) return { fen: order.fen }
  const coupon = couponOf(buyer, id)
  if (!coupon || !fits(coupon, order)) return refuse('该优惠券不可用')
  return { fen: Math.max(0, order.fen - coupon.definition.value * 100), coupon }
}

/** What an order remembers of its coupon, which stays its owner's until the order is paid. */
export type OnOrder = { couponId?: number }

interface Ordered {
  detail: unknown
}
const couponIdOn = ({ detail }: Ordered) => (detail as OnOrder | undefined)?.couponId
const couponOn = (order: Ordered) => heldCoupons().find(({ id }) => id === couponIdOn(order))

export const couponObstacle = (order: Ordered, buyer: Member) =>
  couponIdOn(order) && !couponOf(buyer, couponIdOn(order)) ? '优惠券已使用或已过期，请重新下单' : undefined

export function spendCoupon(order: Ordered) {
  const coupon = couponOn(order)
  if (coupon) coupon.used = true
}
/** Makes an order's coupon usable again. A renewable one is dropped instead if its owner has fetched the next one. */
export function returnCoupon(order: Ordered) {
  const coupon = couponOn(order)
  if (!coupon) return
  const { renewable, firstOwner, definition } = coupon
  const isNext = (one: HeldCoupon) =>
    one !== coupon && one.renewable && one.firstOwner === firstOwner && one.definition === definition
  if (renewable && heldCoupons().some(one => isNext(one) && !one.used && one.expiresAt > daysAgo(0)))
    drop(heldCoupons(), one => one === coupon)
  else coupon.used = false
}

/** It waits for the award popup, unless it is `announced` already. */
export function grantCoupon(member: Member, definition: Definition, announced = false) {
  const coupon = issue(nextId(), member.id, definition, announced)
  heldCoupons().unshift(coupon)
  return coupon
}

interface Due {
  kind: number
  fen: number
  seller?: number
  /** The order is for a seat in an offline class, which vouchers pay for too. */
  isClass?: boolean
}

/** Whether it applies to an order that takes this kind of coupon. */
export function fits({ definition, issuer }: HeldCoupon, order: Due) {
  if (definition.kind === Kind.trial) return order.kind === Kind.personal && issuer === order.seller
  const general: number[] = [Kind.personal, Kind.course, Kind.setMeal, Kind.general]
  const takes =
    definition.kind === Kind.general
      ? general.includes(order.kind)
      : definition.kind === order.kind || (definition.kind === Kind.voucher && !!order.isClass)
  return takes && order.fen >= definition.threshold * 100
}

export const voucherCode = (coupon: HeldCoupon) => `DJ${860_000_000 + coupon.id * 7919}`
export const thresholdText = ({ threshold }: Definition) => (threshold ? `满${threshold}可用` : '无门槛')

export function couponRow(coupon: HeldCoupon): CouponRecord {
  const { definition } = coupon
  return {
    id: coupon.id,
    coupon_id: definition.id,
    type: definition.kind,
    type_txt: definition.label,
    title: definition.title,
    price: definition.value,
    unit: definition.kind === Kind.linkMic ? '分钟' : '元',
    use_price: definition.threshold,
    use_price_txt: thresholdText(definition),
    end_time: formatTime(coupon.expiresAt),
    voucher_benefits: definition.benefits,
    from_id: coupon.issuer,
    ...(definition.kind === Kind.voucher && {
      number: voucherCode(coupon),
      msg: [{ txt: '报名线下课程时直接抵扣' }, { txt: '也可由推荐人为您登记使用', is: 1 }],
    }),
  }
}

/** Several coupons as the award popup gets them. */
export const awardOf = (coupons: HeldCoupon[]) => ({
  lists: coupons.map(couponRow),
  price: coupons.reduce((sum, { definition }) => sum + definition.value, 0),
})
