import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/memberships/miravel/api'
import { Kind } from '@/features/money/coupons/kinds'
import { CommissionIssueState } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { grantMiravel, miravelEndOf, YEAR } from '@server/world/memberships/memberships'
import { type OnOrder, withCoupon } from '@server/world/money/coupons'
import { credit } from '@server/world/money/credit'
import { createOrder, type OrderKind, paidOrdersOf, seedOrders, WALLET } from '@server/world/orders/orders'

/** Amounts are in fen. */
const PLANS = [
  { id: 1, title: '月会员', days: 30, price: 3900, commission: 1000 },
  { id: 2, title: '1年会员', days: YEAR, price: 19_900, commission: 3900 },
  { id: 3, title: '3年会员', days: 3 * YEAR, price: 49_900, commission: 9900 },
]

function memberInfo(viewer?: Member): api.MiravelMemberInfo {
  const end = viewer && miravelEndOf(viewer.id)
  return {
    isvip: Number(!!end),
    endtime: end ? `会员有效期至 ${formatTime(end)}` : '暂未开通Miravel会员',
    txt1: '邀请你加入Miravel会员',
    txt2: '好文章换上你的名片，让更多人认识你',
    txt3: '我在用Miravel经营自己的专业品牌，推荐给你',
  }
}

answer(api.miravelPlans, (_, viewer) => ({
  list: PLANS.map(({ id, title, price, days }) => ({ id, title, total_price: price, price: Math.round(price / days) })),
  iscoupons: 1,
  member_info: memberInfo(viewer),
}))

interface Bought extends OnOrder {
  plan: (typeof PLANS)[number]
  recommenderId?: number
}

const TITLE = '开通Miravel会员'

const miravelOrder: OrderKind<Bought> = {
  paid({ detail, sn }, buyer) {
    grantMiravel(buyer.id, detail.plan.days)
    const recommender = memberById(detail.recommenderId)
    if (recommender) credit(recommender, detail.plan.commission, { title: '会员推荐佣金', sn })
  },
  concerns: ({ detail }) => [{ member: detail.recommenderId ?? 0, page: WALLET, did: '通过您的推荐开通了Miravel会员' }],
}

forMembers(api.orderMiravel, ({ vip_id, from_id, coupons_id }, buyer) => {
  const plan = PLANS.find(({ id }) => same(id, vip_id))
  if (!plan) return refuse('请选择会员套餐')
  const due = withCoupon(buyer, coupons_id, { kind: Kind.membership, fen: plan.price })
  if (due instanceof Refusal) return due
  const recommenderId = same(from_id, buyer.id) || !isShown(from_id) ? undefined : memberById(from_id)?.id
  const { sn, fen } = createOrder(miravelOrder, buyer, {
    title: TITLE,
    listFen: plan.price,
    fen: due.fen,
    detail: { plan, recommenderId, couponId: due.coupon?.id },
  })
  return { sn, price: fen }
})

forMembers(api.commissions, (fields, member) => {
  const recommended = paidOrdersOf(miravelOrder).filter(order => order.detail.recommenderId === member.id)
  const rows = recommended.map(({ sn, member: buyerId, paidAt, detail: { plan } }) => ({
    sn,
    type: plan.title,
    nickname: memberById(buyerId)?.nickname,
    is_issue: CommissionIssueState.issued,
    pay_time: formatTime(paidAt, 'YYYY-MM-DD HH:MM'),
    price: plan.commission,
    dprice: formatPrice(plan.commission),
  }))
  const { count, data: list } = paged(rows, fields)
  return { count, list, prices: rows.reduce((sum, row) => sum + row.price, 0) }
})

seedOrders<Bought>(() =>
  [
    { id: 2311, member: 2, plan: PLANS[1]!, days: 155, recommenderId: 3 },
    { id: 2312, member: 3, plan: PLANS[2]!, days: 395 },
    { id: 2313, member: 101, plan: PLANS[0]!, days: 48, recommenderId: 2 },
    { id: 2314, member: 104, plan: PLANS[1]!, days: 380, recommenderId: 2 },
  ].map(({ plan, recommenderId, ...seed }) => ({
    ...seed,
    kind: miravelOrder,
    status: 'paid',
    title: TITLE,
    fen: plan.price,
    detail: { plan, recommenderId },
  })),
)

examples({
  '/pages/home/miravelMember/miravelMember': { query: { share_id: 2 }, visitors: true },
  '/pages/home/miravelMember/commission': { as: '13800000002' },
})
