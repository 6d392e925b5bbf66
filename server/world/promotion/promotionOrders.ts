/**
 * What members earn by the orders of those whom they have brought: a share of each, for whoever shared the link, else for
 * the buyer's referrer. The platform looks at it first, and then pays it out.
 */
import { formatPrice } from '@/core/money'
import { CommissionIssueState, PromotedBy } from '@/features/promotion/referrals/api'
import { beforeAnswering } from '../../frame'
import type { Member } from '../account/members'
import { tellMember } from '../chat/notices'
import { type Order, orders, payShare, shareIn } from '../orders/orders'
import { promoterOf, shareOf } from '../orders/shares'
import { SEEDS_FROM, state } from '../state'

/** Of the seeded ones. The platform has refused the third. */
export const FIRST_ORDER = SEEDS_FROM.promotion + 485
const REFUSED = FIRST_ORDER + 2

export interface Promotion {
  id: number
  order: Order
  promoter: Member
  fen: number
  /** A `PromotedKind`. */
  type?: number
  /** A value of `PromotedBy`. */
  by: number
  pending?: boolean
}

function promotionOf(order: Order): Promotion[] {
  const promoter = order.fen ? promoterOf(order) : undefined
  if (!promoter) return []
  const { member, linked, listener, type, pending } = promoter
  const by = linked ? PromotedBy[listener ? 'listener' : 'seller'] : PromotedBy.anybody
  return [{ id: order.id, order, promoter: member, fen: shareOf(order, 'promoter'), type, by, pending }]
}

/** The newest first. */
export const promotions = () =>
  [...orders().values()].flatMap(promotionOf).sort((a, b) => b.order.paidAt! - a.order.paidAt! || b.id - a.id)

/** What the platform has said, by the order's id. */
export const verdicts = state(() => new Map<number, 'passed' | 'rejected'>([[REFUSED, 'rejected']]))

export function issueStateOf({ order }: Promotion) {
  if (order.status === 'refunded') return CommissionIssueState.refunded
  if (shareIn(order, 'promoter')) return CommissionIssueState.issued
  const verdict = verdicts().get(order.id)
  return CommissionIssueState[verdict === 'passed' ? 'due' : (verdict ?? 'unreviewed')]
}

beforeAnswering(() => {
  if (![...verdicts().values()].includes('passed')) return
  for (const { order, promoter, fen, pending } of promotions()) {
    if (pending || verdicts().get(order.id) !== 'passed') continue
    payShare(order, 'promoter', promoter, fen, { title: '推广收益' })
    verdicts().delete(order.id)
    // A refund may have come first.
    if (!shareIn(order, 'promoter')) continue
    const text = `您的推广收益${formatPrice(fen)}元已到账。`
    tellMember(promoter.id, { title: '推广收益', text }, '/pages/min/generalization/generalization')
  }
})
