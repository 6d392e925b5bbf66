import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { enrolmentsOf, isEnrolled, places } from '@server/world/courses/enrolments'
import { offlineCourseById, SampleClass } from '@server/world/courses/offlineCourses'
import { couponsOf, Def } from '@server/world/money/coupons'
import { daysAgo, resetWorld } from '@server/world/state'
import { ANCHOR, type App, CLIENT, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { unheard } from '@test/network'
import { checkOut, typePin } from '@test/paying'
import { describe, expect, test } from 'vitest'
import { buyProject, enrolInClass, type EnrolmentRequest, rebook, retrain } from './api'

const CATALOGUE = '/pages/GroundCourse/GroundCourse'
const COURSE = '/pages/min/Organizer/item'
const LIST = '/pages/min/Organizer/index/index'
const MINE = '/pages/min/Organizer/order_m/order_m'

const client = () => memberById(1)!
const hasSeat = (id: number, member = 1) => isEnrolled(memberById(member), offlineCourseById(id)!)
const openCourse = (id: number, query: object = {}, o?: Start) => startApp(COURSE, { id, ...query }, { as: CLIENT, ...o })
const sent = (app: App, path: string) => app.requests(path).map(({ fields }) => fields)

async function payInCoins(app: App) {
  for (const text of ['Quarni币支付', '立即付款']) await app.tap(text)
  await typePin(app)
}

test.for([
  [CATALOGUE, SampleClass.forStudents, '成长课程券', 45_000, '倾听师面授班'],
  [CATALOGUE, SampleClass.forStudents, '线下工作坊代金券', 28_000, '倾听师面授班'],
  [COURSE, SampleClass.forStudents, '成长课程券', 45_000, '倾听师面授班'],
  [COURSE, SampleClass.project + 1, '成长课程券', 195_000, 'Belvane家庭疗愈师项目'],
] as const)('%s enrols in %i and leads to the enrolments; with "%s" it costs %i fen', async ([route, id, coupon, due, title]) => {
  const app = await startApp(route, { id }, { as: CLIENT, world: () => void (client().coins = 200_000) })
  await app.tap('立即报课', route === CATALOGUE ? 2 : 0)
  await app.tap('自用')
  await checkOut(app, coupon)
  await payInCoins(app)
  await app.wait(300)
  expect(app.text()).toMatch(/恭喜你，(报课|购买)成功！/)
  expect([hasSeat(id), client().coins]).toEqual([true, 200_000 - due])
  await app.tap('确定')
  await app.wait(400)
  expect([app.route(), app.text()]).toEqual([MINE, expect.stringMatching(RegExp(`已报课\\s*${title}`))])
})

describe('the catalogue', () => {
  test('a student is enrolled by name and number, and the buyer can still come too', async () => {
    const app = await startApp(CATALOGUE, {}, { as: CLIENT })
    await app.tap('立即报课', 3)
    await app.type('学员姓名', '小林')
    await app.type('学员手机号码', '13900001111')
    await checkOut(app)
    await payInCoins(app)
    expect(sent(app, '/addOrderDataV1')).toMatchObject([{ name2: '小林', mobile2: '13900001111', zixun_222: '2', type: '0' }])
    expect([hasSeat(SampleClass.affordable), enrolmentsOf(client())[0]!.detail.student?.name]).toEqual([false, '小林'])
  })

  test('a course without places never offers those of another', async () => {
    const app = await startApp(CATALOGUE, {}, { as: ANCHOR })
    await app.tap('立即报课', 3)
    expect(app.text()).toContain('选择名额')
    await app.back()
    await app.tap('立即报课', 1)
    expect(app.text()).not.toContain('选择名额')
  })

  test('who has a seat, and where none is left, is said in place of the button', async () => {
    const app = await startApp(CATALOGUE, {}, { as: CLIENT })
    expect(app.text()).toMatch(/催眠技术三日工作坊[^北]*已报课 北京.*沙盘体验小组[^上]*名额已满 上海/)
    // Nor can an enrolment move to a full course: the list for it leaves that out.
    await app.open(LIST, { type: 1, change_id: 301 })
    expect(app.text()).toContain('呼吸与放松一日课')
    expect(app.text()).not.toContain('沙盘体验小组')
  })

  test('a free class is settled at once', async () => {
    const app = await startApp(CATALOGUE, {}, { as: CLIENT })
    await app.tap('立即报课', 1)
    await checkOut(app)
    await app.wait(300)
    expect([app.text(), hasSeat(303)]).toEqual([expect.stringContaining('恭喜你，报课成功！'), true])
  })
})

describe("a course's page", () => {
  test('a free class is shown as taken where only the reply was lost', async () => {
    const app = await openCourse(303, {}, { replies: { addOrderDataV1: unheard(enrolInClass) } })
    await app.tap('立即报课')
    await checkOut(app)
    expect([app.toast(), app.text()]).toEqual(['网络连接失败', expect.stringContaining('改签')])
  })

  test('a place pays for a project, and is spent', async () => {
    const app = await openCourse(SampleClass.project, { tt: 2, from_member_id: 2 }, { as: ANCHOR })
    expect(app.text()).not.toMatch(/讲师：|主办方|最大报名人数/)
    for (const text of ['立即报课', '选择名额', '确定']) await app.tap(text)
    await checkOut(app)
    await app.wait(300)
    expect(app.text()).toContain('恭喜你，报课成功！')
    expect(sent(app, '/BelvProjectOrder')).toMatchObject([{ minge_222: '1', from_id: '2', zixun_222: '1' }])
    expect(places().find(place => place.title === '项目名额')?.left).toBe(0)
  })

  test('an order of 0 needs no payment box, and a paid project has words of its own', async () => {
    const replies = { addOrderDataV1: { code: 1, orderno: 'X', quarni_price: '0' } }
    const app = await openCourse(302, {}, { replies })
    await app.tap('立即报课')
    await checkOut(app)
    await app.wait(300)
    expect([app.text(), app.all('[data-order]')]).toEqual([expect.stringContaining('恭喜你，报课成功！'), []])
    // Not every link says that it leads to a project.
    await app.open(COURSE, { id: SampleClass.project + 1 })
    client().coins = 200_000
    await app.tap('立即报课')
    await checkOut(app)
    await payInCoins(app)
    await app.wait(300)
    expect(app.text()).toContain('恭喜你，购买成功！')
  })

  test('only who is enrolled sees whom to call', async () => {
    const app = await openCourse(302)
    expect(app.text()).toMatch(/主办方听松心理工作室/)
    await app.tap('联系主办方')
    expect(app.toast()).toBe('请先报课')
    await app.open(COURSE, { id: 301 })
    expect(app.text()).toMatch(/知远催眠中心13800000003.*推荐人苏静宜13800000002/)
    expect(app.text()).not.toContain('立即报课')
    block(2, 1)
    await app.open(COURSE, { id: 301 })
    expect(app.text()).toContain('知远催眠中心13800000003')
    expect(app.text()).not.toContain('推荐人')
  })

  test.for([
    [302, '立即报课', false],
    [SampleClass.full, '名额已满', true],
    [304, '立即报课', false],
    [SampleClass.held, undefined, undefined],
  ] as const)('of class %i the button reads %s', async ([id, text, disabled]) => {
    const app = await openCourse(id)
    const button = app.all('.actions button')[0] as HTMLButtonElement | undefined
    expect([button?.textContent, button?.disabled]).toEqual([text, disabled])
  })

  test('one that was called off lets nobody in', async () => {
    const app = await openCourse(SampleClass.calledOff)
    expect(app.text()).toContain('课程已取消')
    expect(app.all('[alt=入场二维码]')).toEqual([])
    const visitor = await startApp(COURSE, { id: SampleClass.calledOff })
    expect(visitor.text()).not.toContain('立即报课')
  })

  test('a visitor is asked to sign in before the popup opens', async () => {
    const app = await startApp(COURSE, { id: 302 })
    await app.tap('立即报课')
    expect([app.toast(), app.all('[role=dialog]')]).toEqual(['未登录', []])
  })

  test('an enrolment moves here: with a coupon for nothing, else for the fee of this class', async () => {
    const into = { idRebook: 1, order_id: 0, change_id: 301 }
    const app = await openCourse(SampleClass.affordable, into)
    await app.tap('改签')
    await app.tap('改签券')
    expect(app.query()).toMatchObject({ type: '9' })
    await app.tap('线下课免费改签')
    await app.wait(1000)
    expect(app.text()).toMatch(/改签券已选择.*共计:免费/)
    await checkOut(app)
    await app.wait(300)
    expect(app.text()).toContain('恭喜你，改签成功！')
    expect([hasSeat(301), hasSeat(SampleClass.affordable)]).toEqual([false, true])
    expect(couponsOf(client()).some(({ definition }) => definition === Def.rebooking)).toBe(false)

    await app.open(COURSE, { id: SampleClass.affordable + 14, ...into, change_id: SampleClass.affordable })
    await app.tap('改签')
    await checkOut(app)
    await payInCoins(app)
    expect(client().coins).toBe(45_000)
  })
})

test('who leaves a class that was called off reads that it costs nothing, and pays nothing', async () => {
  const app = await openCourse(SampleClass.affordable, { idRebook: 1, order_id: 0, change_id: SampleClass.calledOff })
  await app.tap('改签')
  expect(app.text()).toMatch(/免费\s*改签.*共计:\s*免费/)
  await checkOut(app)
  expect([hasSeat(SampleClass.affordable), client().coins]).toEqual([true, 50_000])
})

test.for<[object, string, object]>([
  [{ type: 1 }, '催眠技术三日工作坊', { id: '301', idRebook: '0', order_id: '0', change_id: '0' }],
  [{ type: 1, change_id: 302, order_id: 7 }, '父母成长沙龙', { id: '303', idRebook: '1', order_id: '7', change_id: '302' }],
  [{ type: 99, is_open: 99, order_id: 7195 }, '呼吸与放松一日课', { id: '7101', rid: '7195' }],
])('the list opened with %j hands its way on to %s', async ([query, title, handed]) => {
  const app = await startApp(LIST, query, { as: CLIENT })
  await app.tap(title)
  expect([app.route(), app.query()]).toEqual([COURSE, handed])
})

test('a pull-down asks for what is then shown', async () => {
  const app = await startApp(LIST, { type: 1 }, { as: CLIENT })
  await app.type('搜索课程', '催眠')
  await app.tap('搜索')
  for (const text of ['地区', '上海']) await app.tap(text)
  expect(sent(app, 'get_course_list').at(-1)).toMatchObject({ keywords: '催眠', quarni_province: expect.stringMatching(/[1-9]/) })
  await app.pullDown()
  expect(sent(app, 'get_course_list').at(-1)).toMatchObject({ keywords: '', quarni_province: '0', quarni_city: '0' })
  expect([app.text(), app.all('input').map(one => (one as HTMLInputElement).value)]).toEqual([
    expect.stringContaining('地区'),
    [''],
  ])
})

describe('the server', () => {
  const order = (id: number, more: Partial<EnrolmentRequest> = {}, who = 1) =>
    ask(who, enrolInClass, { id, type: 0, minge_222: 0, ...more })

  test.for<[string, () => Promise<{ code?: unknown; msg?: string }>, string]>([
    ['a second seat', () => order(301), '您已报名该课程'],
    ['a full course', () => order(SampleClass.full), '该课程名额已满'],
    ['a course that is over', () => order(SampleClass.held), '该课程已结课'],
    ['a place that one has not', () => order(302, { minge_222: 1 }), '暂无可用名额'],
    ["somebody else's coupon", () => order(302, { voucher_id: 22 }), '该优惠券不可用'],
    ['a project as a class', () => order(SampleClass.project + 1), '课程不存在或已下架'],
    ['a class as a project', () => ask(1, buyProject, { id: 302 }), '课程不存在或已下架'],
    ["somebody else's right", () => ask(2, retrain, { pid: SampleClass.affordable, rid: 7195 }), '该复训权益已使用或不存在'],
    [
      'moving to a dearer course',
      () => ask(1, rebook, { project_id: 301, coupons_id: 0, order_id: 7201, old_project_id: 0 }),
      '只能改签到同价或更低价格的课程',
    ],
  ])('refuses %s', async ([, request, told]) => {
    resetWorld()
    const { code, msg } = await request()
    expect([code, msg]).toEqual([0, told])
  })

  test('a right is spent once, and what costs nothing is settled', async () => {
    resetWorld()
    // The course is under way.
    offlineCourseById(SampleClass.affordable)!.starts = daysAgo(0)
    const again = () => ask(1, retrain, { pid: SampleClass.affordable, rid: 7195 })
    expect([(await again()).code, (await again()).code]).toEqual([1, 0])
    expect([(await order(SampleClass.camp, { minge_222: 1 })).code, (await order(SampleClass.camp + 2)).code]).toEqual([3, 3])
  })
})
