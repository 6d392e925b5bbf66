import { projectType } from '@/core/text'
import { unixNow } from '@/core/time'
import * as api from '@/features/courses/cards/api'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { banner, icon, video } from '@server/samples/addresses'
import { type Course, courseById, type OfflineCourse, offlineCourses } from '@server/world/courses'
import { type Member, memberById } from '@server/world/members'
import { DAY } from '@server/world/state'
import { cartOf, owns } from '@server/world/studies'

export const NO_COURSE = refuse('课程不存在或已下架')

export const courseLink = (id: number, offer?: object) =>
  routeText('/pages/course/courseDetail/index', { open_id: id, project_type: courseById(id)?.kind, ...offer })

export function courseRow(course: Course, viewer?: Member): api.CourseListItem {
  const teacher = memberById(course.teacherId)!
  return {
    id: course.id,
    project_type: course.kind,
    type_name: projectType(course.kind),
    title: course.title,
    cover_thumb: course.picture,
    txt: course.tags.map(name => ({ name })),
    price: course.price,
    sale_num: course.sold,
    browse: course.views,
    head_img: teacher.head_img,
    name: teacher.nickname,
    tuiguang: 0,
    is_buy: Number(owns(viewer?.id, course.id)),
    is_vip: Number(course.price > 0),
    is_cat: Number(!!viewer && cartOf(viewer.id).has(course.id)),
  }
}

export function promotionRow(course: Course): api.Promotion {
  const { project_type, head_img, name } = courseRow(course)
  return {
    project_id: course.id,
    project_type,
    member_id: course.teacherId,
    head_img,
    nickname: name,
    advert_info: `《${course.title}》${course.summary}`,
    advert_video: video(course.id),
    muted: 1,
  }
}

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
