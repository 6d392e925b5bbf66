import { formatPrice } from '@/core/money'
import { PayType } from '@/features/money/payment/payTypes'
import type { OrderRecord } from '@/features/orders/records/api'
import type { OrderType, Side } from '@/features/orders/records/codes'
import type { PushNotice } from '@/platform/push'
import { actor, beforeAnswering, Refusal, refuse } from '../../frame'
import { refreshScreensOf } from '../../messaging/pushes'
import { whyApart } from '../account/blocks'
import { whenGone } from '../account/departures'
import { type Member, memberById } from '../account/members'
import { tellParty } from '../chat/notices'
import { couponObstacle, returnCoupon, spendCoupon } from '../money/coupons'
import { daysAgo, nextId, state } from '../state'
import { addBill, type Entry, receive, spend } from '../money/wallet'
import type { ThroughShop } from '../stores/shops'
import { type Share, takeBack } from './shares'

export { payShare, paySeller, type Share, shareIn } from './shares'

export const NO_ORDER = refuse('订单不存在')

/** What one kind of order does about being paid. `Detail` is whatever the kind needs to remember. */
export interface OrderKind<Detail = unknown> {
  /** Runs once, when the money has arrived. What it gives joins the reply of a balance payment. */
  paid(order: Order<Detail>, buyer: Member): object | void
  /** Why the order can't be paid any more: sold out, slot taken. */
  obstacle?(order: Order<Detail>, buyer: Member): string | undefined
  /** What a payment's request says besides the payment. */
  hears?(order: Order<Detail>, said: Record<string, string>): void
  /** Runs once, when the money has gone back. */
  refunded?(order: Order<Detail>, buyer: Member): void
  /** Whom an order concerns besides its buyer, or `nobody`. They hear of its payment, its refund and every later change. */
  concerns(order: Order<Detail>, buyer: Member): Party[]
  /** Of a paid one: something is still to come, so neither side deletes their account. Without it all is had at once. */
  isOwed?(order: Order<Detail>): boolean
  /** Of a paid one: its buyer can still call it off, and nobody can spend their share yet. Without it, as long as it `isOwed`. */
  isRevocable?(order: Order<Detail>): boolean
  /** Of one that can be called off: the part, from 0 to 1, that was had already and stays with whoever has earned it. */
  earned?(order: Order<Detail>): number
  /** Where its buyer finds it, if not among their orders. */
  page?(order: Order<Detail>): string
  /** With it the kind's orders stand in the lists of both parties. */
  listing?: Listing<Detail>
  /** It buys coins: no purse can pay it, and the hook writes its bill. */
  topUp?: boolean
  /** Another member can withdraw what arrives: coins, some of which were a bonus, don't pay for it. */
  withdrawable?: true
  /** Where a coupon has left nothing to pay, no PIN is asked for. */
  freeWithoutPin?: boolean
  /** Whoever sells it; without one it is the platform. */
  seller?(order: Order<Detail>): number
  /** With it, whoever has brought the buyer earns a share. */
  promoted?(order: Order<Detail>): Promoted
  /** 80 without it. */
  sellersPercent?: number
}

export interface Party {
  member: number
  /** Where they find it. */
  page: string
  /** What the buyer has done, in the words that follow their name: "购买了您的课程《…》". */
  did: string
  /** How its payment reaches their phone, where that is more than a notice. */
  push?: Partial<PushNotice>
  /** They hear of its money, and not of what else becomes of it. */
  moneyOnly?: true
}
export const nobody = () => []

export interface Promoted {
  /** A `PromotedKind`, where the order is of one. */
  type?: number
  /** The id of whoever shared the link through which the buyer came. */
  sharer?: number
  /** They did so as a listener. */
  listener?: boolean
  percent?: number
}

export interface Listing<Detail> {
  /** A kind that sells several things says it for each order. */
  as: OrderType | { of(order: Order<Detail>): OrderType }
  /** What it adds to the fields that every row has, or says otherwise. */
  row(order: Order<Detail>, side: Side): Partial<OrderRecord>
}

/** What of an order its money needs. */
export type Payment = Pick<Order, 'sn' | 'title' | 'fen' | 'member' | 'payType' | 'status'>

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
  /** Those that the platform has turned down. */
  refusedShares?: Share['as'][]
  /** Renewals and the like, each paid in its own way: their money goes back with this order's. */
  joined?: Payment[]
}

