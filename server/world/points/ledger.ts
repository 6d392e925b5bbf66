import { refuse } from '../../frame'
import { type Member, members } from '../account/members'
import { DAY, daysAgo, state } from '../state'
import { SEEDED_COSTS } from './exchanges'
import { SIGN_IN_POINTS, SIGNED_DAYS_AGO } from './signIns'

/** One movement of a member's Davoder: above 0 they were credited. */
export interface PointsEntry {
  member: number
  title: string
  by: number
  /** Unix seconds. */
  at: number
}

type Seed = [daysAgo: number, member: number, by: number, title: string]
/** In any order. What a member has beyond them came earlier, so that the entries always add up to the balance. */
const seeds: Seed[] = [
  ...SIGNED_DAYS_AGO.map((days): Seed => [days, 1, SIGN_IN_POINTS, '每日签到']),
  [1.2, 1, 5, '分享文章'],
  [3.1, 1, 10, '观看直播'],
  [6.3, 1, 10, '分享直播'],
  [8.2, 1, -10, 'Davoder抽奖'],
  [8.2, 1, 5, 'Davoder抽奖中奖'],
  [11.4, 1, 20, '开启宝箱'],
  [15.2, 1, 50, 'Rozavod积分兑换'],
  ...SEEDED_COSTS.map(([days, by, title]): Seed => [days, 1, by, title]),
]

/** The newest first. */
export const pointsEntries = state<PointsEntry[]>(() => {
  const entries = seeds.map(([days, member, by, title]) => ({ member, by, title, at: daysAgo(days) }))
  const earlier = members().flatMap(({ id, integral }) => {
    const own = entries.filter(entry => entry.member === id)
    const by = integral - own.reduce((sum, entry) => sum + entry.by, 0)
    return by ? { member: id, by, title: '往期Davoder', at: Math.min(daysAgo(45), ...own.map(({ at }) => at - DAY)) } : []
  })
  return [...entries, ...earlier].sort((a, b) => b.at - a.at)
})

/**
 * The one way to credit Davoder, or with `by` below 0 to take them. Gives the refusal where the member has too few;
 * `mayOwe` takes back what was credited for something undone, even if it is spent already.
 */
export function movePoints(member: Member, by: number, title: string, { mayOwe = false } = {}) {
  if (!by) return
  if (by < 0 && member.integral + by < 0 && !mayOwe) return refuse('您的Davoder不足')
  const entries = pointsEntries()
  member.integral += by
  entries.unshift({ member: member.id, by, title, at: daysAgo(0) })
}
