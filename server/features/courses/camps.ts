import { formatTime } from '@/core/time'
import * as api from '@/features/courses/camps/api'
import { answer, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { video } from '@server/samples/addresses'
import { goneFor } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { campById, camps, isOver } from '@server/world/courses/camps'
import { isEnrolled, placesFor } from '@server/world/courses/enrolments'
import { isOffered, progressOf } from '@server/world/courses/offlineCourses'
import { mentions } from '@server/world/keywords'

examples({
  '/pages/min/Du/healingCamp/healingCamp': { visitors: true },
  '/pages/min/Du/online_healing_camp/online_healing_camp': { query: { open_id: 1 }, visitors: true },
})

const KINDS: Record<number, string> = { 1: '成长营', 2: '自助营', 3: '亲子营' }

answer(api.healingCamps, ({ keywords, ...paging }) => {
  const found = camps().filter(
    camp => !isOver(camp) && isOffered(camp.course) && mentions(keywords, camp.course.title, camp.summary),
  )
  const { count, data } = paged(found, paging)
  return {
    count,
    data: data.map(({ id, kind, course }) => ({
      id,
      thumb: course.picture,
      type: kind,
      type_name: KINDS[kind],
      title: course.title,
      price_now: course.price,
    })),
  }
})

const RULES = `开营前可以取消报名，款项原路退回。

请保护同伴的隐私：小组里说的话，留在小组里。
每位学员可以邀请家人一起参加。`

answer(api.healingCampInfo, ({ id }, viewer) => {
  const camp = campById(id)
  if (!camp || !(isOffered(camp.course) || isEnrolled(viewer, camp.course)))
    return goneFor(viewer, refuse('疗愈营不存在'), camp?.course.sponsorId, camp?.course.teacherId)
  const { course } = camp
  const teacher = memberById(course.teacherId)!
  return {
    info: {
      project_id: course.id,
      title: course.title,
      time: `${formatTime(course.starts)}，每晚 ${formatTime(course.starts, 'HH:MM')}`,
      head_img: teacher.head_img,
      name: teacher.nickname,
      about: `${camp.summary}。\n${course.introduction}`,
      rule: RULES,
      thumb: course.picture,
      video: video(camp.id),
      price: course.price,
      minge: placesFor(viewer, course).reduce((all, { left }) => all + left, 0),
      is_me: Number(isEnrolled(viewer, course)),
      jindunow: progressOf(course),
    },
  }
})
