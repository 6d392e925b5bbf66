import { formatPrice } from '@/core/money'
import { isMobile } from '@/core/text'
import { initDate } from '@/core/time'
import * as api from '@/features/money/couponShop/api'
import { PromotedKind } from '@/features/promotion/referrals/api'
import { answer, forMembers, paged, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { enrol } from '@server/world/account/logins'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import {
  awardOf,
  COUPON_SALES,
  type CouponSale,
  type Definition,
  everGrantedTo,
  grantCoupon,
  thresholdText,
} from '@server/world/money/coupons'
import { createOrder, type OrderKind } from '@server/world/orders/orders'
import { DAY } from '@server/world/state'

const hasTaken = (member: Member, definition: Definition) => everGrantedTo(member, definition).length > 0

const saleRow = ({ definition, fen, asksReferrer }: CouponSale, viewer?: Member): api.CouponSaleItem => ({
  id: definition.id,
  coupon_id: definition.id,
  type: definition.kind,
  name: definition.label,
  title: fen ? `${Number(formatPrice(fen))}元购${definition.title}` : definition.title,
  time: `到账后${definition.days}天内有效`,
  worth: definition.value,
  worth_txt: thresholdText(definition),
  use_price: definition.threshold,
  price: fen / 100,
  price_new: fen,
  voucher_benefits: definition.benefits,
  mobile_back: asksReferrer ? 1 : 0,
  is_receive: Number(!fen && !!viewer && hasTaken(viewer, definition)),
})

answer(api.couponsOnSale, (paging, viewer) => ({
  ...paged(
    COUPON_SALES.map(sale => saleRow(sale, viewer)),
    paging,
  ),
  title: '领券中心',
  thumb: banner(2, '暖心领券季', '照顾自己，从一张券开始'),
  time: initDate() / 1000 + 4 * DAY,
  tt: { txt1: '咨询、课程优惠券限时领', txt2: '送你一份好心情' },
  ttt: [
    '1. 优惠券到账后可在“券包”中查看。',
    '2. 每笔订单限用一张，不找零、不兑现。',
    '3. 免费券每人限领一张；赠券直接放入对方券包。',
  ].join('\n'),
}))

answer(api.invitationGreeting, ({ from_id }, member) => {
  const inviter = memberById(from_id)
  if (!inviter || inviter === member) return refuse('没有邀请')
})

/** Coupons can be bought for a number that nobody has registered: the payment registers it. */
const couponOrder: OrderKind<{ definition: Definition; mobile: string; receiver?: Member }> = {
  paid({ detail }, buyer) {
    detail.receiver ??= memberByMobile(detail.mobile) ?? register(detail.mobile)
    grantCoupon(detail.receiver, detail.definition, detail.receiver === buyer)
  },
  concerns: ({ detail: { definition, receiver } }) => [
    { member: receiver?.id ?? 0, page: '/pages/min/roll_package/index', did: `送给您一张“${definition.title}”` },
  ],
  promoted: () => ({ type: PromotedKind.coupon }),
}

const register = (mobile: string) => enrol({ mobile, nickname: `用户${mobile.slice(-4)}` })

function order({ id, buy_type, seek_mobile, is }: Sent<api.CouponOrder & { is: number }>, buyer: Member) {
  const sale = COUPON_SALES.find(({ definition }) => definition.id === Number(id))
  const isGift = buy_type === '2'
  if (!sale) return refuse('该优惠券已下架')
  if (isGift && !sale.fen) return refuse('免费券仅限本人领取')
  if (isGift && !isMobile(seek_mobile)) return refuse('请输入正确的手机号')

  const receiver = isGift ? memberByMobile(seek_mobile) : buyer
  if (!receiver && is !== '1') return refuse('该手机号还没有注册，是否为对方注册并赠送？', api.OrderCode.unregistered)

  const { definition, fen } = sale
  if (fen) {
    const detail = { definition, receiver, mobile: seek_mobile }
    return { price: fen, sn: createOrder(couponOrder, buyer, { title: '购买优惠券', fen, detail }).sn }
  }
  if (hasTaken(buyer, definition)) return refuse('每人限领一张')
  return { code: api.OrderCode.granted, ...awardOf([grantCoupon(buyer, definition, true)]) }
}

forMembers(api.orderCoupon, order)
forMembers(api.registerAndOrder, order)

examples({ '/pages/min/roll_package/hud': { query: { from_member_id: 2 }, visitors: true } })
