import type { PointsAward } from '@/features/kit/notices/api'
import { routeText } from '@/platform/routes'
import type { Member } from '../account/members'
import { tellParty } from '../chat/notices'
import { earn } from '../points/tasks'
import type { Case } from './articles'

/** The first thing that a member publishes on a day earns points. */
export function rewardPublishing(member: Member): PointsAward {
  const integral = earn(member, 'publish')
  return integral ? { code: 1, integral, title: `发布成功，获得${integral}个Davoder` } : { code: 0 }
}

/** Whoever has paid for a case that others no longer find learns that it stays theirs, and where. */
export function tellReaders({ id, title, readers }: Case) {
  const text = `案例《${title}》已下架。您用Davoder查看过它，仍可随时阅读。`
  for (const reader of readers)
    tellParty(reader, { title: '案例下架', text }, routeText('/pages/home/article/case-item', { ids: id }))
}
