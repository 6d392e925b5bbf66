import { inboxOf } from '@server/world/chat/notices'
import { attendeeOf, enrolledIn, seatIn } from '@server/world/courses/enrolments'
import type { Member } from '@server/world/account/members'
import { offlineCourseById } from '@server/world/courses/offlineCourses'
import { daysAgo } from '@server/world/state'
import { ANCHOR, CLIENT, showPart, startApp } from '@test/app'
import { ask } from '@test/asking'
import { phone } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { offlineCourseDetail } from '@/features/courses/enrolment/api'
import { followCode } from '@/features/kit/scanning/followCode'
import DataListEnrolmentAttendance from './DataListEnrolmentAttendance.vue'

const STUDENTS = '/pages/min/Organizer/student'
const NOTICE = '/pages/min/Organizer/push_message'

test('a sponsor writes to and calls the students, also the first members', async () => {
  const app = await startApp('/pages/min/Organizer/index/index', {}, { as: ANCHOR })
  await app.tap('学员')
  await app.tap('致电林晓')
  await app.wait(1100)
  await app.tap('发信息', 0)
  expect([phone.opened, app.query()]).toEqual([['tel:13800000001'], { conversationID: 'C2C1', type: '9' }])
})

test('an entry code names its guest and their class, and lets them in on its days only, as long as the seat is theirs', async () => {
  const app = await startApp('/pages/min/Organizer/index/index', {}, { as: ANCHOR })
  const course = offlineCourseById(301)!
  const [first, second] = enrolledIn(course).map(one => attendeeOf(one)!) as [Member, Member]
  const codeOf = async ({ id }: Member) =>
    (await ask(id, offlineCourseDetail, { id: course.id, type: 0, order_id: 0 })).data!.erurl!
  const codes = { first: await codeOf(first), second: await codeOf(second) }
  async function scan(code: string) {
    followCode(code)
    await app.wait(100)
    const read = app.all('[role=status]').map(({ textContent }) => textContent)
    expect(app.route()).toBe(STUDENTS)
    await app.back()
    return read
  }
  const title = `《${course.title}》`
  expect(await scan(codes.first)).toEqual([expect.stringMatching(`^不能入场.*${title}.*还没到开课日期`)])
  course.starts = daysAgo(0) + 60
  expect(await scan(codes.first)).toEqual([expect.stringMatching(`^可以入场${first.name}.*${title}`)])
  expect(await scan(codes.second)).toEqual([expect.stringMatching(`^可以入场${second.name || second.nickname}`)])
  course.starts = daysAgo(10)
  expect(await scan(codes.first)).toEqual([expect.stringMatching('^不能入场.*课程已结束')])
  seatIn(course, first)!.status = 'refunded'
  expect(await scan(codes.first)).toEqual([expect.stringMatching('^不能入场这个席位已取消')])
})

test('a notice reaches the students, and blanks are none', async () => {
  const app = await startApp('/pages/min/Organizer/index/index', {}, { as: ANCHOR })
  await app.tap('发送通知')
  await app.type('请输入通知内容', '  ')
  await app.tap('发送')
  expect([app.toast(), app.requests('sponsorPush').length]).toEqual(['请输入通知内容', 0])
  await app.type('请输入通知内容', '明天见')
  await app.tap('发送')
  expect([app.toast(), inboxOf(1).notices[0]?.text]).toEqual(['发送成功', '《催眠技术三日工作坊》明天见'])
  await app.wait(800)
  expect(app.route()).not.toBe(NOTICE)
})

test('nobody but the sponsor has the list, or sends', async () => {
  const app = await startApp(STUDENTS, { id: 301 }, { as: CLIENT })
  expect(app.text()).toContain('只有该课程的主办方')
  await app.open(NOTICE, { id: 301 })
  await app.type('请输入通知内容', '明天见')
  await app.tap('发送')
  expect([app.toast(), app.route()]).toEqual(['只有该课程的主办方可以进行此操作', NOTICE])
})

test.for([
  [{ istrue: 1, order_status: 2 }, /未上课\s*发信息$/],
  [{ istrue: '1', order_status: '3' }, /未上课\s*发信息\s*已上课$/],
  [{ istrue: 2, order_status: 3 }, /已上课\s*发信息$/],
  [{ istrue: 0, order_status: 3 }, /今天\s*发信息$/],
] as const)('who has paid, with %j', async ([row, shown]) => {
  const onBtnListTaps = vi.fn()
  const data_list = [{ member_id: 201, nickname: '甲', pay_time: '今天', ...row }]
  const app = await showPart(() => h(DataListEnrolmentAttendance, { data_list, onBtnListTaps }))
  expect(app.text()).toMatch(shown)
  await app.tap('发信息')
  expect(onBtnListTaps.mock.calls).toEqual([[data_list[0], 0, 2]])
})

test('nobody is offered a chat with themselves', async () => {
  const data_list = [{ nickname: '林晓', member_id: 1, istrue: 1 }]
  const app = await showPart(() => h(DataListEnrolmentAttendance, { data_list }), { as: CLIENT })
  expect(app.text()).toMatch(/林晓.*未上课\s*$/)
})
