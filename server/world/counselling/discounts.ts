/** A discount between the publishing forms and the records. */
import { toFen } from '@/core/money'
import { DiscountKind, type DiscountMode, type RecordedDiscount } from '@/features/counselling/publishing/discount'
import { refuse } from '../../frame'
import { type Discount, NO_DISCOUNT } from './counsellors'

/** With `dated`, an amount or a rate runs between two days. */
export const discountModes = (dated: boolean, chosen: number = DiscountKind.none): DiscountMode[] =>
  ['无', '优惠', '折扣', '公益'].map((name, index) => {
    const type = index + 1
    return { type, name, checked: type === chosen, istime: Number(dated && hasScale(type)) }
  })

const hasScale = (kind: number) => kind === DiscountKind.amount || kind === DiscountKind.rate

type SentDiscount = Record<'is_coupon' | 'coupon_scale' | 'coupon_stime' | 'coupon_etime', string>

/** `price` is the offer's, in fen. */
export function discountFrom({ is_coupon, coupon_scale, coupon_stime: from, coupon_etime: until }: SentDiscount, price: number) {
  const kind = Number(is_coupon)
  if (!hasScale(kind)) return kind === DiscountKind.charity ? { ...NO_DISCOUNT, kind } : NO_DISCOUNT
  const [scale, most] = kind === DiscountKind.amount ? [toFen(coupon_scale), price] : [Number(coupon_scale), 100]
  if (!(scale > 0 && scale < most))
    return refuse(kind === DiscountKind.amount ? '优惠价格需大于0且低于原价' : '折扣需在1到99之间')
  return until < from ? refuse('优惠结束时间不能早于开始时间') : { kind, scale, from, until }
}

export const discountRecord = ({ kind, scale, from, until }: Discount): RecordedDiscount => ({
  is_coupon: kind,
  coupon_scale: scale,
  coupon_stime: from,
  coupon_etime: until,
  activitytype: discountModes(true, kind),
})
