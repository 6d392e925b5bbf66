/** Grades as gifts: bought by one member, claimed by another. */
import * as api from '@/features/memberships/gifts/api'
import { giftQuote, orderGifts } from '@/features/memberships/grades/api'
import { Kind } from '@/features/money/coupons/kinds'
import { PayType } from '@/features/money/payment/payTypes'
import { same } from '@/platform/basics'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { type Grade, gradeById, grantGrade, isBeneath, soldGrade, YEAR } from '@server/world/memberships/memberships'
import { type OnOrder, withCoupon } from '@server/world/money/coupons'
import { createOrder, nobody, type OrderKind, settle } from '@server/world/orders/orders'
import { addStock, waitingGrades } from '@server/world/promotion/gifts'
import { daysAgo } from '@server/world/state'
import { shopIdOf, type ThroughShop } from '@server/world/stores/shops'

const NO_GRADE = refuse('会员等级不存在')
const NO_GIFT = '礼物不存在或已被领取'

answer(giftQuote, ({ grade_id }) => {
  const grade = soldGrade(grade_id)
  return grade ? { title: grade.title, price: grade.yearPrice, iscoupons: 1, is_coupon: 1 } : NO_GRADE
})

const giftsOrder: OrderKind<OnOrder & ThroughShop & { grade: Grade; count: number }> = {
  paid: ({ detail }, buyer) => void addStock({ owner: buyer.id, grade: detail.grade, copies: detail.count }),
  concerns: nobody,
}

forMembers(orderGifts, ({ grade_id, number, coupons_id, small_shop_id }, buyer) => {
  const grade = soldGrade(grade_id)
  const count = Number(number)
  if (!grade) return NO_GRADE
  if (!Number.isInteger(count) || count < 1 || count > 12) return refuse('购买数量不正确')
  const listFen = grade.yearPrice * count
  const due = withCoupon(buyer, coupons_id, { kind: Kind.membership, fen: listFen })
  if (due instanceof Refusal) return due
  const { sn, fen } = createOrder(giftsOrder, buyer, {
    title: `赠送${grade.title}`,
    listFen,
    fen: due.fen,
    detail: { grade, count, couponId: due.coupon?.id, shopId: shopIdOf(small_shop_id) },
  })
  return { data: { sn, price: fen } }
})

forMembers(api.giftOptions, ({ grade_id }) => {
  const grade = gradeById(grade_id)
  if (!grade) return NO_GRADE
  const option = {
    txt1: grade.activation / 100,
    txt2: grade.yearPrice / 100,
    txt3: `${grade.title}，有效期一年`,
    txt4: '好友赠送',
  }
  return { data: [option], ispay: Number(grade.activation > 0) }
})

const waitingGift = (receiver: Member, record_id: string) => waitingGrades(receiver.id).find(({ id }) => same(id, record_id))

function whyUnclaimable(receiver: Member, record_id: string) {
  const gift = waitingGift(receiver, record_id)
  if (!gift) return NO_GIFT
  return isBeneath(gift.grade, receiver.id) ? '您已是更高等级的会员，到期后可领取' : undefined
}

const claim: OrderKind<{ record_id: string; grade: Grade; giver: number }> = {
  obstacle: ({ detail }, receiver) => whyUnclaimable(receiver, detail.record_id),
  paid({ detail }, receiver) {
    waitingGift(receiver, detail.record_id)!.handover.claimed = daysAgo(0)
    grantGrade(receiver.id, detail.grade, YEAR)
  },
  concerns: ({ detail }) => [
    {
      member: detail.giver,
      page: '/pages/min/poster/courseGifts/courseGifts?istype=2',
      did: `领取了您赠送的${detail.grade.title}`,
      // What was given before a block still arrives.
      moneyOnly: true,
    },
  ],
}

forMembers(api.claimGift, ({ record_id }, receiver) => {
  const obstacle = whyUnclaimable(receiver, record_id)
  if (obstacle) return refuse(obstacle)
  const { grade, giver } = waitingGift(receiver, record_id)!
  const order = createOrder(claim, receiver, {
    title: `激活${grade.title}`,
    fen: grade.activation,
    detail: { record_id, grade, giver },
  })
  if (!order.fen) settle(order, PayType.coins)
  return { data: { sn: order.sn, total_price: order.fen } }
})

examples({ '/pages/min/zs-vip/zs-vip': { query: { grade_id: 5, title: '畅学会员', record_id: 2 }, as: '13800000208' } })
