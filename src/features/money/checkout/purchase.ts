/** What the checkout popup is given, and what it hands back. */
import type { Numeric } from '@/core/endpoints'
import type { Payment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'

/** `active_nav` */
export const CheckoutKind = {
  service: 1,
  setMeal: 9,
  course: 11,
  membershipGift: 15,
  membership: 16,
  enrolment: 21,
  rebooking: 22,
  live: 24,
  liveClass: 25,
  coupon: 31,
  labelSlots: 45,
  supervisionGift: 47,
  supervision: 49,
  healingCamp: 50,
  test: 55,
} as const
export type CheckoutKind = (typeof CheckoutKind)[keyof typeof CheckoutKind]

/** How a course is bought. */
export const CourseMode = { own: 1, group: 8, copies: 9, birthdayGift: 12 } as const

/** `is_on_type`: where the counsellor was reached from. */
export const Entry = { plain: 0, listeningGroup: 2, hypnosisCentre: 3, store: 4 } as const

/** Amounts are in fen. */
export interface CheckoutItem {
  id?: Numeric
  member_id?: Numeric
  title?: string
  /** Of one unit. */
  price?: Numeric
  /** The fee for rebooking. */
  change_price?: Numeric
  /** In the discount zone: its price, the list price and a label. */
  price_now?: Numeric
  price_yuan?: Numeric
  typech?: string
  /** A group buy: its price, label, total and the member's saving. */
  groups?: { price?: Numeric; txt2?: string; new_price?: Numeric; vipyuouhui?: Numeric }
  validity?: string
  /** A set meal's minutes. */
  ready_second?: Numeric
  /** 1: at once or booked. 2: in short units. */
  hover_type?: Numeric
  /** 2: booked by time slot. */
  type?: Numeric
  /** 2: the counsellor accepts orders by hand. */
  isauto?: Numeric
  /** 2: the counsellor takes no orders for at once, only bookings. */
  is_open_now?: Numeric
  /** 1: the counsellor is there now, 2: away; without one nobody knows. */
  online?: Numeric
  /** 1: in a talk with somebody just now. */
  talks?: Numeric
  /** While they are away: hours can be booked. */
  hasTimes?: boolean
  /** Seconds that the buyer has paid for with this counsellor and not used. */
  paidSeconds?: number
  /** Where a service in person is held. */
  address?: string
  /** 2: it can't be ordered, and `freetxt` says why. */
  is_free?: Numeric
  freetxt?: string
  /** 1: a practical class. */
  is_trtc?: Numeric
  /** 1: asks for a referrer. */
  mobile_back?: Numeric
  /** 1: takes coupons. */
  iscoupons?: Numeric
  /** Above 1: at a special price. */
  is_coupon?: Numeric
  /** 1: a course that member and birthday rates apply to. */
  is_vip?: Numeric
  /** 1: a sponsor may pay with a quota. */
  is_minge?: Numeric
  /** Above 0: a quota pays for the healing camp. */
  minge?: Numeric
  /** Above 0: a student can be enrolled. */
  is_belv?: Numeric
  /** 7: also for oneself. */
  quato_id?: Numeric
}

export const takesNow = ({ is_open_now }: CheckoutItem) => !same(is_open_now, 2)
export const isInPerson = ({ type }: CheckoutItem) => same(type, 2)

/** Tells before an immediate talk is ordered whether its counsellor is there to answer. */
export function presenceOf({ online, talks, hasTimes }: CheckoutItem) {
  if (same(talks, 1)) return '咨询师正在与他人咨询，下单后需等待TA结束'
  if (same(online, 1)) return '咨询师现在在线'
  return same(online, 2) && `咨询师现在不在线，${hasTimes ? '建议先预约时间' : '下单后需等待TA上线'}`
}

/** A store, a course or a quota, in either of the forms that pages have them in. */
export interface Affiliation {
  id?: Numeric
  name?: string
  value?: Numeric
  label?: string
}

export interface CheckoutProps {
  ByConsulting?: CheckoutItem
  active_nav: CheckoutKind
  is_on_type?: Numeric
  coupon_num?: Numeric
  coupon_frendId?: Numeric
  md_affiliation_list?: Affiliation[]
  /** The minutes of one unit of a service. */
  initBuyNumberValue?: number
  /** 1: in the discount zone. */
  zone?: Numeric
  /** 1: in the relatives programme, which has no stores. */
  relatives?: Numeric
  /** 2: an offline course that is only for oneself. */
  tt_tt?: Numeric
  /** It learns the total, to tell a price that has changed meanwhile. */
  payment?: Pick<Payment, 'quote'>
}

export const entryOf = ({ is_on_type }: CheckoutProps) => Number(is_on_type) || Entry.plain

/** Which fields come with which `type` stands in `kinds.ts`. */
export interface CheckoutChoice {
  type: number
  /** Minutes of a service, else 1. */
  num?: number
  /** 1 at once, 2 booked */
  zixun_type?: number
  coupon_num?: number
  /** Savings in fen. */
  discount?: number
  first_order?: number
  /** The chosen store, course or quota; 0 for none. */
  store_id?: Numeric
  /** The `CourseMode`. */
  istype?: number
  /** Copies of a course. */
  number?: number
  nums?: number
  month?: number
  to_member_id?: Numeric
  /** The referrer's phone, or with `tj_name` a student's. */
  tj_phone?: string
  tj_name?: string
  /** The phone of whoever gets the gift. */
  seek_mobile?: string
  /** 1 for oneself, 2 a gift */
  zixun_222?: number
  /** 1 for oneself, 2 for a student */
  zixun_333?: number
}
