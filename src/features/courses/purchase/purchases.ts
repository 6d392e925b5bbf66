/** The ways to buy a course differ in these values, and in nothing else. */
import type { Answer, Numeric } from '@/core/endpoints'
import { openMyOrders } from '@/features/kit/routes/openers'
import { type CheckoutChoice, CourseMode } from '@/features/money/checkout/purchase'
import { ORDER_PAY } from '@/features/money/payment/api'
import { pages } from '@/platform/pages'
import { advanceOrder, birthdayOrder, giftOrder, groupOrder, type Origin, ownOrder, type PlacedOrder } from './api'

/**
 * What is known when the buyer confirms. Each `order` below picks from it what its endpoint takes.
 */
interface Sale {
  course: { project_id?: Numeric; bargain_id: Numeric } & Origin
  choice: Partial<CheckoutChoice>
  group_id: Numeric
}

/**
 * One type for all the replies, in which both nested places are declared, so that `within` can
 * name either. A group's order and the advance have `sn` and `price` at the top.
 */
type OrderAnswer = Answer<PlacedOrder & Record<'data' | 'response_data', PlacedOrder>>

/**
 * Buying takes two requests: `order` places the order, and its `sn` is then paid for through
 * `payapi`.
 */
export interface Purchase {
  order(sale: Sale): Promise<OrderAnswer>
  /** Where `sn` and `price` stand in the reply, if not at its top. */
  within?: 'data' | 'response_data'
  payapi: string
  /** To the page where what was bought is used. */
  leave(): unknown
  /** The buyer of a practical course stays for its welcome. */
  staysIfPractical?: boolean
}

/**
 * These three replace the course page, so that it isn't left beneath the page they lead to.
 */
const toOrders = () => openMyOrders('bought', pages.replace)
const toGifts = () => pages.replace('/pages/min/poster/courseGifts/courseGifts')
const toGroups = () => pages.replace('/pages/min/poster/DiscountZone/it-hd')

/**
 * `satisfies` checks each entry but keeps the exact keys, so that `PURCHASES[CourseMode.own]` is
 * known to exist.
 */
export const PURCHASES = {
  [CourseMode.own]: {
    order: ({ course, choice }) => ownOrder({ ...course, tj_phone: choice.tj_phone }),
    within: 'response_data',
    payapi: ORDER_PAY.course,
    leave: toOrders,
    staysIfPractical: true,
  },
  [CourseMode.copies]: {
    order: ({ course, choice }) => giftOrder({ ...course, number: choice.number }),
    within: 'data',
    payapi: '/GiveProject/payGiveProject',
    leave: toGifts,
    staysIfPractical: true,
  },
  [CourseMode.birthdayGift]: {
    // `tuiguang` is taken out before the rest is spread, so it isn't sent even if the page came
    // with one.
    order: ({ course: { tuiguang, ...course }, choice: { number, to_member_id } }) =>
      birthdayOrder({ ...course, number, to_member_id }),
    within: 'data',
    payapi: '/GiveProject/payGiveProject',
    leave: toGifts,
  },
  [CourseMode.group]: {
    // Neither the coupon nor the rest of the origin goes along; of `Origin` only the sharer is
    // kept.
    order: ({ course: { project_id, from_id }, group_id }) => groupOrder({ project_id, from_id, group_id }),
    payapi: '/ProjectGroup/pay',
    leave: toGroups,
  },
  advance: { order: () => advanceOrder(), payapi: '/FloorClass/UpgradesPay', leave: toOrders, staysIfPractical: true },
} satisfies Record<PropertyKey, Purchase>

export type Mode = (typeof CourseMode)[keyof typeof CourseMode]

/**
 * `price` is in fen already, so it is renamed and not converted. Without an order both fields are
 * undefined, and nothing throws.
 */
export const toPay = (placed?: Partial<PlacedOrder>) => ({ sn: placed?.sn, fen: placed?.price })
