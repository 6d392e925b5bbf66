import type { PointsAward } from '@/features/kit/notices/api'
import type { Member } from '../account/members'
import { earn } from '../points/tasks'

/** The first thing that a member publishes on a day earns points. */
export function rewardPublishing(member: Member): PointsAward {
  const integral = earn(member, 'publish')
  return integral ? { code: 1, integral, title: `发布成功，获得${integral}个Davoder` } : { code: 0 }
}
