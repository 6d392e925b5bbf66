import { routeText } from '@/platform/routes'
import { refuse } from '@server/frame'
import { courseById } from '@server/world/courses/courses'

export const NO_COURSE = refuse('课程不存在或已下架')

export const courseLink = (id: number, offer?: object) =>
  routeText('/pages/course/courseDetail/index', { open_id: id, project_type: courseById(id)?.kind, ...offer })
