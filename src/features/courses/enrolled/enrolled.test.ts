import { PayType } from '@/features/money/payment/payTypes'
import { memberById } from '@server/world/account/members'
import { enrolmentOf, enrolmentsOf, isEnrolled, places } from '@server/world/courses/enrolments'
import { offlineCourseById, SampleClass } from '@server/world/courses/offlineCourses'
import { owns } from '@server/world/courses/studies'
import { orderRecording, pastShows } from '@server/world/live/recordings'
import { type Order, settle } from '@server/world/orders/orders'
import { resetWorld } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, FACE_CHECK_DUE, startApp } from '@test/app'
import { ask } from '@test/asking'
import { checkOut } from '@test/paying'
import { phone } from '@test/phone'
import { describe, expect, test } from 'vitest'
import { enrolInClass } from '@/features/courses/enrolment/api'
import { cancelEnrolment, rate, ratingOf } from './api'

const MINE = '/pages/min/Organizer/order_m/order_m'
const OTHERS = '/pages/min/Organizer/order_m/order_m2'
const RATING = '/pages/min/Organizer/order_m/o_item'
const LIST = '/pages/min/Organizer/index/index'

const client = () => memberById(1)!
const hasSeat = (member: number) => isEnrolled(memberById(member), offlineCourseById(SampleClass.forStudents)!)
/** A button in the row with this title. */
const buttonIn = (app: App, title: string, text: string) =>
  [
    ...app
      .all('article')
      .find(row => row.textContent.includes(title))!
      .querySelectorAll('button'),
  ].find(button => button.textContent.trim() === text)!

describe('the enrolments', () => {
  const mine = () => startApp(MINE, {}, { as: CLIENT })

  test('read every state, the projects first', async () => {
    const app = await mine()
    expect(app.text()).toMatch(
      /系列课程.*Belvane亲子陪伴师项目.*我的课程.*已报课催眠技术.*取消报课改签报课时间.*催眠师年度研修会.*分享.*课程已取消园艺.*取消报课.*已上课自我催眠.*已退款青春期.*已改签舞动.*已上课倾听技巧.*已上课讲师共修/,
    )
  })

  test('one is cancelled after a yes that names the class, its money and the rules', async () => {
    const app = await mine()
    buttonIn(app, '催眠技术', '取消报课').click()
    await app.wait()
    expect(app.text()).toMatch(/放弃“催眠技术[^”]*”的席位吗？¥[\d.]+ 将原路退回。\s*1\. 开课前可以取消/)
    await app.tap('再想想')
    expect(isEnrolled(client(), offlineCourseById(301)!)).toBe(true)
    buttonIn(app, '催眠技术', '取消报课').click()
    await app.wait()
    await app.tap('取消报课')
    expect([app.toast(), isEnrolled(client(), offlineCourseById(301)!)]).toEqual(['取消成功', false])
    expect(app.text()).toContain('已退款催眠技术')
  })

  test('what the sponsor has called off goes back at once', async () => {
    const app = await mine()
    buttonIn(app, '园艺', '取消报课').click()
    await app.wait()
    expect([app.toast(), client().coins]).toEqual(['取消成功', 69_900])
  })

  test('hold a seat that somebody else has got the member, who cannot give it back', async () => {
    const app = await startApp(MINE, {}, { as: FACE_CHECK_DUE })
    expect(app.text()).toContain('暂无内容')
    const student = { zixun_222: 2, name2: '何一帆', mobile2: FACE_CHECK_DUE } as const
    await ask(3, enrolInClass, { id: SampleClass.forStudents, minge_222: 1, ...student })
    await app.wait(100)
    expect(app.text()).toMatch(/已报课倾听师面授班/)
    expect(app.text()).not.toMatch(/取消报课|改签/)
  })

  test('"改签" leads to the courses that may be had instead', async () => {
    const app = await mine()
    buttonIn(app, '催眠技术', '改签').click()
    await app.wait()
    expect(app.text()).toContain('每次改签收取手续费，最高 ¥50.00')
    await app.tap('改签')
    expect([app.route(), app.query()]).toEqual([LIST, { type: '1', change_id: '301', is_open: '0', order_id: '7200' }])

    for (const text of ['父母成长沙龙', '改签', '改签券', '线下课免费改签']) await app.tap(text)
    await app.wait(1000)
    await checkOut(app)
    await app.wait(300)
    await app.tap('确定')
    await app.wait(400)
    expect([app.routes(), buttonIn(app, '催眠技术', '评价')]).toEqual([[MINE], undefined])
  })

  test('a place that paid for a seat comes back with it', async () => {
    resetWorld()
    const { left } = places()[0]!
    await ask(3, enrolInClass, { id: SampleClass.forStudents, type: 1, minge_222: 1 })
    expect(places()[0]!.left).toBe(left - 1)
    const [seat] = enrolmentsOf(memberById(3)!)
    expect((await ask(3, cancelEnrolment, { order_id: seat!.id })).code).toBe(1)
    expect([places()[0]!.left, hasSeat(3)]).toEqual([left, false])
  })

  test('a course that came with a refunded class goes too', async () => {
    await mine()
    const order = enrolmentOf(client(), 7200)!
    order.kind.paid(order, client())
    expect(owns(1, 2)).toBe(true)
    await ask(1, cancelEnrolment, { order_id: 7200 })
    expect(owns(1, 2)).toBe(false)
  })
})

