/** Voice consultations by the minute, which a client buys from the chat and pays with coins. */
import { Kind } from '@/features/money/coupons/kinds'
import { counsellorById } from '../counselling/counsellors'
import { couponOf, fits } from '../money/coupons'
import type { Member } from '../account/members'

const FEN_A_MINUTE = 300

/** In fen a minute; `undefined` for who offers none. */
export const linkMicRate = (memberId: unknown) => counsellorById(memberId) && FEN_A_MINUTE

/** A link-mic coupon takes its minutes off. */
export function priceLinkMic(buyer: Member, rate: number, minutes: number, couponId: unknown) {
  const held = couponOf(buyer, couponId)
  const coupon = held && fits(held, { kind: Kind.linkMic, fen: minutes * rate }) ? held : undefined
  return { fen: Math.max(0, minutes - (coupon?.definition.value ?? 0)) * rate, couponId: coupon?.id ?? 0 }
}
