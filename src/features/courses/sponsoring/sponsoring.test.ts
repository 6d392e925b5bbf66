import { inboxOf } from '@server/world/chat/notices'
import { attendeeOf, enrolledIn, seatIn } from '@server/world/courses/enrolments'
import { offlineCourseById } from '@server/world/courses/offlineCourses'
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

test('each guest’s entry code names them to the sponsor, and lets nobody in who has left', async () => {
  const app = await startApp('/pages/min/Organizer/index/index', {}, { as: ANCHOR })
  const course = offlineCourseById(301)!
  const scan = async (guest: number) => {
    const { data } = await ask(guest, offlineCourseDetail, { id: course.id, type: 0, order_id: 0 })
    return () => (followCode(data!.erurl!), app.wait(100))
  }
  const [first, second] = enrolledIn(course).map(one => attendeeOf(one)!)
  const [showFirst, showSecond] = [await scan(first!.id), await scan(second!.id)]
  for (const [show, guest] of [
    [showFirst, first],
    [showSecond, second],
  ] as const) {
    await show()
    expect([app.route(), app.text()]).toEqual([
      STUDENTS,
      expect.stringContaining(`${guest!.name || guest!.nickname}已报课，可以入场`),
    ])
    await app.back()
  }
  seatIn(course, first)!.status = 'refunded'
  await showFirst()
  expect(app.text()).toContain('不能入场')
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
