/**
 * What members earn by the orders of those whom they have brought: a share of each, for whoever shared the link, else for
 * the buyer's referrer. The platform looks at it first.
 */
import { PromotedBy } from '@/features/promotion/referrals/api'
import type { Member } from '../account/members'
import { type Order, orders } from '../orders/orders'
import { promoterOf, shareOf } from '../orders/shares'

export interface Promotion {
  id: number
  order: Order
  promoter: Member
  fen: number
  /** A `PromotedKind`. */
  type?: number
  /** A value of `PromotedBy`. */
  by: number
}

function promotionOf(order: Order): Promotion[] {
  const promoter = order.fen ? promoterOf(order) : undefined
  if (!promoter) return []
  const { member, linked, listener, type } = promoter
  const by = linked ? PromotedBy[listener ? 'listener' : 'seller'] : PromotedBy.anybody
  return [{ id: order.id, order, promoter: member, fen: shareOf(order, 'promoter'), type, by }]
}

/** The newest first. */
export const promotions = () =>
  [...orders().values()].flatMap(promotionOf).sort((a, b) => b.order.paidAt! - a.order.paidAt! || b.id - a.id)
