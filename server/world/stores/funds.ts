/** A store's money: its share of the orders that came through it, less what its owner has taken out. */
import { refuse } from '../../frame'
import { memberById } from '../account/members'
import { type Consultation, consultations, HOLDING, paymentOf, Status } from '../counselling/consultations'
import { isAmount } from '../money/amounts'
import { receive } from '../money/wallet'
import { feeOf, isUnderWay, withdrawals } from '../money/withdrawals'
import { shareIn, shareOf } from '../orders/shares'
import { daysAgo, nextId, SEEDS_FROM, state } from '../state'
import type { Store } from './stores'

interface Movement {
  fen: number
  /** Unix seconds. */
  at: number
}

/** Into its owner's earnings. */
interface Transfer extends Movement {
  id: number
  storeId: number
}
const TO_OWNER = 3
const transfers = state((): Transfer[] => [{ id: SEEDS_FROM.stores + 100, storeId: 1, fen: 80_000, at: daysAgo(20) }])

/** What each store took in before the orders that are still kept. */
const earlier = state(() => new Map([[1, { fen: 640_000, at: daysAgo(45) }]]))

export interface Income extends Movement {
  title: string
  buyer: string
  /** The whole amount of the order. */
  total: number
  /** It can't be taken out yet. */
  waits?: boolean
  /** A withdrawal that came back is no income. */
  returned?: true
}

/** Until the consultation is over the order can be refunded in full, and its share waits, as the counsellor's does. */
function shareIncomes(order: Consultation): Income[] {
  const payment = paymentOf(order)
  const isSettled = order.status === Status.finished || !!shareIn(payment, 'seller')
  if (!isSettled && !HOLDING.includes(order.status)) return []
  const { paidAt = order.createdAt, refundedAt } = payment
  const buyer = memberById(order.clientId)?.nickname ?? ''
  const share = { title: order.title, buyer, total: order.fen, fen: shareOf(payment, 'store', order.fen), at: paidAt }
  const takenBack = { ...share, title: `${order.title}退款扣回`, fen: -share.fen, at: refundedAt ?? 0 }
  return [{ ...share, waits: !isSettled }, ...(refundedAt ? [takenBack] : [])]
}

/** The newest first. */
export function incomesOf(store: Store): Income[] {
  const before = earlier().get(store.id)
  return [
    ...consultations().flatMap(order => (order.storeId === store.id ? shareIncomes(order) : [])),
    ...withdrawalsOf(store).flatMap(({ fen, returnedAt }) =>
      returnedAt ? [{ title: '提现退回', buyer: '', total: fen, fen, at: returnedAt, returned: true as const }] : [],
    ),
    ...(before ? [{ title: '往期收入结算', buyer: '', total: before.fen, ...before }] : []),
  ].sort((a, b) => b.at - a.at)
}

const withdrawalsOf = (store: Store) => withdrawals().filter(({ storeId }) => storeId === store.id)

/** What its owner has taken out, the newest first. */
export const payoutsOf = (store: Store) =>
  [
    ...transfers().flatMap(one => (one.storeId === store.id ? [{ ...one, channel: TO_OWNER, fee: undefined }] : [])),
    // A withdrawal that came back has cost no fee.
    ...withdrawalsOf(store).map(one => ({ ...one, fee: one.returnedAt ? undefined : feeOf(one) })),
  ].sort((a, b) => b.at - a.at)

const sum = (rows: Movement[]) => rows.reduce((total, { fen }) => total + fen, 0)
export const totalOf = (incomes: Income[]) => sum(incomes.filter(({ returned }) => !returned))
export const waitingOf = (store: Store) => sum(incomesOf(store).filter(({ waits }) => waits))
export const frozenOf = (store: Store) => sum(withdrawalsOf(store).filter(isUnderWay))

/** What can be taken out. A late refund takes back its share as far as the fund reaches; the platform bears the rest. */
export const fundOf = (store: Store) =>
  [...incomesOf(store).filter(({ waits }) => !waits), ...payoutsOf(store).map(({ fen, at }) => ({ fen: -fen, at }))]
    .sort((a, b) => a.at - b.at)
    .reduce((left, { fen }) => Math.max(0, left + fen), 0)

/** Why so much can't leave the fund. */
export function whyKept(store: Store, fen: number) {
  if (!isAmount(fen)) return refuse('金额输入错误')
  if (fen > fundOf(store)) return refuse('门店余额不足')
}

export function moveToOwner(store: Store, fen: number) {
  const refusal = whyKept(store, fen)
  if (refusal) return refusal
  transfers().push({ id: nextId(), storeId: store.id, fen, at: daysAgo(0) })
  receive(memberById(store.ownerId)!, 'amount', fen, { title: '门店资金转出', remarks: store.name })
}
