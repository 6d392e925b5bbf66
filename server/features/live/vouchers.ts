import { isMobile } from '@/core/text'
import { giveOpeningVouchers } from '@/features/live/commerce/api'
import * as api from '@/features/live/vouchers/api'
import { PromotedKind } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { type Member, memberByMobile } from '@server/world/account/members'
import { isLetIn, roomByNumber, roomOfLive } from '@server/world/live/lives'
import { forAnchor } from '@server/world/live/talk'
import { cardOf, hasClaimed, issue, type RoomVoucher, unissued, voucherById, vouchersOf } from '@server/world/live/vouchers'
import { couponRow, grantCoupon } from '@server/world/money/coupons'
import { createOrder, type OrderKind } from '@server/world/orders/orders'

const NONE_LEFT = '来晚了，这张券已经领完了'
const NO_VOUCHER = refuse('优惠券不存在')

const roomWith = ({ roomNumber }: RoomVoucher) => roomByNumber(roomNumber)!

forAnchor(giveOpeningVouchers, 'GroupId', (_, room) => {
  for (const voucher of vouchersOf(room)) if (voucher.opensShow && voucher.stock) issue(voucher, room)
})

forMembers(api.liveCoupons, ({ appointment_id }, member) => {
  const room = roomOfLive(appointment_id)
  if (room?.anchorId !== member.id) return refuse('只有主播可以进行此操作')
  const data = vouchersOf(room).map(voucher => {
    const worth = voucher.definition.value.toFixed(2)
    return { ...cardOf(voucher), min_price: worth, max_price: worth, num: unissued(voucher) }
  })
  return { data }
})

forMembers(api.issueVoucher, ({ coupo_id, num }, member) => {
  const voucher = voucherById(coupo_id)
  if (!voucher) return NO_VOUCHER
  const room = roomWith(voucher)
  if (room.anchorId !== member.id) return refuse('只有主播可以进行此操作')
  if (!room.show) return refuse('开播后才能发放代金券')
  if (!voucher.stock) return refuse('这张券已经领完了')
  const count = Number(num)
  const left = unissued(voucher)
  return Number.isInteger(count) && count >= 0 && count <= left ? issue(voucher, room, count) : refuse(`剩余${left}张`)
})

/** Why the member can't have the voucher. Once none is left, it isn't shown to those who enter later. */
function whyNotFor(member: Member, voucher: RoomVoucher) {
  if (!isLetIn(roomWith(voucher), member.id)) return refuse('请先进入直播间')
  if (voucher.stock && voucher.offered !== 0) return voucher.issued ? undefined : NO_VOUCHER
  voucher.issued = false
  return refuse(NONE_LEFT, api.GONE)
}

function handOut(voucher: RoomVoucher, receiver: Member, announced: boolean) {
  voucher.stock--
  if (voucher.offered) voucher.offered--
  return grantCoupon(receiver, voucher.definition, announced)
}

forMembers(api.claimRoomCoupon, ({ id }, member) => {
  const voucher = voucherById(id)
  if (!voucher || voucher.fen) return NO_VOUCHER
  if (hasClaimed(member, voucher)) return refuse('每人限领一张')
  const refusal = whyNotFor(member, voucher)
  if (refusal) return refusal
  voucher.claimedBy.add(member.id)
  const { number = 0, price, title } = couponRow(handOut(voucher, member, true))
  return { number, price: `${price}元`, txt: number ? `我的代金券编码：${number}` : `${price}元${title}已放入您的券包` }
})

const voucherOrder: OrderKind<{ voucher: RoomVoucher; receiver: Member }> = {
  obstacle: ({ detail }) => (detail.voucher.stock ? undefined : NONE_LEFT),
  paid: ({ detail: { voucher, receiver } }, buyer) => void handOut(voucher, receiver, receiver === buyer),
  concerns: ({ detail: { voucher, receiver } }) => [
    { member: receiver.id, page: '/pages/min/roll_package/index', did: `送给您一张“${voucher.definition.title}”` },
  ],
  promoted: () => ({ type: PromotedKind.liveCoupon }),
}

forMembers(api.orderRoomCoupon, ({ coupon_id, buy_type, seek_mobile }, buyer) => {
  const voucher = voucherById(coupon_id)
  if (!voucher?.fen) return NO_VOUCHER
  const refusal = whyNotFor(buyer, voucher)
  if (refusal) return refusal
  const isGift = same(buy_type, api.BuyMode.gift)
  if (isGift && !isMobile(seek_mobile)) return refuse('请输入正确的手机号')
  const receiver = isGift ? memberByMobile(seek_mobile) : buyer
  if (!receiver) return refuse('该手机号还没有注册')

  const { sn, fen } = createOrder(voucherOrder, buyer, { title: '购买优惠券', fen: voucher.fen, detail: { voucher, receiver } })
  const { value, title } = voucher.definition
  return { txt: `${value}元${title}已放入${isGift ? '对方' : '您'}的券包`, response_data: { sn, price: fen } }
})
