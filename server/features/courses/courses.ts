import { unixNow } from '@/core/time'
import * as api from '@/features/courses/cards/api'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { banner, icon } from '@server/samples/addresses'
import { memberById } from '@server/world/account/members'
import { courseById, type OfflineCourse, offlineCourses } from '@server/world/courses/courses'
import { DAY } from '@server/world/state'

export const NO_COURSE = refuse('课程不存在或已下架')

export const courseLink = (id: number, offer?: object) =>
  routeText('/pages/course/courseDetail/index', { open_id: id, project_type: courseById(id)?.kind, ...offer })

function offlineCourseRow(course: OfflineCourse): api.OfflineCourse {
  return {
    pid: course.id,
    thumb: course.picture,
    tx: {
      thumb: banner(course.id),
      icon1: icon('time-fill'),
      icon2: icon('location-fill'),
      icon3: icon('user-3-fill'),
      icon4: icon('gift-fill'),
      day: Math.floor((course.starts - unixNow()) / DAY),
      color: '#FF770F',
    },
    quarni_address: course.address,
    name: course.organiser,
    lname: memberById(course.teacherId)?.nickname,
    gift: { id: course.giftCourseId, txt: '随课赠送：', name: courseById(course.giftCourseId)?.title ?? '' },
  }
}

forMembers(api.myOfflineCourses, (fields, member) => {
  const enrolled = offlineCourses().filter(course => course.enrolled.includes(member.id))
  const listed = enrolled.filter(({ starts, days }) => fields.status !== '1' || starts + days * DAY > unixNow())
  return paged(listed.map(offlineCourseRow), fields)
})
