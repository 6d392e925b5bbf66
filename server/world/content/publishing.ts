import type { PointsAward } from '@/features/kit/notices/api'
import { initDate } from '@/core/time'
import type { Member } from '../account/members'
import { state } from '../state'

const POINTS = 10
/** "day:member" */
const rewarded = state(() => new Set<string>())

/** The first thing that a member publishes on a day earns points. */
export function rewardPublishing(member: Member): PointsAward {
  const day = `${initDate()}:${member.id}`
  if (rewarded().has(day)) return { code: 0 }
  rewarded().add(day)
  member.integral += POINTS
  return { code: 1, integral: POINTS, title: `发布成功，获得${POINTS}个Davoder` }
}
