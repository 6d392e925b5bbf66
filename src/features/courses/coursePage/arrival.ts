import type { Origin } from '@/features/courses/purchase/api'
import { same } from '@/platform/basics'
import { givenIn, type Query } from '@/platform/routes'

/** `istype`: the list of offers that the page was opened from. */
export const Offer = { timeLimited: 4, memberZone: 5, bargain: 6 } as const

export type Arrival = ReturnType<typeof arrivalOf>

/** What the route says about the course and the way to it. */
export function arrivalOf(query: Query) {
  const given = givenIn(query)
  const origin: Origin = {
    zone: given.zone ?? 0,
    from_id: given.from_member_id ?? 0,
    small_shop_id: given.small_shop_id ?? 0,
    article_id: given.article_details_id ?? 0,
    tuiguang: given.tuiguang ?? 0,
  }
  return {
    project_id: query.open_id,
    project_type: given.project_type,
    istype: Number(query.istype) || 0,
    group_id: given.group_id ?? 0,
    shared: same(query.open_type, 2),
    origin,
  }
}