describe('a rating', () => {
  test('takes all stars once, and then comments', async () => {
    const app = await startApp(RATING, { id: 7204, type: 1 }, { as: CLIENT })
    const give = async (...stars: number[]) => {
      for (const [group, count] of stars.entries()) await app.tap(`${count}星`, group)
    }
    await give(5, 4)
    await app.tap('提交')
    expect([app.toast(), app.requests('course_comment').length]).toEqual([expect.stringContaining('请花几秒钟'), 0])
    await give(5, 4, 3)
    await app.tap('匿名')
    await app.tap('提交')
    expect([app.toast(), app.text()]).toEqual(['评价成功', expect.stringContaining('我的评价')])
    await app.type(app.all('textarea')[0]!.getAttribute('placeholder')!, '  ')
    await app.tap('提交')
    expect(app.toast()).toBe('请输入内容')
    await app.type(app.all('textarea')[0]!.getAttribute('placeholder')!, '很安心')
    await app.tap('提交')
    await app.open(RATING, { id: 7204, type: 1 })
    expect(app.text()).toContain('感悟：很安心')
    expect(enrolmentOf(client(), 7204)!.detail.rating).toEqual({ stars: [5, 4, 3], anonymous: true, comments: ['很安心'] })
  })

  test('waits until the class was held', async () => {
    await startApp(MINE, {}, { as: CLIENT })
    const stars = { zbf_score: 5, js_score: 5, zj_score: 5, comment: '', is_have: 0 }
    expect(await ask(1, rate, { id: 7200, ...stars })).toMatchObject({ code: 0, msg: '课程结束后才能评价' })
    expect((await ask(1, rate, { id: 7204, ...stars })).code).toBe(1)
  })

  test("is nobody else's", async () => {
    const app = await startApp(RATING, { id: 7204, type: 1 }, { as: COUNSELLOR })
    expect(app.text()).toContain('报课记录不存在')
    expect([(await ask(2, ratingOf, { id: 7204 })).data, (await ask(2, rate, { id: 7204 })).code]).toEqual([undefined, 0])
  })
})

test('whoever comes has the class in their list, the next one first, and whoever got them the seat reads their name', async () => {
  const CLASSES = '/pages/GroundCourse/wo-k'
  const seat = { id: SampleClass.forStudents, type: 1, minge_222: 1, zixun_222: 2, name2: '小林', mobile2: CLIENT } as const
  const app = await startApp(CLASSES, {}, { as: CLIENT })
  await ask(3, enrolInClass, seat)
  await app.open(CLASSES)
  expect(app.all('em').map(days => days.textContent)).toEqual(['6', '6', '13', '42'])
  const sponsor = await startApp(CLASSES, {}, { as: ANCHOR })
  await ask(3, enrolInClass, seat)
  await sponsor.open(CLASSES)
  expect(sponsor.all('article')).toEqual([])
  await sponsor.open(MINE)
  expect(sponsor.text()).toMatch(/倾听师面授班（第 12 期）\s*学员：小林/)
})

test('a bought live class entitles to one seat, which reads free and needs no popup', async () => {
  const app = await startApp(MINE, { istype: 5 }, { as: CLIENT })
  await app.tap('查看详情')
  expect(app.text()).toMatch(/订单详情.*支付金额¥399\.00.*线下复训可免费参加一次/)
  await app.back()
  for (const text of ['报课', '呼吸与放松一日课']) await app.tap(text)
  expect(app.text()).toMatch(/呼吸与放松一日课免费/)
  await app.tap('立即报课')
  await app.wait(300)
  expect(app.text()).toContain('恭喜你，报课成功！')
  expect(isEnrolled(client(), offlineCourseById(SampleClass.affordable)!)).toBe(true)
  await app.tap('确定')
  await app.wait(400)
  expect(app.text()).toMatch(/已报课\s*呼吸与放松一日课/)
  await app.back()
  expect(app.text()).toMatch(/^网络直播课程/)
  expect(app.text()).not.toMatch(/(?<!我的)报课/)
})

test('a bought recording stands among the live classes, and plays from there', async () => {
  const recording = () => pastShows().find(show => show.recording.fen)!
  const world = () => settle(orderRecording(recording(), client()) as Order, PayType.wechat)
  const app = await startApp(MINE, { istype: 5 }, { as: CLIENT, world })
  await app.tap(recording().title)
  expect(app.text()).toContain('直播回放 1')
})

test('a salon shows the way; a recorded course opens', async () => {
  const app = await startApp(OTHERS, {}, { as: CLIENT })
  await app.tap('导航', 0)
  expect([app.text(), phone.opened]).toEqual([
    expect.stringMatching(/待学习.*已取消.*已学习/),
    [expect.stringContaining('mlat=39.89')],
  ])
  await app.open(OTHERS, { istype: 2 })
  await app.tap('倾听师成长营')
  expect([app.route(), app.query()]).toEqual(['/pages/course/courseDetail/index', { open_id: '20' }])
})

test('the demonstration videos open to counsellors only', async () => {
  const [HUB, VIDEOS] = ['/pages/min/wo-ke/wo-ke', '/pages/min/audio/index'] as const
  const app = await startApp(HUB, {}, { as: CLIENT })
  await app.tap('视频示范课')
  expect([app.toast(), app.route()]).toEqual(['视频示范课仅对通过认证的咨询师开放', HUB])
  const counsellors = await startApp(HUB, {}, { as: COUNSELLOR })
  await counsellors.tap('视频示范课')
  expect(counsellors.route()).toBe(VIDEOS)
})
