import type { Numeric } from '@/core/endpoints'
import { pages } from '@/platform/pages'

/** `through` names the offer, article or order by which the course is reached. */
export const openCourse = (
  course: { id?: Numeric; project_type?: Numeric },
  through: { isbirthday?: 1; tuiguang?: Numeric; article_details_id?: Numeric; order_number?: Numeric } = {},
) => pages.open('/pages/course/courseDetail/index', { open_id: course.id, project_type: course.project_type, ...through })

export const openOfflineCourse = (id: Numeric) => pages.open('/pages/min/Organizer/item', { id })
