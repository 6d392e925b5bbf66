/** What is sold and given away in live rooms. */
import type { RoomOffers } from '@/features/live/entry/api'
import type { Room } from './lives'
import { cardOf, vouchersOf } from './vouchers'
import { noticeOf, runningBag } from './luckyBags'
import { type Member, memberById } from '../account/members'
import { state } from '../state'
import { holdingsOf } from '../money/wallet'

/** The anchors whose cart was opened without a deposit. */
export const freeCarts = state(() => new Set<number>())
/** A cart is open while its deposit stands, or without one for the anchors in `freeCarts`. */
export const hasCart = (anchor: Member) => freeCarts().has(anchor.id) || !!holdingsOf(anchor).cartDeposit

/** What a viewer learns on entering: whether the room has a cart, and what it gives away. */
export function offersIn(room: Room, viewer?: Member): Partial<RoomOffers> & { certification: number } {
  const bag = runningBag(room)
  return {
    certification: hasCart(memberById(room.anchorId)!) ? 2 : 0,
    coupon: vouchersOf(room).flatMap(voucher => (voucher.issued ? [cardOf(voucher, viewer)] : [])),
    luckybag: bag && noticeOf(bag),
  }
}
