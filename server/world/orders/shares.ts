/** What others get of an order's money: its seller, and whoever has brought its buyer. Together never more than was paid. */
import { type Member, memberById } from '../account/members'
import { credit } from '../money/credit'
import { type Entry, spend } from '../money/wallet'
import { joinedAt, referrerOf } from '../promotion/referrals'
import { daysAgo } from '../state'
import type { ThroughShop } from '../stores/shops'
import { storeById } from '../stores/stores'
import type { Order } from './orders'

/** What somebody has got of an order: its seller, the owner of the shop through which it came, or who has brought its buyer. */
export interface Share {
  as: 'seller' | 'shop' | 'promoter'
  member: number
  fen: number
  /** Unix seconds. */
  at: number
}

const SELLERS_PERCENT = 80
const BRINGERS_PERCENT = 10

export const shareIn = ({ shares }: Order, as: Share['as']) => shares?.find(share => share.as === as)

/** Whoever buys or sells something has brought nobody to it. */
const isParty = (order: Order, id?: number) => id === order.member || id === order.kind.seller?.(order)

/** Whoever shared the link, else the buyer's referrer. */
export function promoterOf(order: Order) {
  const [how, buyer] = [order.kind.promoted?.(order), memberById(order.member)]
  if (!how || !buyer || !order.paidAt) return
  const linked = isParty(order, how.sharer) ? undefined : memberById(how.sharer)
  // What somebody bought before they were brought earns nobody anything.
  const member = linked ?? (order.paidAt >= joinedAt(buyer.id) ? referrerOf(buyer) : undefined)
  return member && !isParty(order, member.id) ? { ...how, member, linked: !!linked } : undefined
}

/**
 * The share of one who has brought the buyer: a tenth, or what the kind of order promises. Where all of them together would
 * get more than the seller leaves, they share that. `fen` is the whole, where renewals have added to the order's.
 */
export function shareOf(order: Order, as: 'shop' | 'store' | 'promoter', fen = order.fen) {
  const { shopId, storeId } = (order.detail ?? {}) as ThroughShop & { storeId?: number }
  const [store, promoter] = [storeById(storeId), promoterOf(order)]
  const percents = {
    shop: shopId && !isParty(order, shopId) ? BRINGERS_PERCENT : 0,
    store: store && store.ownerId !== order.member ? BRINGERS_PERCENT : 0,
    promoter: promoter ? (promoter.percent ?? BRINGERS_PERCENT) : 0,
  }
  const all = percents.shop + percents.store + percents.promoter
  const left = 100 - (order.kind.sellersPercent ?? SELLERS_PERCENT)
  return all && Math.floor((fen * percents[as] * Math.min(all, left)) / (all * 100))
}

/** It joins its owner's earnings, once. */
export function payShare(order: Order, as: Share['as'], { id }: Pick<Member, 'id'>, fen: number, entry: Entry) {
  if (order.status !== 'paid' || shareIn(order, as)) return
  order.shares = [...(order.shares ?? []), { as, member: id, fen, at: daysAgo(0) }]
  credit(memberById(id)!, fen, { ...entry, sn: order.sn })
}

/** `fen` is as for `shareOf`. */
export const paySeller = (order: Order, seller: Member, { fen = order.fen, ...entry }: Entry & { fen?: number }) =>
  payShare(order, 'seller', seller, Math.floor((fen * (order.kind.sellersPercent ?? SELLERS_PERCENT)) / 100), entry)

/** What others have got of a refunded order goes back as far as their earnings reach; the platform bears the rest. */
export function takeBack({ sn, title, shares = [] }: Order) {
  return shares.flatMap(({ member: id, fen }) => {
    const member = memberById(id)
    const due = Math.min(fen, member?.amount ?? 0)
    if (!member || !due) return []
    spend(member, 'amount', due, { title: `${title}退款扣回`, sn })
    return { member: id, fen: due }
  })
}
