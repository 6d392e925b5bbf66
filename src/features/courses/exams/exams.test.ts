import { courseById, Sample } from '@server/world/courses/courses'
import { sheets } from '@server/world/courses/exams'
import { EXAMS, SampleExam } from '@server/world/courses/examSeeds'
import { grantCourse, noteWatching } from '@server/world/courses/studies'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { answerSheet, examCertificate, examPaper, type GuideQuestion, handInPaper, totalCertificate } from './api'

const LIST = '/pages/course/answer/t/t'
const PAPER = '/pages/course/answer/an-d'
const RESULT = '/pages/course/answer/jump/jump'
const SUBMIT = '/submitGuideInfo'

const answers = ['A', 'B', 'C'].map(aid => ({ aid, title: `选项${aid}` }))
const data = [
  { id: 4, title: '多', toptype: 2, answers, myass: '', extra: 'kept' },
  { id: 1, title: '单', toptype: 1, answers, myass: '' },
]
const sit = (query = {}) => startApp(PAPER, { guide_id: SampleExam.oneMinute, duration: 1, data, ...query }, { as: CLIENT })
const sentPaper = (app: App) => JSON.parse(app.requests(SUBMIT).at(-1)!.fields.testpaper!) as GuideQuestion[]

/** Hands in a paper in which answers are missing. */
async function handIn(app: App) {
  await app.tap('交卷')
  await app.tap('确定')
}

async function answerRightly(app: App) {
  for (let turn = 0; turn < 5; turn++) {
    const { key } = EXAMS[0]!.bank.find(({ title }) => app.text().includes(title))!
    const options = app.all('.question button')
    for (const letter of key) options['ABCD'.indexOf(letter)]!.click()
    if (key.length > 1) await app.tap('下一题')
    await app.wait(300)
  }
}

test('an exam is sat, reviewed and certified, and back skips the paper', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('去考试', 1)
  expect(app.query()).toEqual({ guide_id: '44', duration: '1' })
  await answerRightly(app)
  await app.tap('交卷')
  await app.wait(600)
  expect(app.routes()).toEqual([LIST, RESULT])
  expect(app.text()).toMatch(/100.*恭喜您考试通过！/)

  await app.tap('答题记录')
  for (let turn = 0; turn < 4; turn++) await app.tap('下一题')
  expect(app.text()).toMatch(/正确答案是[对错]/)
  expect(app.text()).not.toContain('交卷')
  await app.back()

  await app.tap('查看证书')
  await app.wait(300)
  expect(app.route()).toBe('/pages/min/writeWork/certificatelist')
  await app.back()
  await app.back()
  expect(app.text()).toContain('睡眠知识一分钟速测查看证书')
})

test('C, then A gives AC; a second tap takes a letter out; a single choice moves on, but not past the end', async () => {
  const app = await sit()
  for (const letter of 'CBAB') await app.tap(`${letter} 选项${letter}`)
  await app.wait(300)
  await app.tap('下一题')
  await app.tap('B 选项B')
  await app.wait(300)
  expect(app.text()).toContain('答题进度 2/2')
  await app.tap('交卷')
  expect(sentPaper(app)).toMatchObject([{ myass: 'AC', extra: 'kept' }, { myass: 'B' }])
  expect(app.requests(SUBMIT)[0]!.fields).toMatchObject({ guide_id: '44', ytime: '60' })
})

test('missing answers are asked about: a no leads to the first of them, and the end of the time ends the question', async () => {
  const app = await sit()
  await app.tap('C 选项C')
  await app.tap('交卷')
  expect(app.text()).toContain('还有 1 题未作答，确定交卷吗？')
  await app.tap('取消')
  expect([app.text(), app.requests(SUBMIT)]).toEqual([expect.stringContaining('答题进度 2/2'), []])
  await app.tap('交卷')
  await app.wait(61_000)
  expect([app.text(), app.requests(SUBMIT).length]).toEqual([expect.not.stringContaining('未作答'), 1])
})

