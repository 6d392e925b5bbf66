import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ZoneRow } from '@/features/promotion/zones/api'

/** `group_id`: the group that friends are invited to. */
export type GroupRow = ZoneRow & { group_id?: Numeric }

/** `status` 0 is all of them. */
type Asked = PageFields & { status: number }
interface GroupList {
  data: GroupRow[]
  count: Numeric
}

export const courseGroups = main<Asked, GroupList>('/ProjectGroup/grouplist')
export const leaveCourseGroup = main<{ id: Numeric }>('/ProjectGroup/cancelGroup', { once: 'untilHeard' })
export const supervisionPlaces = main<Asked, GroupList>('/SuperviseGroup/grouplist')
export const cancelSupervision = main<{ id: Numeric }>('/SuperviseGroup/cancelGroup', { once: 'untilHeard' })
