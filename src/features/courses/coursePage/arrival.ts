import type { Origin } from '@/features/courses/purchase/api'
import { same } from '@/platform/basics'
import type { Query } from '@/platform/routes'

/** `istype`: the list of offers that the page was opened from. */
export const Offer = { timeLimited: 4, memberZone: 5, bargain: 6 } as const

/** Older links spell a missing value out. */
const given = (text?: string) => (!text || text === 'undefined' || text === 'null' ? 0 : text)

export type Arrival = ReturnType<typeof arrivalOf>

/** What the route says about the course and the way to it. */
export function arrivalOf(query: Query) {
  const origin: Origin = {
    zone: given(query.zone),
    from_id: given(query.from_member_id),
    small_shop_id: given(query.small_shop_id),
    article_id: given(query.article_details_id),
    tuiguang: given(query.tuiguang),
  }
  return {
    project_id: query.open_id,
    project_type: given(query.project_type) || undefined,
    istype: Number(query.istype) || 0,
    group_id: given(query.group_id),
    shared: same(query.open_type, 2),
    origin,
  }
}
