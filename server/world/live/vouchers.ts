/** The coupons that anchors give away or sell in their rooms. */
import type { LiveCouponCard } from '@/features/live/commerce/api'
import { same } from '@/platform/basics'
import { Def, type Definition, thresholdText } from '../money/coupons'
import { type Room, roomByNumber } from './lives'
import { FREE_LIVE, roomNumberFor } from './seeds'
import { sayInRoom } from './talk'
import type { Member } from '../account/members'
import { accountsOf } from '../account/persons'
import { state } from '../state'

export interface RoomVoucher {
  id: number
  roomNumber: string
  definition: Definition
  /** What it is sold for; 0 is free. */
  fen: number
  stock: number
  claimedBy: Set<number>
  /** Viewers see it once it is issued. */
  issued?: boolean
  /** How many of the issued ones are left. Without a count, all that there are. */
  offered?: number
  /** It is issued when a show begins. */
  opensShow?: boolean
}

export const vouchers = state(() =>
  [
    { anchorId: 3, definition: Def.voucher, fen: 0, stock: 50 },
    { anchorId: 3, definition: Def.counselling, fen: 0, stock: 1 },
    { anchorId: 102, definition: Def.goodNight, fen: 0, stock: 200, issued: true },
    { anchorId: 102, definition: Def.voucher, fen: 1990, stock: 30, issued: true },
    { anchorId: 3, roomNumber: FREE_LIVE, definition: Def.voucher, fen: 0, stock: 50 },
    { anchorId: 3, roomNumber: FREE_LIVE, definition: Def.goodNight, fen: 0, stock: 200 },
  ].map(({ anchorId, roomNumber = roomNumberFor(anchorId), ...seed }, index): RoomVoucher => ({
    ...seed,
    id: index + 1,
    roomNumber,
    claimedBy: new Set(),
  })),
)

export const vouchersOf = (room: Room) => vouchers().filter(voucher => voucher.roomNumber === room.number)
/** With its live, a room and its vouchers may be gone. */
export const voucherById = (id: unknown) => vouchers().find(one => same(one.id, id) && roomByNumber(one.roomNumber))

/** Also with an account that they have deleted. */
export const hasClaimed = (member: Member, { claimedBy }: Pick<RoomVoucher, 'claimedBy'>) =>
  accountsOf(member).some(id => claimedBy.has(id))

export const cardOf = ({ id, definition, fen, claimedBy }: RoomVoucher, viewer?: Member): LiveCouponCard => ({
  id,
  coupon_id: definition.id,
  coupon_type: definition.kind,
  title: definition.title,
  use_price: definition.threshold,
  price_type: 2,
  price_type_pc: 2,
  min_price: definition.value,
  max_price: definition.value,
  price_type_txt: `${definition.value}元${definition.title}`,
  rule_type: fen ? 2 : 1,
  rule_type_txt: thresholdText(definition),
  rule_type_txt1: `${definition.days}天内有效`,
  pay_price: fen / 100,
  is_receive: Number(!!viewer && hasClaimed(viewer, { claimedBy })),
  jiacan: 1,
})

/** How many the anchor can still issue. */
export const unissued = ({ issued, offered, stock }: RoomVoucher) => (issued ? stock - (offered ?? stock) : stock)

/** `count` 0: all that are left. */
export function issue(voucher: RoomVoucher, room: Room, count = 0) {
  voucher.issued = true
  voucher.offered = count ? Math.min((voucher.offered ?? 0) + count, voucher.stock) : undefined
  sayInRoom(room, { type: 'coupons', data: cardOf(voucher) })
}
