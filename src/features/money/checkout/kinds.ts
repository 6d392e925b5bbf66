import { same } from '@/platform/basics'
import { type CheckoutChoice, type CheckoutItem, CheckoutKind } from './purchase'

type Field = Exclude<keyof CheckoutChoice, 'type'>

export interface KindRule {
  /** The `type` of its choice, and the fields that come with it. */
  type: number
  fields: Field[]
  /** The phones that are emptied once the choice is handed over. */
  forgets?: ('tj_phone' | 'seek_mobile')[]
  /** Member, birthday and first-order rates are asked for. */
  rated?: true
  /** Its item's `type` never means a booking by time slot. */
  neverBooked?: true
  /** The kind of coupon that it takes, where that isn't a counselling coupon. */
  coupon?: number | 'no row'
  /** What the page's list offers, where it isn't stores. */
  selects?: 'quota' | 'course'
  steppers?: ('month' | 'nums')[]
  note?: string
}

const ordered: Field[] = ['num', 'zixun_type', 'coupon_num', 'discount', 'first_order', 'store_id']
const live: Omit<KindRule, 'type'> = {
  fields: ['coupon_num', 'tj_phone'],
  forgets: ['tj_phone'],
  note: '直播购买后仅供个人使用，感谢您的理解与配合～',
}
const supervision: Omit<KindRule, 'type'> = {
  fields: ['coupon_num', 'tj_phone', 'seek_mobile', 'store_id'],
  forgets: ['seek_mobile'],
  neverBooked: true,
  selects: 'course',
}

const kinds: Record<CheckoutKind, KindRule> = {
  [CheckoutKind.service]: { type: 2, fields: ordered, rated: true },
  [CheckoutKind.setMeal]: { type: 4, fields: ordered, rated: true, neverBooked: true, coupon: 5 },
  [CheckoutKind.course]: {
    type: 11,
    fields: ['coupon_num', 'discount', 'first_order', 'istype', 'number', 'tj_phone', 'to_member_id'],
    forgets: ['tj_phone'],
    rated: true,
    neverBooked: true,
    coupon: 4,
  },
  [CheckoutKind.membershipGift]: { type: 15, fields: ['coupon_num', 'nums'], coupon: 15, steppers: ['nums'] },
  [CheckoutKind.membership]: { type: 16, fields: ['coupon_num'], coupon: 15 },
  [CheckoutKind.enrolment]: {
    type: 2,
    fields: ['store_id', 'tj_name', 'tj_phone', 'zixun_333'],
    coupon: 4,
    selects: 'quota',
  },
  [CheckoutKind.rebooking]: { type: 22, fields: ordered, coupon: 9 },
  [CheckoutKind.live]: { type: 24, ...live },
  [CheckoutKind.liveClass]: { type: 25, ...live },
  [CheckoutKind.coupon]: {
    type: 31,
    fields: ['coupon_num', 'tj_phone', 'seek_mobile', 'zixun_222'],
    forgets: ['tj_phone', 'seek_mobile'],
  },
  [CheckoutKind.labelSlots]: { type: 45, fields: ['coupon_num', 'month', 'nums'], coupon: 8, steppers: ['month', 'nums'] },
  [CheckoutKind.supervisionGift]: { type: 47, ...supervision },
  [CheckoutKind.supervision]: { type: 49, ...supervision },
  [CheckoutKind.healingCamp]: {
    type: 50,
    fields: ['tj_phone', 'seek_mobile', 'store_id'],
    forgets: ['seek_mobile'],
    neverBooked: true,
    coupon: 'no row',
  },
  [CheckoutKind.test]: { type: 2, fields: ordered, coupon: 13 },
}

/** The `type` of a choice for an item that is booked by time slot. */
export const BY_SLOT = 3

export function ruleOf(kind: CheckoutKind, item: CheckoutItem): KindRule {
  const rule = kinds[kind]
  if (rule.neverBooked || !same(item.type, 2)) return rule
  return { ...rule, type: BY_SLOT, fields: kind === CheckoutKind.enrolment ? rule.fields : ordered, forgets: [] }
}

/** Where there are stores to choose from, one of them takes the order. */
export const needsStore = (rule: KindRule) => rule.fields === ordered
