import type { Numeric } from '@/core/endpoints'
import { pages } from '@/platform/pages'

/** `through` names the offer, article or order by which the course is reached. */
export const openCourse = (
  course: { id?: Numeric; project_type?: Numeric },
  through: { tuiguang?: Numeric; article_details_id?: Numeric } = {},
) => pages.open('/pages/course/courseDetail/index', { open_id: course.id, project_type: course.project_type, ...through })

export const openOfflineCourse = (id: Numeric) => pages.open('/pages/min/Organizer/item', { id })
