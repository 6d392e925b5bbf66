import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { LedgerFields } from '@/features/money/earnings/api'

/** What every daily claim tells. Amounts are in CNY. */
export interface Claimable {
  /** 0: there is nothing to claim, and `tipss` says why. */
  rate: Numeric
  tipss: string
}

export interface DailyClaimSummary extends Claimable {
  /** 0: today's claim is still open. */
  is_ling: Numeric
  /** The base amount and its multiple. */
  jjjsss: Numeric
  beishu: Numeric
  /** The whole quota, and what was collected of it. */
  price: Numeric
  zong_record: Numeric
}

export interface EarningsDepositSummary extends Claimable {
  claim: Numeric
  /** 1: today's claim is still open. */
  is: Numeric
  radix: Numeric
  multiple: Numeric
  /** The total, and the part that can be claimed. */
  deposit: Numeric
  poor: Numeric
}

export interface ClaimRecord {
  title: string
  lqdate: string
  price: Numeric
  /** 1 on its way, 2 arrived, 3 rejected */
  state: Numeric
}

export interface RewardVideo {
  url: string
  /** Seconds to watch. */
  miao: Numeric
  /** 50 fills the screen's width. */
  width: Numeric
  height: Numeric
  /** The route that a tap opens. */
  link: string
}

const family = (path: string) => ({
  summary: main<void, { data: DailyClaimSummary }>(`${path}/getMyAwardInfo`),
  claims: main<LedgerFields, { data: ClaimRecord[] }>(`${path}/getMyCollectList`),
  collect: main(`${path}/getMyAwardCollect`, { once: 'untilHeard' }),
})
export type AwardFamily = ReturnType<typeof family>

export const subsidy = family('/Award')
export const presidentDeposit = family('/AwardDeposit')
export const lecturerDeposit = family('/AwardDepositTwo')
export const earningsDeposit = {
  summary: main<void, { data: EarningsDepositSummary }>('/Deposit/depositInfo'),
  collect: main('/Deposit/depositCollect', { once: 'untilHeard' }),
}

export const rewardVideo = main<void, { data: RewardVideo }>('/Award/getMyAwardVideo')
export const subsidyQuota = main<
  PageFields & { keywords: string },
  { data: { content: string; price: Numeric; adtime: string }[]; count: Numeric }
>('/Award/getMyAwardList')
