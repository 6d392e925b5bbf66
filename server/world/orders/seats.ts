/** The orders for a place in something: a live class, the points club. */
import type { Appointment, LiveProduct } from '../live/lives'
import { whyApart } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import type { OnOrder } from '../money/coupons'
import { movePoints } from '../points/ledger'
import { changed, createOrder, nobody, type OrderKind, orders, paidOrdersOf, paySeller, refund, WALLET } from './orders'

export interface LiveTicket extends OnOrder {
  live: LiveProduct | Appointment
  anchorId: number
  /** The phone of whoever has recommended it. */
  referrer?: string
  /** The name and the region that a room's cart asks for. */
  holder?: Record<'name' | 'province_id' | 'city_id' | 'area_id', string>
  /** It was claimed out of a pack, not bought. */
  pass?: { pack: number; number: string }
}

export const liveTicket: OrderKind<LiveTicket> = {
  isOwed: ({ detail: { live } }) => !('running' in live) && !live.show?.endedAt,
  obstacle: ({ detail }, buyer) => whyNoTicket(detail, buyer),
  hears({ detail }, { name = '', province_id = '', city_id = '', area_id = '' }) {
    if (name) detail.holder = { name, province_id, city_id, area_id }
  },
  paid(order, buyer) {
    const { live, anchorId } = order.detail
    paySeller(order, memberById(anchorId)!, { title: '直播门票收益' })
    if ('show' in live) live.show?.ticketHolders.add(buyer.id)
  },
  // For a claimed ticket, `claim` tells the owner of the pack.
  concerns: ({ detail: { live, anchorId, pass } }) =>
    pass ? [] : [{ member: anchorId, page: WALLET, did: `购买了直播“${live.title}”的门票` }],
  page: ({ detail }) => (detail.pass ? '/pages/min/chenh/chenh' : '/pages/min/Organizer/order_m/order_m?istype=5'),
}

const ticketsFor = (live: LiveTicket['live']) => paidOrdersOf(liveTicket).filter(order => order.detail.live === live)

export const holdsTicket = (member: Member | undefined, live: LiveTicket['live']) =>
  ticketsFor(live).some(order => order.member === member?.id)

function whyNoTicket({ live, anchorId }: LiveTicket, buyer: Member): string | undefined {
  if (anchorId === buyer.id) return '不能购买自己的直播'
  if (holdsTicket(buyer, live)) return '您已购买该直播'
  const show = 'show' in live ? live.show : undefined
  if (show?.endedAt) return '直播已结束'
  return show?.deserted ? '主播暂时离开，请稍后再试' : whyApart(buyer.id, anchorId)
}

export const newTicket = (detail: LiveTicket, buyer: Member, fen: number) =>
  createOrder(liveTicket, buyer, { title: '购买直播门票', fen, detail })

/** Gives the refusal as a text. `fen` is what a coupon has left of the price. */
export const orderTicket = (detail: LiveTicket, buyer: Member, fen = detail.live.price ?? 0) =>
  whyNoTicket(detail, buyer) ?? newTicket(detail, buyer, fen)

export const ticketHolders = (live: LiveTicket['live']) => ticketsFor(live).map(({ member }) => member)

/** For a live that won't take place: also cancels the unpaid orders, so that nobody can pay for it any more. */
export function refundTickets(live: LiveTicket['live']) {
  for (const order of orders().values())
    if (order.kind === liveTicket && order.status === 'unpaid' && (order.detail as LiveTicket).live === live)
      order.status = 'cancelled'
  for (const order of ticketsFor(live)) {
    refund(order)
    changed(order, { buyer: `直播“${live.title}”已取消${order.fen ? '，票款已退回' : ''}。` })
  }
}

/** It is bought once, and brings its points with it. */
export const POINTS_MEMBERSHIP = { id: 1, title: '积分会员', fen: 1990, points: 200 }

export const pointsMembership: OrderKind<undefined> = {
  obstacle: (_, buyer) => whyNoPointsMembership(buyer),
  paid: (_, buyer) => void movePoints(buyer, POINTS_MEMBERSHIP.points, POINTS_MEMBERSHIP.title),
  concerns: nobody,
}

export const whyNoPointsMembership = (member: Member): string | undefined =>
  paidOrdersOf(pointsMembership).some(order => order.member === member.id) ? '您已是积分会员' : undefined
