/** The discount that a service, a package or a course is published with. */
import type { Check } from '@/core/checks'
import type { Numeric } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { same } from '@/platform/basics'

/** The values of `is_coupon`. */
export const DiscountKind = { none: 1, amount: 2, rate: 3, charity: 4 } as const

export interface DiscountMode {
  type: Numeric
  name: string
  checked?: boolean | Numeric
  /** 1: it runs between two dates. */
  istime?: Numeric
}

/** The price with a discount. `scale` is that price itself, in fen, or how many per cent of `price` are left to pay. */
export function priceAt(price: number, { kind, scale }: { kind: number; scale: number }) {
  if (kind === DiscountKind.amount) return Math.min(price, scale)
  if (kind === DiscountKind.rate) return Math.round((price * scale) / 100)
  return kind === DiscountKind.charity ? 0 : price
}

/** As the servers keep it: an amount is in fen. */
export interface RecordedDiscount {
  is_coupon?: Numeric
  coupon_scale?: Numeric
  coupon_stime?: string
  coupon_etime?: string
  activitytype?: DiscountMode[]
}

/** As a form holds it: an amount in CNY or a rate in percent, as typed; a day that isn't chosen is empty. */
export interface DiscountTerms {
  is_coupon: Numeric
  istime?: Numeric
  coupon_scale: string
  coupon_stime: string
  coupon_etime: string
}

export const noDiscount = (): DiscountTerms => termsOf({})

export function termsOf(record: RecordedDiscount): DiscountTerms {
  const is_coupon = record.is_coupon || DiscountKind.none
  const scale = Number(record.coupon_scale) / (same(is_coupon, DiscountKind.amount) ? 100 : 1)
  const modes = Array.isArray(record.activitytype) ? record.activitytype : []
  return {
    is_coupon,
    istime: modes.find(mode => Number(mode.checked))?.istime,
    coupon_scale: String(scale || ''),
    coupon_stime: record.coupon_stime || '',
    coupon_etime: record.coupon_etime || '',
  }
}

/** The discounted price, in fen; `undefined` without a discount, or while the form isn't complete. */
export function priceWith({ is_coupon, coupon_scale }: DiscountTerms, price: string) {
  const [kind, fen] = [Number(is_coupon), toFen(price)]
  const scale = kind === DiscountKind.amount ? toFen(coupon_scale) : Number(coupon_scale)
  const isComplete = fen > 0 && (scale > 0 || kind === DiscountKind.charity)
  return kind !== DiscountKind.none && isComplete ? priceAt(fen, { kind, scale }) : undefined
}

export const isDated = (terms: DiscountTerms) => same(terms.istime, 1)

export const dateChecks = (terms: DiscountTerms): Check[] => [
  [!isDated(terms) || terms.coupon_stime, '请选择优惠开始时间'],
  [!isDated(terms) || terms.coupon_etime, '请选择优惠结束时间'],
]

/** The discount's fields of a request, set after those of the record. Dates go along only for a discount that has some. */
export function discountFields(terms: DiscountTerms) {
  const { is_coupon, istime, coupon_scale, coupon_stime, coupon_etime } = terms
  return { is_coupon, istime, coupon_scale: coupon_scale || 0, ...(isDated(terms) && { coupon_stime, coupon_etime }) }
}
