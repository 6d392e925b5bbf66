/** The orders by which a member earns a share, and the platform's word on each. */
import { formatPrice } from '@/core/money'
import * as api from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { forMembers, paged } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { billed, courseOrder, type Sale } from '@server/world/courses/courseOrders'
import { townsfolksCourses } from '@server/world/courses/courses'
import { payShare, seedOrders } from '@server/world/orders/orders'
import { momentText } from '@server/world/orders/rows'
import { issueStateOf, refuseShare, type Share, shareIn } from '@server/world/orders/shares'
import { type Promotion, promotions } from '@server/world/promotion/promotionOrders'
import { cycle, daysAgo, SEEDS_FROM } from '@server/world/state'

const PAGE = '/pages/min/generalization/generalization'
const State = api.CommissionIssueState
examples({ [PAGE]: { as: '13800000002' }, '/pages/MyDistribution/record': { as: '13800000002' } })

const PROMOTER = 2
const FIRST_ORDER = SEEDS_FROM.promotion + 485
/** Sales of other teachers' courses, with shares that are paid out, refunded and turned down. */
seedOrders<Sale>(() => {
  const sold = townsfolksCourses()
  return [
    { member: 202, days: 2.3, status: 'paid' as const, paidOut: 1.5 },
    { member: 206, days: 5.1, status: 'refunded' as const },
    { member: 204, days: 8.4, status: 'paid' as const, refusedShares: ['promoter' as const] },
    { member: 202, days: 20.2, status: 'paid' as const, paidOut: 18 },
  ].map(({ paidOut, ...seed }, index) => {
    const course = cycle(sold, index + 5)
    const share: Share = { as: 'promoter', member: PROMOTER, fen: Math.floor(course.price / 10), at: daysAgo(paidOut ?? 0) }
    return {
      ...seed,
      ...billed(course),
      id: FIRST_ORDER + index,
      kind: courseOrder,
      fen: course.price,
      listFen: course.price,
      detail: { course, sharer: PROMOTER },
      ...(paidOut && { shares: [share] }),
    }
  })
})

const LOST: number[] = [State.rejected, State.refunded]
const stateOf = ({ order }: Promotion) => issueStateOf(order, 'promoter')

function rowOf(promotion: Promotion): api.PromotionOrderRow {
  const { order, fen, type } = promotion
  const is_issue = stateOf(promotion)
  return {
    sn: order.sn,
    type,
    nickname: memberById(order.member)!.nickname,
    is_issue,
    created_time: momentText(order.createdAt),
    dprice: formatPrice(LOST.includes(is_issue) ? 0 : fen),
    dcreated_time: is_issue === State.issued ? momentText(shareIn(order, 'promoter')!.at) : '',
  }
}

forMembers(api.promotionOrders, ({ type, ...paging }, member) => {
  const own = promotions().filter(({ promoter }) => promoter === member)
  const earned = own.filter(promotion => stateOf(promotion) === State.issued)
  const { count, data } = paged(
    own.filter(({ by }) => !Number(type) || same(by, type)),
    paging,
  )
  const shouyi = formatPrice(earned.reduce((sum, { order }) => sum + shareIn(order, 'promoter')!.fen, 0))
  return { count, data: data.map(rowOf), shouyi }
})

reviewed<Promotion>('promotion', {
  title: '推广收益',
  page: PAGE,
  waiting: () => promotions().filter(promotion => stateOf(promotion) === State.unreviewed),
  member: ({ promoter }) => promoter.id,
  facts: ({ order, fen }) => ({
    订单: `${order.sn} ${order.title}`,
    购买人: memberById(order.member)!.nickname,
    分成: formatPrice(fen),
  }),
  pass: ({ order, promoter, fen }) => payShare(order, 'promoter', promoter, fen, { title: '推广收益' }),
  reject: ({ order }) => refuseShare(order, 'promoter'),
})
