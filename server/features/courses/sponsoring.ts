import * as api from '@/features/courses/sponsoring/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { tellParty } from '@server/world/chat/notices'
import { attendeeOf, enrolledIn, type Enrolment, mobileOf } from '@server/world/courses/enrolments'
import { offlineCourseById } from '@server/world/courses/offlineCourses'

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

forMembers(api.courseStudents, (fields, member) => {
  const course = sponsored(member, fields.id)
  if (!course) return NOT_YOURS
  const seats = enrolledIn(course)
  const scanned = seats.find(({ id }) => same(id, fields.guest))
  return { ...paged(seats.map(studentRow), fields), ...(scanned && { guest: studentRow(scanned) }) }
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
