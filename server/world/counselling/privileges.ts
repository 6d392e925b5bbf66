/** What counsellors offer beside their services: tiers of standing company, bought for some months. */
import { DAY, state } from '../state'

/** `minutes` of consultation come with every month; `usual` is the price of a month in CNY. */
export const TIERS = [
  { id: 1, title: '紫金贵宾', minutes: 30, usual: 99, motto: '有话想说的时候，总有人在' },
  { id: 2, title: '极光贵族', minutes: 60, usual: 199, motto: '每月一次，好好梳理自己' },
  { id: 3, title: '尊享伯爵', minutes: 120, usual: 399, motto: '由熟悉你的人长期陪伴' },
]
export const PERIODS = [
  { id: 1, name: '1个月', months: 1, percent: 100 },
  { id: 2, name: '3个月', months: 3, percent: 95 },
  { id: 3, name: '6个月', months: 6, percent: 90 },
  { id: 4, name: '12个月', months: 12, percent: 80 },
]
export type Tier = (typeof TIERS)[number]
export const MONTH = 30 * DAY

/** One tier of one counsellor, for one period. */
export interface Option {
  id: number
  counsellorId: number
  tier: Tier
  period: (typeof PERIODS)[number]
  /** In fen. */
  monthly: number
}

/** The newest publication of a tier replaces its options. */
export const options = state(() =>
  [3, 101]
    .flatMap(counsellorId =>
      TIERS.flatMap(tier => PERIODS.map(period => ({ counsellorId, tier, period, monthly: tier.usual * 100 }))),
    )
    .map((option, index): Option => ({ ...option, id: index + 1 })),
)
export const optionsOf = (counsellorId: number, tier?: Tier) =>
  options().filter(option => option.counsellorId === counsellorId && (!tier || option.tier === tier))
