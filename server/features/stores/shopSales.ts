/** What a member's own shop has brought: its sales with their shares, its customers and the calls to them. */
import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import { CommissionIssueState } from '@/features/promotion/referrals/api'
import * as api from '@/features/stores/personalShop/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { phoneOf } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { billed, courseOrder, type Sale } from '@server/world/courses/courseOrders'
import { townsfolksCourses } from '@server/world/courses/courses'
import { type Order, payShare, seedOrders } from '@server/world/orders/orders'
import { issueStateOf, refuseShare, shareOf } from '@server/world/orders/shares'
import { joinedAt } from '@server/world/promotion/referrals'
import { daysAgo, SEEDS_FROM } from '@server/world/state'
import { calls, customersOf, ofShop, salesOf, shops, type ThroughShop } from '@server/world/stores/shops'
import { momentText } from '@server/world/orders/rows'

const OWNER = 2
const as = '13800000002'
examples({
  '/pages/min/make/order': { as },
  '/pages/min/make/my_customer/my_customer': { as },
  '/pages/min/make/it_orders/it_orders': { query: { member_id: 203 }, as },
  '/pages/min/make/CallLog/CallLog': { query: { to_member_id: 203 }, as },
})

/** Sales of other teachers' courses, so that they don't show up among what the anchor and the counsellor have sold. */
seedOrders<Sale>(() => {
  const sold = townsfolksCourses()
  return (
    [
      { member: 203, days: 1.2, status: 'paid' },
      { member: 208, days: 3.4, status: 'paid' },
      { member: 203, days: 12.6, status: 'refunded' },
      { member: 211, days: 38, status: 'paid', issued: true },
    ] as const
  ).flatMap(({ issued, ...seed }: { issued?: true; member: number; days: number; status: 'paid' | 'refunded' }, index) => {
    const course = sold[index]
    if (!course) return []
    const fen = course.price
    return {
      ...seed,
      ...billed(course),
      id: SEEDS_FROM.stores + 320 + index,
      kind: courseOrder,
      fen,
      listFen: fen,
      detail: { course, shopId: OWNER },
      ...(issued && { shares: [{ as: 'shop', member: OWNER, fen: Math.floor(fen / 10), at: daysAgo(seed.days) }] }),
    }
  })
})

const stateOf = (order: Order) => issueStateOf(order, 'shop')
const LOST: number[] = [CommissionIssueState.rejected, CommissionIssueState.refunded]
const shopShareOf = (order: Order) => shareOf(order, 'shop')
const ownerOf = (order: Order) => (order.detail as ThroughShop).shopId!

reviewed<Order>('shopShare', {
  title: '商城收益',
  page: '/pages/min/make/order',
  waiting: () =>
    shops()
      .flatMap(({ ownerId }) => salesOf(ownerId))
      .filter(order => shopShareOf(order) && stateOf(order) === CommissionIssueState.unreviewed),
  member: ownerOf,
  facts: order => ({
    订单: `${order.sn} ${order.title}`,
    购买人: memberById(order.member)!.nickname,
    收益: formatPrice(shopShareOf(order)),
  }),
  pass: order => payShare(order, 'shop', memberById(ownerOf(order))!, shopShareOf(order), { title: '商城收益' }),
  reject: order => refuseShare(order, 'shop'),
})

forMembers(
  api.shopRevenue,
  ofShop((_, { ownerId }) => ({
    payprice: salesOf(ownerId)
      .filter(order => !LOST.includes(stateOf(order)))
      .reduce((sum, order) => sum + shopShareOf(order), 0),
  })),
)

forMembers(
  api.shopSales,
  ofShop((fields, { ownerId }) => {
    const { count, data } = paged(salesOf(ownerId), fields)
    return {
      count,
      data: data.map(order => {
        const { nickname, head_img } = memberById(order.member)!
        const fen = shopShareOf(order)
        return {
          nickname,
          head_img,
          payprice: fen && formatPrice(fen),
          uptime: momentText(order.paidAt),
          is_issue: fen ? stateOf(order) : '',
        }
      }),
    }
  }),
)

forMembers(
  api.shopCustomers,
  ofShop((fields, { ownerId }) => {
    const { count, data } = paged(customersOf(ownerId), fields)
    return {
      count,
      data: data.map(id => {
        const customer = memberById(id)!
        const { nickname, head_img } = customer
        return { member_id: id, nickname, head_img, mobile: phoneOf(customer), created_time: formatTime(joinedAt(id)) }
      }),
    }
  }),
)

forMembers(
  api.customerOrders,
  ofShop((fields, { ownerId }) => {
    const theirs = salesOf(ownerId).filter(({ member }) => same(member, fields.member_id))
    const { count, data } = paged(theirs, fields)
    return {
      count,
      data: data.map(order => ({
        sn: order.sn,
        type_name: order.title,
        nickname: memberById(order.member)!.nickname,
        toname: memberById(order.kind.seller?.(order))?.nickname ?? '平台',
        pay_time: momentText(order.paidAt),
      })),
    }
  }),
)

forMembers(
  api.recordCall,
  ofShop(({ to_member_id }, { ownerId }) => {
    const customerId = customersOf(ownerId).find(id => same(id, to_member_id))
    if (!customerId) return refuse('该用户不是您的客户')
    calls().unshift({ ownerId, customerId, at: daysAgo(0) })
  }),
)

forMembers(
  api.shopCalls,
  ofShop((fields, { ownerId }) => {
    const made = calls().filter(call => call.ownerId === ownerId && same(call.customerId, fields.to_member_id))
    const { count, data } = paged(made, fields)
    return {
      count,
      data: data.map(({ customerId, at }) => {
        const { nickname, head_img } = memberById(customerId)!
        return { head_img, nickname, call_name: memberById(ownerId)!.nickname, addtime: momentText(at) }
      }),
    }
  }),
)