test('the clock hands the paper in, and after a refusal 交卷 still does', async () => {
  const app = await sit()
  app.reply(SUBMIT, 'refused')
  expect(app.text()).toContain('00:59')
  await app.wait(58_000)
  expect(app.text()).toContain('00:01')
  await app.wait(1000)
  expect([app.toast(), app.requests(SUBMIT).length]).toEqual(['答题时间已到，正在提交', 0])
  await app.wait(1200)
  expect(app.toast()).toBe('服务繁忙')
  await handIn(app)
  expect(app.requests(SUBMIT)).toHaveLength(2)
})

test.for([0, 1900, 5000])('交卷 at 00:01 is the only submission when the reply takes %i ms', async ms => {
  const app = await sit()
  app.reply(SUBMIT, () => new Promise(done => setTimeout(done, ms, { code: 1, score: 0, record_id: 1 })))
  await app.wait(58_000)
  await handIn(app)
  await app.wait(7000)
  expect([app.route(), app.requests(SUBMIT).length]).toEqual([RESULT, 1])
})

test('a paper that runs out under another page leaves that page alone, and shows its result on the return', async () => {
  const app = await sit()
  await app.open(LIST)
  await app.wait(62_000)
  expect([app.routes(), app.requests(SUBMIT).length]).toEqual([[PAPER, LIST], 1])
  await app.back()
  expect(app.routes()).toEqual([RESULT])
})

test('time passes while the timers of a hidden tab doze', async () => {
  const app = await sit()
  await app.hide()
  vi.setSystemTime(Date.now() + 40_000)
  await app.hide(false)
  expect(app.text()).toContain('00:19')
})

test.for([{ data: '{broken' }, { data: [null] }, { duration: 0 }, { type: 9 }])('no clock runs for %j', async query => {
  const app = await sit(query)
  await app.wait(70_000)
  expect(app.text()).not.toMatch(/\d:\d\d/)
  expect(app.requests(SUBMIT)).toEqual([])
})

test('a locked exam gives its rules only, until the course is watched', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  await app.tap('去考试', 2)
  expect(app.toast()).toBe('请先学习课程,课程还未解锁')
  await app.tap('考试须知', 2)
  expect(app.route()).toBe(LIST)
  await app.wait(1100)
  await app.tap('考试须知', 2)
  expect(app.text()).toContain('共5道；单选2道，多选2道；')
  expect(app.text()).not.toContain('开始答题')
  expect((await examPaper({ guide_id: SampleExam.locked })).data?.questions).toEqual([])

  for (const chapter of courseById(Sample.practical)!.chapters) noteWatching(1, chapter.id, 1)
  await app.back()
  await app.wait(1100)
  await app.tap('去考试', 2)
  expect(app.text()).toContain('19:59')
})

test.for([
  [{ qualified: 0, certificate: 1 }, '生成总证书', '请先完成章节考试', 0],
  [{ qualified: 1, certificate: 0 }, '生成总证书', '证书生成成功', 1],
  [{ qualified: 1, certificate: 1 }, '查看总证书', undefined, 0],
] as const)('the foot for %j', async ([totals, button, told, requests]) => {
  const list = { code: 1, count: 1, data: [{ guide_id: 1, score: 60, is_papers: 0 }], ...totals }
  const app = await startApp(LIST, {}, { as: CLIENT, replies: { '/getGuideList': list, '/totalCertificate': 'bare' } })
  expect(app.text()).not.toContain('生成证书')
  await app.tap(button)
  expect([app.toast(), app.requests('/totalCertificate').length]).toEqual([told, requests])
  await app.open(LIST, { is_show: 1 })
  expect(app.text()).not.toContain('总证书')
})

test.for([
  [60, '恭喜您考试通过！'],
  [59.5, '很遗憾，请再接再厉！'],
] as const)('%d points: %s A retake takes the place of the result', async ([zong, verdict]) => {
  const app = await startApp(RESULT, { zong, guide_id: SampleExam.passed, record_id: 1 }, { as: CLIENT })
  expect(app.text()).toContain(verdict)
  await app.tap('重新考试')
  await app.tap('开始答题')
  expect(app.routes()).toEqual([PAPER])
  expect(app.text()).toContain('29:59')
})

