import { PayType } from '@/features/money/payment/payTypes'
import { refuse } from '../frame'
import { type Member, memberById } from './members'
import { daysAgo, nextId, state } from './state'
import { addBill, type Entry, spend } from './wallet'

/** What one kind of order does about being paid. `Detail` is whatever the kind needs to remember. */
export interface OrderKind<Detail = unknown> {
  /** Runs once, when the money has arrived. What it gives joins the reply of a balance payment. */
  paid(order: Order<Detail>, buyer: Member): object | void
  /** Why the order can't be paid any more: sold out, slot taken, coupon spent. */
  obstacle?(order: Order<Detail>, buyer: Member): string | undefined
  /** It buys coins: no purse can pay it, and the hook writes its bill. */
  topUp?: boolean
}

export interface Order<Detail = unknown> {
  sn: string
  kind: OrderKind<Detail>
  member: number
  /** Stands on the bill. */
  title: string
  fen: number
  detail: Detail
  bill?: Pick<Entry, 'kind' | 'description' | 'remarks'>
  status: 'unpaid' | 'paid' | 'cancelled'
  /** Unix seconds. */
  createdAt: number
  paidAt?: number
  payType?: number
}

/** Every order of every kind, by `sn`. */
export const orders = state(() => new Map<string, Order>())

export function createOrder<Detail>(
  kind: OrderKind<Detail>,
  buyer: Member,
  what: Pick<Order<Detail>, 'title' | 'fen' | 'detail' | 'bill'>,
) {
  const sn = `Q${2_026_000_000 + nextId()}`
  const order: Order<Detail> = { ...what, sn, kind, member: buyer.id, status: 'unpaid', createdAt: daysAgo(0) }
  orders().set(sn, order)
  return order
}

/** Nobody finds the order of somebody else. */
export function orderOf(member: Member, sn: string) {
  const order = orders().get(sn)
  return order?.member === member.id ? order : undefined
}

const buyerOf = (order: Order) => memberById(order.member)!

export function whyUnpayable(order: Order) {
  if (order.status === 'paid') return refuse('订单已支付，请勿重复支付')
  const obstacle = order.status === 'cancelled' ? '订单已取消' : order.kind.obstacle?.(order, buyerOf(order))
  return obstacle ? refuse(obstacle) : undefined
}

/** The one way in which an order becomes paid. The caller has checked the PIN, the SMS code or the provider's word. */
export function settle(order: Order, payType: number) {
  const refusal = whyUnpayable(order) ?? takeMoney(order, payType)
  if (refusal) return refusal
  Object.assign(order, { status: 'paid', payType, paidAt: daysAgo(0) })
  return { msg: '支付成功', ...order.kind.paid(order, buyerOf(order)) }
}

function takeMoney(order: Order, payType: number) {
  const purse = payType === PayType.coins ? 'coins' : payType === PayType.earnings ? 'amount' : undefined
  if (order.kind.topUp) return purse && refuse('充值不能使用余额支付')
  const entry = { ...order.bill, title: order.title, sn: order.sn, payType }
  if (purse) return spend(buyerOf(order), purse, order.fen, entry)
  addBill(buyerOf(order), 'out', order.fen, entry)
}
