/** A store's money: its share of the orders that came through it, less what its owner has taken out. */
import { PayoutChannel } from '@/features/money/storeFund/api'
import { refuse } from '../../frame'
import { memberById } from '../account/members'
import { type Consultation, consultations, HOLDING, paymentOf } from '../counselling/consultations'
import { receive } from '../money/wallet'
import { daysAgo, nextId, SEEDS_FROM, state } from '../state'
import type { Store } from './stores'

/** Money that left a fund. A withdrawal waits for the platform, which pays it out or returns it. */
export interface Payout {
  id: number
  storeId: number
  channel: number
  fen: number
  /** Unix seconds. */
  at: number
  state: 'waiting' | 'paid' | 'returned'
  /** When the platform returned it. */
  returnedAt?: number
}

export const payouts = state((): Payout[] => [
  { id: SEEDS_FROM.stores + 100, storeId: 1, channel: PayoutChannel.wallet, fen: 80_000, at: daysAgo(20), state: 'paid' },
  { id: SEEDS_FROM.stores + 101, storeId: 1, channel: PayoutChannel.wechat, fen: 150_000, at: daysAgo(33), state: 'paid' },
])

/** What each store took in before the orders that are still kept. */
const earlier = state(() => new Map([[1, { fen: 640_000, at: daysAgo(45) }]]))

const SHARE_PERCENT = 10
export const shareOf = ({ fen }: Pick<Consultation, 'fen'>) => Math.floor((fen * SHARE_PERCENT) / 100)

/** An order brings its share from its payment on; refunded, it brings none. */
const earningOrdersOf = (store: Store) =>
  consultations().filter(order => order.storeId === store.id && HOLDING.includes(order.status))

export interface Income {
  title: string
  buyer: string
  /** Of the order. */
  total: number
  fen: number
  at: number
  /** A withdrawal that came back is no income. */
  returned?: true
}

/** The newest first. */
export function incomesOf(store: Store): Income[] {
  const before = earlier().get(store.id)
  return [
    ...earningOrdersOf(store).map(order => ({
      title: order.title,
      buyer: memberById(order.clientId)?.nickname ?? '',
      total: order.fen,
      fen: shareOf(order),
      at: paymentOf(order).paidAt ?? order.createdAt,
    })),
    ...payoutsOf(store).flatMap(({ fen, returnedAt }) =>
      returnedAt ? [{ title: '提现退回', buyer: '', total: fen, fen, at: returnedAt, returned: true as const }] : [],
    ),
    ...(before ? [{ title: '往期收入结算', buyer: '', total: before.fen, ...before }] : []),
  ].sort((a, b) => b.at - a.at)
}

export const payoutsOf = (store: Store) => payouts().filter(({ storeId }) => storeId === store.id)

const sum = (rows: { fen: number }[]) => rows.reduce((total, { fen }) => total + fen, 0)
export const totalOf = (incomes: Income[]) => sum(incomes.filter(({ returned }) => !returned))

/** Below 0 where an order was refunded after its share had been taken out. */
export const fundOf = (store: Store) => sum(incomesOf(store)) - sum(payoutsOf(store))
export const frozenOf = (store: Store) => sum(payoutsOf(store).filter(payout => payout.state === 'waiting'))

export function takeOut(store: Store, fen: number, channel: number) {
  if (!(Number.isSafeInteger(fen) && fen > 0)) return refuse('金额输入错误')
  if (fen > fundOf(store)) return refuse('门店余额不足')
  const toWallet = channel === PayoutChannel.wallet
  payouts().unshift({ id: nextId(), storeId: store.id, channel, fen, at: daysAgo(0), state: toWallet ? 'paid' : 'waiting' })
  if (toWallet) receive(memberById(store.ownerId)!, 'amount', fen, { title: '门店资金转出', remarks: store.name })
}

/** The platform's word on a withdrawal. */
export function reviewPayout(payout: Payout, passed: boolean) {
  if (payout.state !== 'waiting') return refuse('该提现已处理')
  Object.assign(payout, passed ? { state: 'paid' } : { state: 'returned', returnedAt: daysAgo(0) })
}