type Purchase<Detail> = Pick<Order<Detail>, 'title' | 'fen' | 'listFen' | 'detail' | 'bill'>
type Seed<Detail> = Purchase<Detail> &
  Pick<Order<Detail>, 'kind' | 'member' | 'status'> &
  Partial<Order<Detail>> & { days: number }

export const MY_ORDERS = '/pages/min/order/index'
export const SALES = '/pages/min/order/saleOrder'
export const WALLET = '/pages/min/my/myWallet'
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

// An unpaid order is cancelled when somebody whom it concerns, such as its seller, deletes their account.
whenGone(({ id }) => {
  for (const order of orders().values())
    if (order.status === 'unpaid' && order.kind.concerns(order, buyerOf(order)).some(({ member }) => member === id))
      order.status = 'cancelled'
})

/** Nobody finds the order of somebody else. */
export function orderOf(member: Member, sn: string) {
  const order = orders().get(sn)
  return order?.member === member.id ? order : undefined
}

/** Also those that were refunded since. The last one paid comes first. */
export const everPaidOrdersOf = <Detail>(kind: OrderKind<Detail>) =>
  [...orders().values()]
    .filter((order): order is Order<Detail> => order.kind === kind && !!order.paidAt)
    .sort((a, b) => b.paidAt! - a.paidAt! || b.id - a.id)
export const paidOrdersOf = <Detail>(kind: OrderKind<Detail>) => everPaidOrdersOf(kind).filter(({ status }) => status === 'paid')

const buyerOf = (order: Order) => memberById(order.member)!

/** Every order passes it before it is settled, whoever pays and whatever it costs. */
export function whyUnpayable(order: Order) {
  if (order.status === 'paid') return refuse('订单已支付，请勿重复支付')
  const apart = () => partiesOf(order).flatMap(one => (!one.moneyOnly && whyApart(order.member, one.member)) || [])[0]
  const buyer = buyerOf(order)
  const obstacle =
    order.status === 'unpaid'
      ? (order.kind.obstacle?.(order, buyer) ?? couponObstacle(order, buyer) ?? order.lapsed?.() ?? apart())
      : '订单已取消'
  return obstacle ? refuse(obstacle) : undefined
}

/** The one way in which an order becomes paid. The caller has checked the PIN, the SMS code or the provider's word. */
export function settle(order: Order, payType: number) {
  const refusal = whyUnpayable(order) ?? takeMoney(order, payType)
  if (refusal) return refusal
  return { msg: '支付成功', ...markPaid(order, payType) }
}

/**
 * Before the next request is answered, an order that costs nothing is paid, or refused for good, so that nobody gets it later by
 * surprise. Kinds for which the app sends a payment anyway wait for it.
 */
beforeAnswering(() => {
  for (const order of orders().values()) {
    if (order.fen || order.status !== 'unpaid' || order.kind.freeWithoutPin || order.kind.hears) continue
    const outcome = settle(order, PayType.coins)
    if (outcome instanceof Refusal) order.lapsed = () => outcome.text
  }
})

/** Without money moving: what costs nothing, or what another order has paid for. Ordered in the same step, a refused one is dropped. */
export function settleWithoutMoney(order: Order, payType: number = PayType.coins) {
  const refusal = whyUnpayable(order)
  if (refusal) orders().delete(order.sn)
  else markPaid(order, payType)
  return refusal
}

function markPaid(order: Order, payType: number) {
  Object.assign(order, { status: 'paid', payType, paidAt: daysAgo(0) })
  const buyer = buyerOf(order)
  spendCoupon(order)
  const said = order.kind.paid(order, buyer)
  for (const { member, page, did, push } of partiesOf(order)) tell(member, `${buyer.nickname}${did}。`, page, push)
  return said
}

/** A title says what its buyer has done, and the bill mostly with what: 购买课程“催眠入门十二讲”. */
function summaryOf({ title, bill }: Order) {
  const { project_title, subscribe_title = project_title } = bill?.description ?? {}
  return subscribe_title ? `${title}“${subscribe_title}”` : title
}

