import { BargainCode, type CourseDetail, courseDetail, joinBargain, recommendedCourses } from '@/features/courses/coursePage/api'
import type { GroupOffer } from '@/features/courses/purchase/api'
import { FavouriteKind } from '@/features/mine/lists/api'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { goneFor } from '@server/world/account/blocks'
import { favouritesOf } from '@server/world/account/favourites'
import type { Member } from '@server/world/account/members'
import { recordVisit } from '@server/world/account/visits'
import { standsInGroup } from '@server/world/courses/courseOrders'
import { groupPrice } from '@server/world/courses/coursePrices'
import { approvedChapters, type Course, courseById, courses, groupOfferOf, priceOf, Sample } from '@server/world/courses/courses'
import { courseRow, zonePrices } from '@server/world/courses/rows'
import { hasExams } from '@server/world/courses/exams'
import { courseFor, owns, studyOf } from '@server/world/courses/studies'
import { clicked } from '@server/world/promotion/adverts'
import { bargainOf, isOver, startBargain } from '@server/world/promotion/bargains'
import { NO_COURSE } from './courses'
import { ADVANCE_FEN, forOneself } from './purchase'
import { editableFields } from './release'

examples({ '/pages/course/courseDetail/index': { query: { open_id: Sample.grouped, project_type: 2 }, visitors: true } })

function groupOffer(course: Course, viewer?: Member): GroupOffer {
  const offer = groupOfferOf(course)
  if (!offer) return { is: 0 }
  const new_price = groupPrice(offer.price, viewer)
  return {
    is: 1,
    have: Number(standsInGroup(viewer, course)),
    txt1: `${offer.size}人团`,
    txt2: `拼团立省${(priceOf(course) - offer.price) / 100}元`,
    end_time: offer.ends,
    price: offer.price,
    new_price,
    vipyuouhui: offer.price - new_price,
  }
}

export function detailOf(course: Course, viewer?: Member): CourseDetail {
  const { id, project_type, title, cover_thumb, price, is_vip, is_cat, name, head_img } = courseRow(course, viewer)
  const study = studyOf(viewer?.id, course.id)
  const kept = viewer && favouritesOf(viewer.id).some(one => one.kind === FavouriteKind.course && one.id === course.id)
  return {
    ...{ id, project_type, title, cover_thumb, price, is_vip, is_cat },
    ...zonePrices(course),
    content: course.introduction,
    info_thumb: course.pictures,
    pilot_radio: course.trailer ?? '',
    pilot_thumb: '',
    member_id: course.teacherId,
    member: { name, head_img, is_live: '' },
    validity: '永久有效',
    project_time: approvedChapters(course).length,
    materials: study || viewer?.id === course.teacherId ? (course.materials?.address ?? '') : '',
    is_have: Number(!!study),
    is_coll: Number(!!kept),
    is_trtc: Number(!!course.practical),
    is_events: study && (course.practical || hasExams(course.id)) ? (study.advanced ? 2 : 1) : 0,
    advance_price: ADVANCE_FEN,
    groups: groupOffer(course, viewer),
    open_detail_invite: Number(!!course.invitesNeeded),
    mobile_back: 0,
    iscoupons: 1,
    ...(viewer?.id === course.teacherId && editableFields(course)),
  }
}

answer(courseDetail, ({ project_id, tuiguang }, viewer) => {
  const course = courseFor(viewer, project_id)
  if (!course) return goneFor(viewer, NO_COURSE, courseById(project_id)?.teacherId)
  course.views++
  clicked(tuiguang, course)
  recordVisit(viewer, 'course', course.id)
  return { response_data: detailOf(course, viewer) }
})

answer(recommendedCourses, ({ project_id }, viewer) => {
  const shown = courseById(project_id)
  const akin = courses().filter(one => one !== shown && one.classId === shown?.classId && !owns(viewer?.id, one.id))
  return { response_data: { lists: akin.slice(0, 3).map(course => courseRow(course, viewer)) } }
})

forMembers(joinBargain, ({ project_id }, member) => {
  const course = forOneself(member, project_id)
  if (course instanceof Refusal) return course
  if (!course.bargain) return refuse('该课程暂无砍价活动')
  const bargain = bargainOf(member.id, course)
  if (bargain && !isOver(bargain)) return refuse('您已参与该课程的砍价', BargainCode.joined)
  startBargain(member, course)
})
