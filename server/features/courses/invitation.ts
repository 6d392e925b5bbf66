import { formatTime } from '@/core/time'
import { claimFree, inviteeList, inviteProgress, InviteStatus } from '@/features/courses/purchase/api'
import { CourseMode } from '@/features/money/checkout/purchase'
import { same } from '@/platform/basics'
import { forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { isYetToSignIn } from '@server/world/account/logins'
import { type Member, memberById } from '@server/world/account/members'
import { accountsOf } from '@server/world/account/persons'
import { singlePrice } from '@server/world/courses/coursePrices'
import { type Course, courseById, Sample } from '@server/world/courses/courses'
import { grantCourse, invitees, owns } from '@server/world/courses/studies'
import { state } from '@server/world/state'
import { forOneself } from './purchase'

examples({ '/pages/course/courseDetail/yxpd': { query: { open_id: Sample.invited } } })

/** "member course" */
const claimed = state(() => new Set<string>())

const guestsOf = (member: Member, courseId: unknown) =>
  invitees().filter(one => one.inviter === member.id && same(one.course, courseId))

function statusOf(member: Member, course: Course) {
  if (accountsOf(member).some(account => claimed().has(`${account} ${course.id}`))) return InviteStatus.claimed
  if (!course.invitesNeeded || owns(member.id, course.id)) return InviteStatus.closed
  return guestsOf(member, course.id).length < course.invitesNeeded ? InviteStatus.underWay : InviteStatus.earned
}

forMembers(inviteProgress, ({ project_id }, member) => {
  const course = courseById(project_id)
  if (!course?.invitesNeeded) return refuse('该课程未参加0元学课活动')
  const needed = course.invitesNeeded
  const joined = guestsOf(member, course.id).length
  const status = statusOf(member, course)
  const outlook = [
    `再邀请${needed - joined}位好友，即可免费学习`,
    '邀请已达成，快来领取吧',
    '课程已放入“我的课程”',
    '你已拥有该课程',
  ]
  return {
    data: {
      status,
      progress: Math.min(100, Math.floor((joined * 100) / needed)),
      progress_content: `《${course.title}》已邀请${joined}位好友`,
      progress_content_2: outlook[status],
      rule: `1. 把邀请链接发给还没有注册的好友。\n2. 每有一位好友通过链接注册，进度就前进一步。\n3. 邀请满${needed}位即可免费领取，每门课程限领一次。`,
      price: singlePrice(course, member, CourseMode.own),
      title: course.summary,
      title_sub: `${member.nickname}邀你一起学《${course.title}》`,
    },
  }
})

forMembers(inviteeList, ({ project_id, ...paging }, member) => {
  const list = paged(guestsOf(member, project_id), paging).data.map(({ guest, at }) => {
    const member = memberById(guest)!
    const registered_time = formatTime(at, 'YYYY-MM-DD HH:MM')
    return { name: member.nickname, head_img: member.head_img, registered_time, has_logged_in: Number(!isYetToSignIn(member)) }
  })
  return { data: { list } }
})

forMembers(claimFree, ({ project_id }, member) => {
  const course = forOneself(member, project_id)
  if (course instanceof Refusal) return course
  if (statusOf(member, course) !== InviteStatus.earned) return refuse('邀请人数还不够')
  claimed().add(`${member.id} ${course.id}`)
  grantCourse(member.id, course)
  return { msg: '领取成功' }
})