function partiesOf(order: Order) {
  const { shopId } = (order.detail ?? {}) as ThroughShop
  const did = `在您的商城下单：${summaryOf(order)}`
  const parties = [
    ...order.kind.concerns(order, buyerOf(order)),
    ...(shopId ? [{ member: shopId, page: '/pages/min/make/order', did, moneyOnly: true } satisfies Party] : []),
  ]
  const ids = [order.member, ...parties.map(({ member }) => member)]
  return parties.filter(({ member }, index) => member && ids.indexOf(member) > index)
}

/** Sends a notice, or without `text` only refreshes open pages. Whoever takes the step isn't told. */
function tell(member: number, text: string | undefined, page: string, push?: Partial<PushNotice>) {
  if (member === actor()?.id) return
  if (text) tellParty(member, { text }, page, push)
  else refreshScreensOf(member)
}

/** A step has changed what becomes of an order: both sides hear of it, each in their words. */
export interface News {
  buyer?: string
  others?: string
  /** Where it leads, if not to the order. */
  page?: string
}
export function changed(order: Order, news: News = {}) {
  tell(order.member, news.buyer, news.page ?? order.kind.page?.(order) ?? MY_ORDERS)
  for (const { member, page, moneyOnly } of partiesOf(order)) tell(member, moneyOnly ? undefined : news.others, news.page ?? page)
}

const purseOf = (payType?: number) => (payType === PayType.coins ? 'coins' : payType === PayType.earnings ? 'amount' : undefined)

function takeMoney(order: Order, payType: number) {
  const purse = purseOf(payType)
  if (order.kind.topUp) return purse && refuse('充值不能使用余额支付')
  if (order.kind.withdrawable && purse === 'coins') return refuse('此款项不能使用Quarni币支付')
  const entry = { ...order.bill, title: order.title, sn: order.sn, listFen: order.listFen, payType }
  if (purse) return spend(buyerOf(order), purse, order.fen, entry)
  addBill(buyerOf(order), 'out', order.fen, entry)
}

/** Adds a later payment for the same thing, such as a renewal: it is refunded together with the order. */
export const join = (order: Order, payment: Payment) => void (order.joined ??= []).push(payment)

/** Each payment goes back to the purse or the app that it came from. */
function giveMoneyBack({ sn, title, member, payType = PayType.coins }: Payment, fen: number) {
  const entry = { title: `${title}退款`, sn, payType }
  const buyer = memberById(member)!
  const purse = purseOf(payType)
  if (fen && purse) receive(buyer, purse, fen, entry)
  else if (fen) addBill(buyer, 'in', fen, entry)
}

const REFUNDED = '订单已取消并退款'
/**
 * A paid order's money goes back the way it came, once, with that of whatever has joined it.
 * `why` tells the others what has led to it; to the buyer the caller speaks, with `changed`.
 */
export function refund(order: Order, { why = REFUNDED } = {}) {
  if (order.status !== 'paid') return
  for (const one of [order, ...(order.joined ?? [])]) {
    Object.assign(one, { status: 'refunded', refundedAt: daysAgo(0) })
    giveMoneyBack(one, one.fen)
  }
  const lost = takeBack(order)
  returnCoupon(order)
  order.kind.refunded?.(order, buyerOf(order))
  tellOfRefund(order, lost, why)
}

/** `part`, between 0 and 1, was not had. What others earn of the order shrinks with it. The caller tells both sides. */
export function refundPart(order: Order, part: number) {
  for (const one of [order, ...(order.joined ?? [])]) {
    const fen = Math.round(one.fen * part)
    giveMoneyBack(one, fen)
    one.fen -= fen
  }
  takeBack(order, part)
}

function tellOfRefund(order: Order, lost: Pick<Share, 'member' | 'fen'>[], why: string) {
  const parties = partiesOf(order)
  const lossOf = (id: number) => {
    const share = lost.find(({ member }) => member === id)
    return share ? `，您的收益退回${formatPrice(share.fen)}元` : ''
  }
  refreshScreensOf(order.member)
  for (const { member, page, did, moneyOnly } of parties)
    tell(member, `${buyerOf(order).nickname}${did}，${moneyOnly ? REFUNDED : why}${lossOf(member)}。`, page)
  for (const { member } of lost)
    if (!parties.some(party => party.member === member))
      tellParty(member, { title: '退款通知', text: `订单已退款：${summaryOf(order)}${lossOf(member)}。` }, WALLET)
}
