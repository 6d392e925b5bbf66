/** What others get of an order's money: its seller, and whoever has brought its buyer. Together never more than was paid. */
import { CommissionIssueState as State } from '@/features/promotion/referrals/api'
import { refreshScreensOf } from '../../messaging/pushes'
import { type Member, memberById } from '../account/members'
import { credit, reclaim } from '../money/credit'
import type { Entry } from '../money/wallet'
import { joinedAt, referrerOf } from '../promotion/referrals'
import { daysAgo, nextId } from '../state'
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
  /** How much of `fen` they have got already, where it is earned bit by bit. */
  paid?: number
  /** How much of it a refund has taken back. */
  takenBack?: number
  /** The coming entry in its owner's bill: they see it, but can't spend the money while the order can still be called off. */
  waiting?: Entry & { id: number }
}

const SELLERS_PERCENT = 80
const BRINGERS_PERCENT = 10

export const shareIn = ({ shares }: Order, as: Share['as']) => shares?.find(share => share.as === as)

/** Its buyer can still call it off, and gets everything back. */
export const isRevocable = (order: Order) => !!(order.kind.isRevocable ?? order.kind.isOwed)?.(order)

/** Who buys or sells something earns nothing for bringing the buyer. */
const isParty = (order: Order, id?: number) => id === order.member || id === order.kind.seller?.(order)

/** Whoever shared the link, else the buyer's referrer. */
export function promoterOf(order: Order) {
  const [how, buyer] = [order.kind.promoted?.(order), memberById(order.member)]
  if (!how || !buyer || !order.paidAt) return
  const linked = isParty(order, how.sharer) ? undefined : memberById(how.sharer)
  // What somebody bought before they had a referrer earns that referrer nothing.
  const member = linked ?? (order.paidAt >= joinedAt(buyer.id) ? referrerOf(buyer) : undefined)
  return member && !member.gone && !isParty(order, member.id) ? { ...how, member, linked: !!linked } : undefined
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

/** What of a share can't be called off any more, from 0 to 1. */
const earnedPart = (order: Order) => (isRevocable(order) ? (order.kind.earned?.(order) ?? 0) : 1)

/** Into its owner's earnings. Gives what was due, in fen. */
export function payOut(order: Order, share: Share) {
  const { member, fen, waiting, paid = 0 } = share
  const part = earnedPart(order)
  const due = Math.floor(fen * part) - paid
  if (due) Object.assign(share, { paid: paid + due, at: daysAgo(0) })
  if (part === 1) share.waiting = undefined
  if (waiting) credit(memberById(member)!, due, waiting)
  return due
}

/** Gives somebody their share, only once: immediately, or as soon as the order can't be called off any more. */
export function payShare(order: Order, as: Share['as'], { id }: Pick<Member, 'id'>, fen: number, entry: Entry) {
  if (order.status !== 'paid' || shareIn(order, as)) return
  const share: Share = { as, member: id, fen, at: daysAgo(0), waiting: { ...entry, id: nextId(), sn: order.sn } }
  order.shares = [...(order.shares ?? []), share]
  if (!payOut(order, share)) refreshScreensOf(id)
}

/** Notes that the platform has turned down the share of whoever has brought the buyer. */
export const refuseShare = (order: Order, as: Share['as']) => void (order.refusedShares ??= []).push(as)

export function issueStateOf(order: Order, as: Share['as']) {
  if (order.status === 'refunded') return State.refunded
  const share = shareIn(order, as)
  if (share) return share.waiting ? State.due : State.issued
  return order.refusedShares?.includes(as) ? State.rejected : State.unreviewed
}

/** `fen` is as for `shareOf`. */
export const paySeller = (order: Order, seller: Member, { fen = order.fen, ...entry }: Entry & { fen?: number }) =>
  payShare(order, 'seller', seller, Math.floor((fen * (order.kind.sellersPercent ?? SELLERS_PERCENT)) / 100), entry)

/** What others have got of a refunded order, or a part of it, goes back as far as their earnings reach; the platform bears the rest. */
export function takeBack({ sn, title, shares = [] }: Order, part = 1) {
  return shares.flatMap(share => {
    const { member: id, fen, waiting, paid = waiting ? 0 : fen } = share
    const left = fen - Math.round(fen * part)
    if (part < 1) Object.assign(share, { fen: left, paid: Math.min(paid, left) })
    if (waiting) refreshScreensOf(id)
    const member = memberById(id)
    const due = Math.min(Math.max(0, paid - left), member?.amount ?? 0)
    if (!member || !due) return []
    share.takenBack = (share.takenBack ?? 0) + due
    reclaim(member, due, { title: `${title}退款扣回`, sn })
    return { member: id, fen: due }
  })
}
