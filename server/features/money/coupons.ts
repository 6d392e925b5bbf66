import { grantCoupons } from '@/core/api'
import * as api from '@/features/money/coupons/api'
import { Kind } from '@/features/money/coupons/kinds'
import { forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { accountsOf } from '@server/world/account/persons'
import { counsellorById } from '@server/world/counselling/counsellors'
import {
  awardOf,
  couponOf,
  couponRow,
  couponsOf,
  Def,
  type Definition,
  everGrantedTo,
  fits,
  grantCoupon,
  type HeldCoupon,
  voucherCode,
} from '@server/world/money/coupons'
import { claimableGift, wasOffered } from '@server/world/money/givenCoupons'
import { fetchCoupon } from '@server/world/promotion/gifts'
import { state } from '@server/world/state'

examples({ '/pages/new_counsel/consult/c-page': { query: { type: 1, price: 24_000, member_id: 2, is_coupon: 1 } } })

forMembers(api.myCoupons, ({ type, read, ...paging }, member) => {
  const wanted = couponsOf(member).filter(
    coupon => (!Number(type) || coupon.definition.kind === Number(type)) && !(read === '1' && coupon.announced),
  )
  const { count, data } = paged(wanted, paging)
  if (read === '1') for (const coupon of data) coupon.announced = true
  return { response_data: { count, iss: 1, ...awardOf(data) } }
})

forMembers(api.couponsForOrder, ({ type, price, from_id, is_coupon, ready_second, is_class, ...paging }, member) => {
  const order = {
    kind: Number(type),
    fen: Number(price),
    // Only requests for a talk send a length or a discount. A live has no seller here, so that no trial talk fits it.
    seller: Number(is_coupon) || Number(ready_second) ? Number(from_id) : undefined,
    isClass: is_class === '1',
  }
  const rank = (coupon: HeldCoupon) => (!fits(coupon, order) ? 2 : Number(coupon.definition.kind !== Kind.trial))
  const usableFirst = couponsOf(member).sort((a, b) => rank(a) - rank(b))
  const { count, data } = paged(usableFirst, paging)
  const usable = data.filter(coupon => fits(coupon, order)).map(couponRow)
  return {
    response_data: {
      count,
      tiyan: usable.filter(row => row.type === Kind.trial),
      keyong: usable.filter(row => row.type !== Kind.trial),
      bukeyong: data.filter(coupon => !fits(coupon, order)).map(couponRow),
    },
  }
})

const EXPLANATION = [{ txt: '报名线下课程时，在“优惠券”中选择即可抵扣。' }, { txt: '也可以把编码发给推荐人，由推荐人为您登记。' }]

forMembers(api.voucherPrompt, ({ id, type }, member) => {
  const coupon = couponOf(member, id)
  if (coupon?.definition.kind !== Kind.voucher) return refuse('代金券不存在或已失效')
  // This one reply carries a list where every other has a text.
  return { msg: type === '3' ? (EXPLANATION as never) : `我的代金券编码：${voucherCode(coupon)}` }
})

/** A gift from a chat goes to who claims it first. A counsellor who gives coupons offers one trial to each member. */
forMembers(api.claimCoupon, ({ id, from_id }, member) => {
  if (wasOffered(member, id, from_id)) {
    const gift = claimableGift(member, id, from_id)
    return gift instanceof Refusal ? gift : fetchCoupon(gift, gift.owner, member)
  }
  const giver = counsellorById(from_id)
  if (!giver?.givesCoupons || giver.id === member.id || Number(id) !== Def.trial.id) return refuse('该优惠券不可领取')
  if (everGrantedTo(member, Def.trial).some(({ issuer }) => issuer === giver.id)) return refuse('您已领取过该优惠券')
  fetchCoupon(Object.assign(grantCoupon(member, Def.trial, true), { issuer: giver.id }), giver.id, member)
})

const rewards = { 1: Def.welcome, 2: Def.invitation, 4: Def.sharing }
/** Each person earns each reward once, for themselves or for their inviter. */
const earned = state(() => new Set<string>())
const hasEarned = (member: Member, { id }: Definition) => accountsOf(member).some(account => earned().has(`${account} ${id}`))

forMembers(grantCoupons, ({ mode, member_id }, member) => {
  const reward = rewards[Number(mode) as keyof typeof rewards]
  const inviter = memberById(member_id)
  const receiver = mode === '2' ? inviter !== member && inviter : member
  if (!reward || !receiver || hasEarned(member, reward)) return refuse('暂无可领取的优惠券')
  earned().add(`${member.id} ${reward.id}`)
  // The welcome coupon gets no award popup, which would come between the first order and its talk.
  grantCoupon(receiver, reward, reward === Def.welcome)
})
