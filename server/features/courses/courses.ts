import { projectType } from '@/core/text'
import { unixNow } from '@/core/time'
import * as api from '@/features/courses/cards/api'
import { forMembers, paged, refuse } from '@server/frame'
import { banner, icon, video } from '@server/samples/addresses'
import { type Course, courseById, type OfflineCourse, offlineCourses } from '@server/world/courses'
import { type Member, memberById } from '@server/world/members'
import { state } from '@server/world/state'

const DAY = 86_400
const carts = state(() => new Map<number, Set<number>>())

/** The ids of the courses in a member's cart. */
export function cartOf(memberId: number) {
  if (!carts().has(memberId)) carts().set(memberId, new Set())
  return carts().get(memberId)!
}

export function courseRow(course: Course, viewer?: Member): api.CourseListItem {
  const teacher = memberById(course.teacherId)!
  const project_type = (course.id % 3) + 1
  return {
    id: course.id,
    project_type,
    type_name: projectType(project_type),
    title: course.title,
    cover_thumb: course.picture,
    txt: course.tags.map(name => ({ name })),
    price: course.price,
    sale_num: course.sold,
    browse: course.views,
    head_img: teacher.head_img,
    name: teacher.nickname,
    tuiguang: 0,
    is_buy: 0,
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

forMembers(api.addToCart, ({ project_id }, member) => {
  const course = courseById(project_id)
  if (!course) return refuse('课程不存在或已下架')
  if (cartOf(member.id).has(course.id)) return refuse('该课程已在购物车中')
  cartOf(member.id).add(course.id)
  return { msg: '已加入购物车' }
})

forMembers(api.removeFromCart, ({ id }, member) =>
  cartOf(member.id).delete(Number(id)) ? { msg: '已移出购物车' } : refuse('该课程不在购物车中'),
)
