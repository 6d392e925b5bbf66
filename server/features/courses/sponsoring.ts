import { formatTime } from '@/core/time'
import * as api from '@/features/courses/sponsoring/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { tellParty } from '@server/world/chat/notices'
import { attendeeOf, enrolledIn, type Enrolment, mobileOf } from '@server/world/courses/enrolments'
import { hasEnded, offlineCourseById } from '@server/world/courses/offlineCourses'
import { daysAgo, endOfDay } from '@server/world/state'

const ANCHOR = '13800000003'
examples({
  '/pages/min/Organizer/student': { query: { id: 301 }, as: ANCHOR },
  '/pages/min/Organizer/push_message': { query: { id: 301 }, as: ANCHOR },
})

const LONGEST_NOTICE = 30
const NOT_YOURS = refuse('只有该课程的主办方可以进行此操作')

const sponsored = (member: Member, id: unknown) => {
  const course = offlineCourseById(id)
  return course?.sponsorId === member.id ? course : undefined
}

function studentRow(one: Enrolment): api.SponsorStudentRecord {
  const member = attendeeOf(one)
  return {
    name: one.detail.student?.name ?? (member?.name || member?.nickname),
    mobile: mobileOf(one),
    head_img: member?.head_img ?? '',
    member_id: member?.id ?? '',
  }
}

/** What the organiser reads after scanning a student's code: they may have come on a wrong day, or to a wrong class. */
function entryWith(one: Enrolment | undefined): api.Entry {
  if (!one) return { status: 0, txt: '这个席位已取消或改签' }
  const { course } = one.detail
  const isEarly = course.starts > endOfDay(daysAgo(0))
  const why = course.cancelled ? '课程已取消' : hasEnded(course) ? '课程已结束' : isEarly ? '还没到开课日期' : ''
  const seat = `${studentRow(one).name}报的是《${course.title}》，${formatTime(course.starts, 'MM-DD')}开课`
  return { status: Number(!why), txt: [seat, why].filter(Boolean).join('，') }
}

forMembers(api.courseStudents, (fields, member) => {
  const course = sponsored(member, fields.id)
  if (!course) return NOT_YOURS
  const seats = enrolledIn(course)
  const entry = fields.guest ? entryWith(seats.find(({ id }) => same(id, fields.guest))) : undefined
  return { ...paged(seats.map(studentRow), fields), entry }
})

forMembers(api.notifyStudents, ({ id, title, content }, member) => {
  const course = sponsored(member, id)
  if (!course) return NOT_YOURS
  const text = content.trim()
  if (!text || text.length > LONGEST_NOTICE) return refuse('通知内容须为1至30个字')
  const page = routeText('/pages/min/Organizer/item', { id: course.id })
  for (const student of enrolledIn(course).flatMap(one => attendeeOf(one) ?? []))
    tellParty(student.id, { title, text: `《${course.title}》${text}` }, page)
})
