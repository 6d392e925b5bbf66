import { formatPrice } from '@/core/money'
import { PayType } from '@/features/money/payment/payTypes'
import type { OrderRecord } from '@/features/orders/records/api'
import type { OrderType, Side } from '@/features/orders/records/codes'
import { refuse } from '../../frame'
import { pushTo, refreshScreensOf } from '../../messaging/pushes'
import { type Member, memberById } from '../account/members'
import { inboxOf, tellMember } from '../chat/notices'
import { daysAgo, nextId, state } from '../state'
import { addBill, type Entry, receive, spend } from '../money/wallet'
import type { ThroughShop } from '../stores/shops'

/** What one kind of order does about being paid. `Detail` is whatever the kind needs to remember. */
export interface OrderKind<Detail = unknown> {
  /** Runs once, when the money has arrived. What it gives joins the reply of a balance payment. */
  paid(order: Order<Detail>, buyer: Member): object | void
  /** Why the order can't be paid any more: sold out, slot taken, coupon spent. */
  obstacle?(order: Order<Detail>, buyer: Member): string | undefined
  /** What a payment's request says besides the payment. */
  hears?(order: Order<Detail>, said: Record<string, string>): void
  /** Runs once, when the money has gone back. */
  refunded?(order: Order<Detail>, buyer: Member): void
  /** With it the kind's orders stand in the lists of both parties. */
  listing?: Listing<Detail>
  /** It buys coins: no purse can pay it, and the hook writes its bill. */
  topUp?: boolean
  /** Where a coupon has left nothing to pay, no PIN is asked for. */
  freeWithoutPin?: boolean
  /** With it, whoever has brought the buyer earns a share. */
  promoted?(order: Order<Detail>): Promoted
}

export interface Promoted {
  /** A `PromotedKind`, where the order is of one. */
  type?: number
  /** The id of whoever shared the link through which the buyer came. */
  sharer?: number
  /** They did so as a listener. */
  listener?: boolean
  /** The consultation hasn't taken place yet: nobody is paid for it. */
  pending?: boolean
  percent?: number
}

/** What somebody has got of an order: its seller, the owner of the shop through which it came, or who has brought its buyer. */
export interface Share {
  as: 'seller' | 'shop' | 'promoter'
  member: number
  fen: number
  /** Unix seconds. */
  at: number
}

export interface Listing<Detail> {
  /** A kind that sells several things says it for each order. */
  as: OrderType | { of(order: Order<Detail>): OrderType }
  seller(order: Order<Detail>): number
  /** What it adds to the fields that every row has, or says otherwise. */
  row(order: Order<Detail>, side: Side): Partial<OrderRecord>
}

export interface Order<Detail = unknown> {
  id: number
  sn: string
  kind: OrderKind<Detail>
  member: number
  /** Stands on the bill. */
  title: string
  fen: number
  /** Before savings, where there are any. */
  listFen?: number
  detail: Detail
  bill?: Pick<Entry, 'kind' | 'description' | 'remarks'>
  status: 'unpaid' | 'paid' | 'cancelled' | 'refunded'
  /** Unix seconds. */
  createdAt: number
  paidAt?: number
  payType?: number
  refundedAt?: number
  /** Why its price holds no longer. */
  lapsed?(): string | undefined
  /** Its buyer has taken it off their list. */
  deleted?: true
  /** One for each role. */
  shares?: Share[]
}

type Purchase<Detail> = Pick<Order<Detail>, 'title' | 'fen' | 'listFen' | 'detail' | 'bill'>
type Seed<Detail> = Purchase<Detail> &
  Pick<Order<Detail>, 'kind' | 'member' | 'status'> &
  Partial<Order<Detail>> & { days: number }

const FIRST_SEEDED_ID = 2000
export const numberOf = (id: number) => `Q${2_026_000_000 + id}`
const seeds: (() => Seed<unknown>[])[] = []

/** Orders that every start begins with, made `days` ago; call it when your file loads. No hook runs and no money moves. */
export const seedOrders = <Detail>(rows: () => Seed<Detail>[]) => void seeds.push(rows)

function seeded({ days, ...seed }: Seed<unknown>, index: number): Order {
  const { id = FIRST_SEEDED_ID + index, status } = seed
  const payment = status === 'paid' || status === 'refunded' ? { paidAt: daysAgo(days), payType: PayType.coins } : {}
  return { id, sn: numberOf(id), createdAt: daysAgo(days), ...payment, ...seed }
}

/** Every order of every kind, by `sn`. */
export const orders = state(() => {
  const all = seeds.flatMap(rows => rows()).map(seeded)
  return new Map(all.map(order => [order.sn, order]))
})

export function createOrder<Detail>(kind: OrderKind<Detail>, buyer: Member, what: Purchase<Detail>) {
  const id = nextId()
  const sn = numberOf(id)
  const order: Order<Detail> = { ...what, id, sn, kind, member: buyer.id, status: 'unpaid', createdAt: daysAgo(0) }
  orders().set(sn, order)
  return order
}

