import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { CouponRecord } from '@/features/money/coupons/api'

/** The values of `source`. */
export const GiftSource = { bought: 1, platform: 2, numbered: 3 } as const

/** A stock of courses or memberships to give; or one gift, as its giver or its receiver sees it. */
export interface GiftRow {
  /** The course. */
  id: Numeric
  /** The stock that a gift is taken from. */
  order_id?: Numeric
  title?: string
  cover_thumb?: string
  project_type?: Numeric
  source?: Numeric
  sn?: string
  /** CNY. */
  price?: Numeric
  endtime?: string
  /** 1: can be given. 2: has run out. */
  is?: Numeric
  /** 2: another member has passed it on, `num` of them. 9: it goes to one of the giver's own members. */
  type?: Numeric
  num?: Numeric
  /** How many can still be given. */
  remain?: Numeric
  /** 1: can be passed on to be given away. */
  fa?: Numeric
  grade_id?: Numeric
  /** The other party, and when the gift was given. For a stock: everybody to whom it went. */
  nickname?: string
  mobile?: string
  givetime?: string
}

export type GiftCoupon = CouponRecord & { remain?: Numeric }

/** `type` is 2 once the received gifts have been looked at, too. */
type Tab = PageFields & { type?: 2 }
interface GiftList {
  data: GiftRow[]
  count: Numeric
}

export const coursesToGive = main<Tab, GiftList>('/GiveProject/getMyGiveProjectRecord')
export const coursesReceived = main<Tab, GiftList>('/GiveProject/getMyGiftList')
export const gradesToGive = main<Tab, GiftList>('/VipGive/getMyGiveVip')
export const gradesReceived = main<Tab, GiftList>('/VipGive/getMyGiftList')
export const couponsToGive = main<Tab, { data: GiftCoupon[]; count: Numeric }>('/Coupons/coupons_give_list')
export const couponsReceived = main<Tab, { data: GiftCoupon[]; count: Numeric }>('/Coupons/my_accept_list')

/** Both are the id of the stock, or of the coupon. */
type RecordFields = PageFields & { order_id: Numeric; coupons_id: Numeric }
export const courseGiftRecords = main<RecordFields, GiftList>('/GiveProject/getMyGiveRecord')
export const gradeGiftRecords = main<RecordFields, GiftList>('/VipGive/getMyGiveRecord')
export const couponGiftRecords = main<RecordFields, GiftList>('/Coupons/myGiveListById')

export interface Recipient {
  /** The member. */
  id: Numeric
  nickname?: string
  mobile?: string
}
interface Recipients {
  data: Recipient[]
  count: Numeric
}
type SearchFields = PageFields & { area: string; phone: string }

/** Those whom the giver has brought. */
export const myMembers = main<SearchFields, Recipients>('/GiveProject/getMyMembers')
/** The `type` of a search: `whole` for a complete number, `button` for whatever stands in the field. */
export const SearchKind = { whole: 222_222, button: 0 } as const
export const searchRecipient = main<SearchFields & { type: number }, Recipients>('/GiveProject/searchforMember')

export interface Giving {
  area: string
  /** 0: the gift goes to the number. */
  member_id: Numeric
  give_mobile: string
  /** Both are the id of the stock, or of the coupon. */
  order_id: Numeric
  id: Numeric
  /** 1 a gift, 2 passed on to be given away, `num` of them. */
  type: 1 | 2
  num?: Numeric
}
export const giveCourse = main<Giving>('/GiveProject/getGiveProject', { once: 'untilHeard' })
export const giveGrade = main<Giving>('/VipGive/getGiveVip', { once: 'untilHeard' })
/** `ui_is_clean` 1: none of the coupon is left; otherwise its new `title`. */
export const giveCoupon = main<Giving, { data: { ui_is_clean?: Numeric; title?: string } }>('/Coupons/coupons_give', {
  once: 'untilHeard',
})
