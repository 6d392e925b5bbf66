/** Money on its way to an account outside. One rule for whatever purse it comes from. */
import { formatPrice } from '@/core/money'
import { type FeeQuote, WithdrawalChannel as Channel, WithdrawalState as State } from '@/features/money/earnings/api'
import { daysAgo, SEEDS_FROM, state } from '../state'

export interface Withdrawal {
  id: number
  member: number
  /** Out of this store's fund; else out of the member's earnings. */
  storeId?: number
  channel: number
  /** As taken from the purse. */
  fen: number
  /** A `WithdrawalState`. */
  status: number
  /** Unix seconds. */
  at: number
  /** When it was refused, and why. */
  returnedAt?: number
  remark?: string
  /** What WeChat knows the transfer by, once the member has asked for it. */
  ticket?: string
}

const CHANNELS: Record<number, { name: string; taxPercent: number }> = {
  [Channel.wechat]: { name: '微信', taxPercent: 6 },
  [Channel.alipay]: { name: '支付宝', taxPercent: 6 },
  [Channel.rozavod]: { name: 'Rozavod币', taxPercent: 0 },
  [Channel.card]: { name: '银行卡', taxPercent: 6 },
}

type Amount = Pick<Withdrawal, 'channel' | 'fen'>

export const channelName = (channel: number) => CHANNELS[channel]?.name ?? ''

/** The one place that works out what is kept back: for the quote, the bill, the record and whoever reviews it. */
export function feeOf({ channel, fen }: Amount): FeeQuote {
  const percent = CHANNELS[channel]?.taxPercent ?? 0
  const tax = Math.round((fen * percent) / 100)
  return { tax: formatPrice(tax), tax_rate: `${percent}%`, amountnew: formatPrice(fen - tax) }
}

export const billOf = (amount: Amount) => ({
  title: '余额提现',
  kind: 11,
  description: { pay_type: channelName(amount.channel), ...feeOf(amount) },
})

/** The newest first. */
export const withdrawals = state((): Withdrawal[] => [
  ...[
    { days: 1.1, channel: Channel.card, status: State.inReview, fen: 30_000 },
    { days: 2.4, channel: Channel.wechat, status: State.toConfirm, fen: 20_000 },
    { days: 4.2, channel: Channel.card, status: State.toPay, fen: 50_000 },
    { days: 6.7, channel: Channel.rozavod, status: State.crediting, fen: 8800 },
    { days: 9.3, channel: Channel.alipay, status: State.refused, fen: 60_000, remark: '账户姓名与实名信息不一致' },
    { days: 12.6, channel: Channel.alipay, status: State.paid, fen: 100_000 },
  ].map(({ days, ...request }, index) => ({ ...request, id: index + 1, member: 2, at: daysAgo(days) })),
  {
    id: SEEDS_FROM.stores + 101,
    member: 3,
    storeId: 1,
    channel: Channel.wechat,
    status: State.paid,
    fen: 150_000,
    at: daysAgo(33),
  },
])

/** It is neither paid nor refused yet. */
export const isUnderWay = ({ status }: Withdrawal) => status !== State.paid && status !== State.refused
