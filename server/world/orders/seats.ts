/** The orders for a place in something: a live class, the points club. */
import type { LiveProduct } from '../live/lives'
import { type Member, memberById } from '../account/members'
import { type OrderKind, paidOrdersOf, paySeller } from './orders'

export const liveTicket: OrderKind<LiveProduct> = {
  obstacle: ({ detail }, buyer) => whyNoTicket(detail, buyer),
  paid: order => paySeller(order, memberById(order.detail.anchorId)!, { title: '直播门票收益' }),
}

const holdsTicket = (member: Member, product: LiveProduct) =>
  paidOrdersOf(liveTicket).some(order => order.member === member.id && order.detail === product)

export function whyNoTicket(product: LiveProduct, buyer: Member): string | undefined {
  if (product.anchorId === buyer.id) return '不能购买自己的直播'
  return holdsTicket(buyer, product) ? '您已购买该直播' : undefined
}

/** It is bought once, and brings its points with it. */
export const POINTS_MEMBERSHIP = { id: 1, title: '积分会员', fen: 1990, points: 200 }

export const pointsMembership: OrderKind<undefined> = {
  obstacle: (_, buyer) => whyNoPointsMembership(buyer),
  paid: (_, buyer) => void (buyer.integral += POINTS_MEMBERSHIP.points),
}

export const whyNoPointsMembership = (member: Member): string | undefined =>
  paidOrdersOf(pointsMembership).some(order => order.member === member.id) ? '您已是积分会员' : undefined
