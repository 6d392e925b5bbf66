import { useLoading } from '@/core/loading'
import { offlineCourseDetail } from '@/features/courses/enrolment/api'
import { usePage } from '@/platform/pages'

/** The course that the page's address names. Kind 2 is for courses without a place and a date. */
export function useCourse(usualKind: 0 | 2) {
  const page = usePage()
  const { id, tt = usualKind } = page.query
  const course = useLoading(
    () => offlineCourseDetail({ id, type: tt, order_id: 0 }),
    answer => answer.data,
  )
  page.onLoad(course.again)
  return course
}