/** Nobody finds the order of somebody else. */
export function orderOf(member: Member, sn: string) {
  const order = orders().get(sn)
  return order?.member === member.id ? order : undefined
}

/** The last one paid comes first. */
export const paidOrdersOf = <Detail>(kind: OrderKind<Detail>) =>
  [...orders().values()]
    .filter((order): order is Order<Detail> => order.kind === kind && order.status === 'paid')
    .sort((a, b) => b.paidAt! - a.paidAt! || b.id - a.id)

const buyerOf = (order: Order) => memberById(order.member)!

export function whyUnpayable(order: Order) {
  if (order.status === 'paid') return refuse('订单已支付，请勿重复支付')
  const obstacle = order.status === 'unpaid' ? (order.kind.obstacle?.(order, buyerOf(order)) ?? order.lapsed?.()) : '订单已取消'
  return obstacle ? refuse(obstacle) : undefined
}

/** The one way in which an order becomes paid. The caller has checked the PIN, the SMS code or the provider's word. */
export function settle(order: Order, payType: number) {
  const refusal = whyUnpayable(order) ?? takeMoney(order, payType)
  if (refusal) return refusal
  return { msg: '支付成功', ...markPaid(order, payType) }
}

/** Without money moving: also for what costs nothing, or what another order has paid for. */
export function markPaid(order: Order, payType: number | undefined = PayType.coins) {
  Object.assign(order, { status: 'paid', payType, paidAt: daysAgo(0) })
  const { shopId } = (order.detail ?? {}) as ThroughShop
  if (shopId && shopId !== order.member)
    pushTo(shopId, { content: '您的商城有一笔新的销售订单。', payload: { pages: '/pages/min/make/order' } })
  const said = order.kind.paid(order, buyerOf(order))
  refreshSeller(order)
  return said
}

function refreshSeller(order: Order) {
  const seller = order.kind.listing?.seller(order)
  if (seller && seller !== order.member) refreshScreensOf(seller)
}

const purseOf = (payType?: number) => (payType === PayType.coins ? 'coins' : payType === PayType.earnings ? 'amount' : undefined)

function takeMoney(order: Order, payType: number) {
  const purse = purseOf(payType)
  if (order.kind.topUp) return purse && refuse('充值不能使用余额支付')
  const entry = { ...order.bill, title: order.title, sn: order.sn, listFen: order.listFen, payType }
  if (purse) return spend(buyerOf(order), purse, order.fen, entry)
  addBill(buyerOf(order), 'out', order.fen, entry)
}

/** A paid order's money goes back the way it came, once. `fen` is the whole, where renewals have added to the order's. */
export function refund(order: Order, fen = order.fen) {
  if (order.status !== 'paid') return
  Object.assign(order, { status: 'refunded', refundedAt: daysAgo(0) })
  const { sn, payType = PayType.coins } = order
  const entry = { title: `${order.title}退款`, sn, payType }
  const purse = purseOf(payType)
  if (fen && purse) receive(buyerOf(order), purse, fen, entry)
  else if (fen) addBill(buyerOf(order), 'in', fen, entry)
  takeBack(order)
  order.kind.refunded?.(order, buyerOf(order))
  refreshSeller(order)
}

/** What others have got of it goes back as far as their earnings reach; the platform bears the rest. */
function takeBack({ sn, title, shares = [] }: Order) {
  for (const share of shares) {
    const member = memberById(share.member)
    const due = Math.min(share.fen, member?.amount ?? 0)
    if (!member || !due) continue
    spend(member, 'amount', due, { title: `${title}退款扣回`, sn })
    tellMember(member.id, { title: '退款通知', text: `订单“${title}”已退款，您的收益退回${formatPrice(due)}元。` })
  }
}

export const shareIn = ({ shares }: Order, as: Share['as']) => shares?.find(share => share.as === as)

/** A share of a paid order joins its owner's earnings, once. */
export function payShare(order: Order, as: Share['as'], { id }: Pick<Member, 'id'>, fen: number, entry: Entry) {
  if (order.status !== 'paid' || shareIn(order, as)) return
  order.shares = [...(order.shares ?? []), { as, member: id, fen, at: daysAgo(0) }]
  if (!fen) return
  receive(memberById(id)!, 'amount', fen, { ...entry, sn: order.sn })
  inboxOf(id).money.push({ title: entry.title, amount: fen })
  refreshScreensOf(id)
}

/** `fen` is as for `refund`. */
export const paySeller = (order: Order, seller: Member, { fen = order.fen, ...entry }: Entry & { fen?: number }, percent = 80) =>
  payShare(order, 'seller', seller, Math.floor((fen * percent) / 100), entry)
