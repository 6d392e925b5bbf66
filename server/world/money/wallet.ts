import type { BankCardRecord } from '@/features/money/bankCards/api'
import { WithdrawalChannel as Channel } from '@/features/money/earnings/api'
import { PayType } from '@/features/money/payment/payTypes'
import type { BillDescription } from '@/features/money/wallet/api'
import { refuse } from '../../frame'
import type { Member } from '../account/members'
import { daysAgo, nextId, state } from '../state'
import { billOf } from './withdrawals'

/** Quarni coins and withdrawable earnings, both in fen. */
export type Purse = 'coins' | 'amount'

/** What the ledger says about a movement. */
export interface Entry {
  title: string
  sn?: string
  /** The bill's `do_type`, for the kinds that the app lays out itself; without one the server labels the detail. */
  kind?: number
  description?: BillDescription
  remarks?: string
  /** The order's amount before savings. */
  listFen?: number
  /** Where the money went through another channel than the purse. */
  payType?: number
}

export interface Bill extends Entry {
  id: number
  member: number
  payType: number
  direction: 'out' | 'in'
  fen: number
  /** Unix seconds. */
  at: number
}

type Seed = [days: number, member: number, direction: Bill['direction'], fen: number, payType: number, Entry]
const consultation = { to_member_name: '苏静宜', member_name: '林晓', subscribe_title: '情绪压力疏导', advisory_type: '语音咨询' }
/** Each member's, the newest first. They add up to the member's purses. */
const seeds: Seed[] = [
  [1.2, 1, 'out', 990, PayType.coins, { title: '购买测评', remarks: '报告可在“我的测评”中随时查看。' }],
  [
    3.4,
    1,
    'out',
    24_000,
    PayType.coins,
    { title: '购买咨询', kind: 1, listFen: 30_000, description: { ...consultation, ready_second: 3600 } },
  ],
  [3.5, 1, 'in', 57_500, PayType.wechat, { title: 'Quarni币充值', kind: 10 }],
  [9.1, 1, 'in', 8000, PayType.earnings, { title: '邀请好友奖励', kind: 9 }],
  [
    16.3,
    1,
    'out',
    9900,
    PayType.alipay,
    { title: '购买课程', kind: 2, listFen: 12_900, description: { to_member_name: '陈知远', project_title: '七天睡眠修复课' } },
  ],
  [27.8, 1, 'in', 17_490, PayType.card, { title: 'Quarni币充值', kind: 10 }],
  [1, 2, 'in', 300, PayType.earnings, { title: '领取投流补贴' }],
  [1.1, 2, 'out', 30_000, PayType.earnings, billOf({ channel: Channel.card, fen: 30_000 })],
  [2, 2, 'in', 300, PayType.earnings, { title: '每日领取押金' }],
  [2.4, 2, 'out', 20_000, PayType.earnings, billOf({ channel: Channel.wechat, fen: 20_000 })],
  [
    3.3,
    2,
    'in',
    19_200,
    PayType.earnings,
    { title: '咨询收益', kind: 4, description: { ...consultation, ready_second: 3600, subscribe_price: 24_000 } },
  ],
  [4.2, 2, 'out', 50_000, PayType.earnings, billOf({ channel: Channel.card, fen: 50_000 })],
  [6.7, 2, 'out', 8800, PayType.earnings, billOf({ channel: Channel.rozavod, fen: 8800 })],
  [8.5, 2, 'in', 60_000, PayType.earnings, { title: '提现退回' }],
  [9.3, 2, 'out', 60_000, PayType.earnings, billOf({ channel: Channel.alipay, fen: 60_000 })],
  [12.6, 2, 'out', 100_000, PayType.earnings, billOf({ channel: Channel.alipay, fen: 100_000 })],
  [20, 2, 'in', 10_000, PayType.earnings, { title: '业绩提成转出到余额' }],
  [31, 2, 'in', 447_000, PayType.earnings, { title: '往期收益结算' }],
  [45, 2, 'in', 12_000, PayType.wechat, { title: 'Quarni币充值', kind: 10 }],
  [1, 3, 'in', 1500, PayType.earnings, { title: '释放总裁押金' }],
  [1, 3, 'in', 600, PayType.earnings, { title: '释放讲师押金' }],
  [2, 3, 'in', 1500, PayType.earnings, { title: '释放总裁押金' }],
  [
    16.2,
    3,
    'in',
    6930,
    PayType.earnings,
    { title: '课程收益', kind: 5, description: { member_name: '林晓', project_title: '七天睡眠修复课', project_price: 9900 } },
  ],
  [31, 3, 'in', 1_509_470, PayType.earnings, { title: '往期收益结算' }],
  [45, 3, 'in', 86_000, PayType.wechat, { title: 'Quarni币充值', kind: 10 }],
]