test('the server keeps its key, and gives no certificate without a pass', async () => {
  await startApp(LIST, {}, { as: CLIENT })
  const guide_id = SampleExam.oneMinute
  expect(JSON.stringify(await examPaper({ guide_id }))).not.toMatch(/zheng|"answer"|key/)
  const forged = [...Array<object>(4).fill({ id: 1, myass: 'B' }), { id: 2, myass: 'A', zheng: 'A' }]
  expect((await handInPaper({ guide_id, ytime: 60, testpaper: JSON.stringify(forged) })).score).toBe(20)
  expect((await handInPaper({ guide_id: SampleExam.locked, ytime: 60, testpaper: '[]' })).code).toBe(0)
  expect([(await examCertificate({ guide_id })).code, (await totalCertificate()).code]).toEqual([0, 0])
  const wholeBank = EXAMS[1]!.bank.map(({ id, key }) => ({ id, myass: key }))
  expect((await handInPaper({ guide_id, ytime: 60, testpaper: JSON.stringify([...wholeBank, ...wholeBank]) })).score).toBe(100)
})

test('passing every exam earns the total certificate, and a further course leaves it earned', async () => {
  function world() {
    grantCourse(2, courseById(Sample.owned)!)
    for (const exam of [SampleExam.passed, SampleExam.oneMinute])
      sheets().push({ id: exam, member: 2, exam, score: 60, answers: [] })
  }
  const app = await startApp(LIST, {}, { as: COUNSELLOR, world })
  await app.tap('生成总证书')
  await app.wait(300)
  grantCourse(2, courseById(Sample.practical)!)
  await app.back()
  expect(app.text()).toContain('查看总证书')
})

test('a classmate gets neither the sheet nor the certificate of another', async () => {
  await startApp(LIST, {}, { as: COUNSELLOR, world: () => grantCourse(2, courseById(Sample.owned)!) })
  expect((await answerSheet({ record_id: 1 })).code).toBe(0)
  expect((await examCertificate({ guide_id: SampleExam.passed })).code).toBe(0)
})

test('an exam that is left asks first; its answers wait, and its clock goes on, until it is handed in', async () => {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT })
  const open = (drawn = data) => app.open(PAPER, { guide_id: SampleExam.oneMinute, duration: 1 }, { note: { data: drawn } })
  await open()
  await app.back()
  expect(app.route()).toBe('/pages/min/index')

  await open()
  await app.tap('A 选项A')
  await app.wait(10_000)
  await app.back()
  await app.tap('离开')
  await app.wait(20_000)
  await open(data.map(question => ({ ...question, id: Number(question.id) + 100 })))
  const answered = () => app.all('[aria-checked=true], [aria-pressed=true]').length
  expect([app.find('00:29'), answered()]).toEqual([expect.anything(), 1])
  await app.wait(32_000)
  expect(app.route()).toBe('/pages/course/answer/jump/jump')
  await open()
  expect([app.find('00:59'), answered()]).toEqual([expect.anything(), 0])
})

test('an owned course leads to its exams, and 下一题 right after an answer skips no question', async () => {
  const app = await startApp('/pages/course/courseDetail/index', { open_id: Sample.owned, project_type: 2 }, { as: CLIENT })
  await app.tap('立即考试')
  expect(app.route()).toBe(LIST)
  await app.open(PAPER, { guide_id: SampleExam.oneMinute, duration: 1 }, { note: { data: [data[1], ...data] } })
  await app.tap('A 选项A')
  await app.wait(400)
  await app.tap('下一题')
  expect(app.text()).toContain('答题进度 2/3')
  await app.wait(1000)
  await app.tap('下一题')
  expect(app.text()).toContain('答题进度 3/3')
})
