/** Amounts are in fen, rates in tenths (8 is 80 %). They are for showing: the server prices every order itself. */
import type { VipState } from '@/core/api'
import type { Numeric } from '@/core/endpoints'
import type { Birthday } from '@/features/account/friends/api'
import { couponFen } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { type CheckoutChoice, type CheckoutItem, CheckoutKind, CourseMode, Entry } from './purchase'

export interface Buyer {
  vip: VipState
  birthday?: Birthday
}

export interface Purchase {
  kind: CheckoutKind
  item: CheckoutItem
  mode?: number
  entry?: number
  units?: number
  coupon_num?: Numeric
  /** Without one there are no savings. */
  buyer?: Buyer
}

export type Amounts = ReturnType<typeof amountsOf>

export const FULL = 10
export const rate = (given: Numeric | undefined) => (Number(given) > 0 ? Number(given) : FULL)
export const savingAt = (price: number, tenths: number) => price - Math.ceil(price * tenths * 0.1)
/** What a rate saves that covers only the first hour of something longer. */
export const savingOnOneHour = (price: number, hours: number, tenths: number) =>
  hours > 1 ? Math.floor(Math.ceil(price / hours) * (FULL - tenths) * 0.1) : savingAt(price, tenths)
export const firstOrderLabel = ({ rates, hours }: { rates: { first: number }; hours: number }) =>
  `首单${hours > 1 ? '首小时' : ''}${rates.first}折优惠`

/** The rates that are open to this buyer for this purchase. */
function ratesOf({ kind, item, mode = 0, entry, buyer }: Purchase) {
  const none = { member: FULL, birthday: FULL, first: FULL }
  if (!buyer) return none
  const { vip, birthday } = buyer
  const isMember = same(vip.isvip, 1)
  const isFirst = same(vip.isfirst, 0)
  const memberRate = (group: number) => (isMember ? rate(vip.rebate?.[group]?.rebate_bili) : FULL)

  if (kind !== CheckoutKind.course) {
    const first = isFirst && entry !== Entry.hypnosisCentre ? rate(vip.firstzk) : FULL
    return { ...none, member: memberRate(kind === CheckoutKind.setMeal ? 2 : 0), first }
  }

  if (!same(item.is_vip, 1) || mode === CourseMode.copies) return none
  const forOneself = mode < CourseMode.copies
  const own = same(birthday?.is_birthday, 1)
  const friend = same(birthday?.is_birthday_friend, 1) && mode === CourseMode.birthdayGift
  const celebrates = isMember ? !isFirst && (friend || (own && forOneself)) : friend || (own && isFirst)
  return { ...none, member: forOneself ? memberRate(1) : FULL, birthday: celebrates ? rate(birthday?.rebate?.[0]?.value) : FULL }
}

/** The birthday rate counts on the member's price, the first-order rate on the list price. The coupon is taken off last. */
export function amountsOf(purchase: Purchase) {
  const price = Number(purchase.item.price) || 0
  const rates = ratesOf(purchase)
  const forAll = (fen: number) => Math.round(fen * (purchase.units ?? 1))
  const hours = purchase.kind === CheckoutKind.setMeal ? Number(purchase.item.ready_second) / 60 : 1
  const memberSaving = savingAt(price, rates.member)

  const list = forAll(price)
  const discount = forAll(memberSaving)
  const birthday = forAll(savingAt(price - memberSaving, rates.birthday))
  const first_order = forAll(savingOnOneHour(price, hours, rates.first))
  const coupon = couponFen(purchase.coupon_num)
  const beforeCoupon = list - discount - birthday - first_order
  const total = Math.max(0, beforeCoupon - coupon)
  return { rates, hours, list, discount, birthday, first_order, beforeCoupon, coupon, total }
}

/** What the payment box asks for, once the order for a choice has been made. `list` is the unit price times the units. */
export function amountToPay(
  list: number,
  choice: Pick<CheckoutChoice, 'coupon_num' | 'discount' | 'first_order'>,
  order: { isprice?: Numeric; price?: Numeric | null } = {},
) {
  if (same(order.isprice, 1)) return 0
  const own = Number.parseFloat(String(order.price))
  const worked = list - couponFen(choice.coupon_num) - (choice.discount ?? 0) - (choice.first_order ?? 0)
  return Math.max(0, Math.round(Number.isNaN(own) ? worked : own))
}