/** The newest first. */
export const bills = state<Bill[]>(() =>
  seeds.map(([days, member, direction, fen, payType, entry], index) => ({
    ...entry,
    id: index + 1,
    sn: `Q${2_026_000_100 + index}`,
    member,
    direction,
    fen,
    payType,
    at: daysAgo(days),
  })),
)

/** Writes the ledger only: for money that passes no purse. */
export function addBill(member: Member, direction: Bill['direction'], fen: number, entry: Entry & { payType: number }) {
  bills().unshift({ ...entry, id: nextId(), member: member.id, direction, fen, at: daysAgo(0) })
}

const purses = {
  coins: { payType: PayType.coins, short: '您的钱包Quarni币不足！' },
  amount: { payType: PayType.earnings, short: '您的收益余额不足！' },
}

/** Gives the refusal when the purse holds too little. */
export function spend(member: Member, purse: Purse, fen: number, entry: Entry) {
  if (member[purse] < fen) return refuse(purses[purse].short)
  member[purse] -= fen
  addBill(member, 'out', fen, { payType: purses[purse].payType, ...entry })
}

export function receive(member: Member, purse: Purse, fen: number, entry: Entry) {
  member[purse] += fen
  addBill(member, 'in', fen, { payType: purses[purse].payType, ...entry })
}

/** The refusal for a missing or wrong PIN; where the PIN comes as typed, pass its `md5`. */
export function pinRefusal(member: Member, digest: string) {
  if (!member.pinDigest) return refuse('您未设置密码请先设置后支付')
  if (digest !== member.pinDigest) return refuse('输入的支付密码不正确！')
}

/** What a member holds beside the two purses, in fen. Absent: the member takes no part in it. */
export interface Holdings {
  earningsDeposit?: number
  commission?: number
  presidentDeposit?: number
  lecturerDeposit?: number
  /** What is left of the traffic subsidy's quota. */
  subsidy?: number
  cartDeposit?: number
  /** Whole points at the sister service. */
  sisterPoints?: number
}

const holdings = state<Record<number, Holdings>>(() => ({
  1: { subsidy: 3000, sisterPoints: 60 },
  2: { earningsDeposit: 50_000, commission: 32_600, subsidy: 20_000 },
  3: {
    earningsDeposit: 100_000,
    commission: 186_400,
    presidentDeposit: 300_000,
    lecturerDeposit: 120_000,
    subsidy: 60_000,
    cartDeposit: 50_000,
  },
  102: { cartDeposit: 50_000 },
}))
export const holdingsOf = (member: Member) => (holdings()[member.id] ??= {})

export const bankCards = state<BankCardRecord[]>(() => [
  { id: 1, member_id: 1, issuer_id: '03080000', bank_name: '招商银行', card_type: '储蓄卡', card_no: '**** **** **** 6618' },
])
export const cardsOf = (member: Member) => bankCards().filter(card => card.member_id === member.id)

export const RECHARGE_BONUS_PERCENT = 15
/** Whole coins, from 66 CNY on; both in fen. */
export const rechargeBonusFor = (fen: number) => (fen < 6600 ? 0 : Math.floor((fen * RECHARGE_BONUS_PERCENT) / 10_000) * 100)
