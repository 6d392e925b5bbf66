import { parseCustom } from '@/features/kit/sending/cards'
import { same } from '@/platform/basics'
import { refuse } from '../../frame'
import { isSeenBy, records, type Stored } from '../../messaging/records'
import { type HeldCoupon, heldCoupons } from './coupons'
import type { Member } from '../account/members'
import { daysAgo } from '../state'

function offers({ content, kind }: Stored, couponId: string) {
  const card = content.type === 'TIMCustomElem' ? parseCustom({ payload: content.payload, conversationType: kind }) : undefined
  return card?.type === 'coupon' && card.couponId === couponId
}

/** Whether the giver's own card for this coupon stands in one of the member's chats. */
export const wasOffered = (member: Member, couponId: string, giverId: string) =>
  records().messages.some(
    message => message.from === giverId && offers(message, couponId) && isSeenBy(message, String(member.id)),
  )

/** Whoever takes the last card for it back before anybody has claimed it keeps the coupon. */
export function returnGifts(giverId: string) {
  const isOffered = ({ id }: HeldCoupon) =>
    records().messages.some(message => message.from === giverId && offers(message, String(id)))
  for (const coupon of heldCoupons()) if (coupon.given && same(coupon.owner, giverId) && !isOffered(coupon)) coupon.given = false
}

/** The coupon that waits for its first claim, or why this member can't have it. */
export function claimableGift(member: Member, couponId: string, giverId: string) {
  const coupon = wasOffered(member, couponId, giverId) ? heldCoupons().find(({ id }) => same(id, couponId)) : undefined
  if (!coupon) return refuse('优惠券不存在')
  if (same(member.id, giverId)) return refuse('不能领取自己赠送的优惠券')
  if (coupon.owner === member.id) return refuse('您已领取过该优惠券')
  if (!coupon.given || !same(coupon.owner, giverId)) return refuse('该优惠券已被领取')
  return coupon.expiresAt > daysAgo(0) ? coupon : refuse('该优惠券已过期')
}
