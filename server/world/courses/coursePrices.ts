/** In fen, as the checkout popup and the cart show them. */
import { GoodsType } from '@/features/live/commerce/api'
import { estimateOf } from '@/features/money/checkout/estimate'
import { amountsOf } from '@/features/money/checkout/prices'
import { CheckoutKind } from '@/features/money/checkout/purchase'
import { birthdayOf, memberRate, vipStateOf } from '../money/buyers'
import { type Course, priceOf } from './courses'
import type { Member } from '../account/members'

const FULL = 10

/** One course, for oneself or as a birthday gift: `mode` is a `CourseMode`. */
export function singlePrice(course: Course, member: Member, mode: number) {
  const item = { price: priceOf(course), is_vip: 1 }
  return amountsOf({ kind: CheckoutKind.course, item, mode, buyer: { vip: vipStateOf(member), birthday: birthdayOf(member) } })
    .total
}

/** What a live room shows for it: `type` is the `GoodsType` under which the room sells it. */
export const roomPrice = (course: Course, member: Member, type: string) =>
  estimateOf({
    price: priceOf(course),
    group: type === GoodsType.platformCourse ? 'platformCourse' : 'course',
    vip: vipStateOf(member),
  }).total

export const groupPrice = (fen: number, buyer?: Member) => Math.ceil((fen * (buyer ? memberRate(buyer) : FULL)) / FULL)

/** Nothing for a number that can't be bought. */
export function copiesPrice(course: Course, copies: number) {
  if (!Number.isInteger(copies) || copies < 1 || copies > 100) return
  const rate = copies >= 10 ? 8 : copies >= 3 ? 9 : FULL
  const price = Math.ceil((priceOf(course) * copies * rate) / FULL)
  return { price, info: rate < FULL ? `已享${rate}折` : '满3份9折，满10份8折' }
}

/** From this sum, so much off; in CNY, the highest first. */
const FULL_REDUCTIONS = [
  [500, 40],
  [200, 10],
] as const

/** Its `price` is in CNY. */
export function reductionFor(fen: number) {
  const wording = ([from, off]: (typeof FULL_REDUCTIONS)[number]) => `满${from}减${off}`
  const reached = FULL_REDUCTIONS.find(([from]) => fen >= from * 100)
  return reached
    ? { price: reached[1], txt: wording(reached) }
    : { price: 0, txt: FULL_REDUCTIONS.map(wording).reverse().join('，') }
}
