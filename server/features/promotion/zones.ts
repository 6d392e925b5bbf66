import { MEMBERS_ZONE, zoneCourses } from '@/features/promotion/zones/api'
import { same } from '@/platform/basics'
import { answer, paged } from '@server/frame'
import { courses } from '@server/world/courses/courses'

answer(zoneCourses, ({ istype, ...paging }) => {
  const offered = same(istype, MEMBERS_ZONE) ? courses().filter(course => !course.price) : []
  const rows = offered.map(({ id, title, kind, picture }) => ({
    id,
    title,
    project_type: kind,
    cover_thumb: picture,
    price_now: 0,
  }))
  return paged(rows, paging)
})
