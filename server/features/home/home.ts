import { formatTime } from '@/core/time'
import { caseLibrary } from '@/features/content/articles/api'
import { Occasion, todaysOccasion } from '@/features/home/greetings/api'
import * as api from '@/features/home/homeTab/api'
import { Kind } from '@/features/money/coupons/kinds'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { flyer } from '@server/samples/addresses'
import { inboxOf } from '@server/world/chat/notices'
import { cases } from '@server/world/content/articles'
import { caseRow } from '@server/world/content/rows'
import { counsellorById } from '@server/world/counselling/counsellors'
import { classesToCome } from '@server/world/courses/enrolments'
import { hasBegun } from '@server/world/courses/offlineCourses'
import { hasBirthday } from '@server/world/money/buyers'
import { couponsOf } from '@server/world/money/coupons'
import { daysAgo, state } from '@server/world/state'

export const site = state(() => ({ silence: 0 }))
answer(api.siteConfig, () => ({ data: site() }))

answer(caseLibrary, fields =>
  paged(
    cases()
      .filter(one => !Number(fields.type) || one.tagIds.includes(Number(fields.type)))
      .map(caseRow),
    fields,
  ),
)

forMembers(api.enrolmentNotices, (_, member) => {
  const soon = classesToCome(member)
    .map(({ detail }) => detail.course)
    .filter(course => !hasBegun(course) && course.starts < daysAgo(-3))
  if (!soon.length) return refuse('暂无通知')
  return { data: soon.map(({ title, starts }) => `您报名的《${title}》将于 ${formatTime(starts, 'MM-DD')} 开课`) }
})

forMembers(api.publishingNotice, (_, member) => {
  if (counsellorById(member.id)?.introduction === '') return { code: 2, type: 1, msg: '完善个人简介，让来访者更了解您' }
})

/** Asks for the member's city in a box that must be answered. So it spares newcomers, and those who look for help at night. */
forMembers(api.cityCheck, (_, { city_id, since }) =>
  city_id || since > daysAgo(1) || new Date().getHours() < 7 ? {} : refuse('请完善您所在的城市，以便为您推荐身边的服务'),
)

forMembers(api.moneyNotices, (_, { id }) => ({ data: inboxOf(id).money.splice(0) }))

forMembers(api.membershipCoupons, (_, member) => {
  const fresh = couponsOf(member).filter(({ definition, announced }) => definition.kind === Kind.membership && !announced)
  for (const coupon of fresh) coupon.announced = true
  const count = fresh.length
  return { data: { count, img: flyer(6, '会员专属礼券', `${count} 张优惠券待查看`) } }
})

const HOLIDAYS: Record<string, [title: string, wish: string]> = {
  '01-01': ['新年快乐', '愿你被这一年温柔以待'],
  '05-01': ['劳动节快乐', '辛苦了，好好歇一歇'],
  '05-25': ['爱自己的日子', '今天，把自己放在第一位'],
  '10-01': ['假期愉快', '去见想见的人，看想看的风景'],
}

answer(todaysOccasion, (_, member) => {
  if (member && hasBirthday(member)) return { code: Occasion.birthday, msg: '生日快乐' }
  const holiday = HOLIDAYS[formatTime(daysAgo(0), 'MM-DD')]
  return holiday ? { response_data: { thumb: flyer(4, ...holiday) } } : refuse('今天没有节日')
})

examples({ '/pages/home/index_new': { visitors: true }, '/pages/home/index': { visitors: true } })
