import { memberById } from '@server/world/account/members'
import { courseById, Sample } from '@server/world/courses/courses'
import { issue, issued, sheets } from '@server/world/courses/exams'
import { SampleExam } from '@server/world/courses/examSeeds'
import { grantCourse } from '@server/world/courses/studies'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone, picture } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { certificateDetail, drawCertificate, handInHomework, homeworkSubmissions } from './api'

const LIST = '/pages/min/writeWork/certificatelist'
const CERTIFICATE = '/pages/min/writeWork/xiazaizhengshu'
const HOMEWORK = '/pages/min/writeWork/zuoyejilu'
const STUDENT = { certificate_id: 20, student_id: 1_000_020 }

test('an earned certificate is drawn with the name, saved, and raises the grade', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT, world: () => (memberById(1)!.name = '林<b>') })
  expect(app.text().match(/查看证书/g)).toHaveLength(1)
  expect(app.text()).not.toMatch(/A\d/)
  await app.tap('查看证书')
  await app.tap('生成证书')
  expect(app.text()).toContain('已生成证书')
  expect(await (await fetch(app.all('.sheet img')[0]!.getAttribute('src')!)).text()).toContain('林&#60;b&#62;')

  await app.tap('下载证书')
  expect([app.toast(), phone.saved.length]).toEqual(['保存成功!', 1])
  app.find('查看大图').dispatchEvent(new Event('pointerdown'))
  await app.wait(500)
  await app.tap('下载证书')
  expect(phone.saved).toHaveLength(2)
  await app.back()
  expect(app.text()).toContain('A1')
})

test('certificate 44 can be generated again; a picture that is lost is not called saved', async () => {
  const replies = {
    '/certificate_info': { code: 1, response_data: { id: '44', certificate: '/lost.png' } },
    '/lost.png': 'offline',
  }
  const app = await startApp(CERTIFICATE, { id: 44 }, { as: CLIENT, replies: replies as never })
  expect(app.text()).toContain('重新生成证书')
  await app.tap('下载证书')
  expect([app.toast(), phone.saved]).toEqual(['保存失败!', []])
})

test('a file that the browser refuses is told', async () => {
  const app = await startApp(CERTIFICATE, { id: 43 }, { as: CLIENT })
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementationOnce(() => {
    throw Error('refused')
  })
  await app.tap('下载证书')
  expect([app.toast(), phone.saved]).toEqual(['保存失败!', []])
})

test("a visitor sees a counsellor's certificates", async () => {
  const app = await startApp('/pages/min/writeWork/cert-it/cert-it', { member_id: 2 })
  expect(app.text()).toContain('Belvane催眠师')
  expect(app.all('.card img')).toHaveLength(2)
})

test('a listener’s certificate is named too, and the badge that leads to it', async () => {
  const world = () => void (memberById(2)!.verify_types = [5])
  const app = await startApp('/pages/new_counsel/consult/consult_details', { member_id: 2 }, { world })
  await app.tap('查看认证')
  expect([app.route(), app.text()]).toEqual(['/pages/min/writeWork/cert-it/cert-it', expect.stringContaining('倾听者认证')])
})

test('each certificate bears a number of its own, also after it is drawn again', async () => {
  await startApp(LIST, {}, { as: CLIENT })
  const numberOf = (member: number) => {
    sheets().push({ id: 90 + member, member, exam: SampleExam.passed, score: 80, answers: [] })
    grantCourse(member, courseById(Sample.owned)!)
    issue(memberById(member)!, SampleExam.passed)
    return issued().find(one => one.member === member)!.number
  }
  const first = numberOf(1)
  expect([numberOf(1), numberOf(4) === first]).toEqual([first, false])
})

test('homework is handed in once, counted and found again', async () => {
  const app = await startApp(HOMEWORK, {}, { as: CLIENT })
  expect(app.text()).toContain('已提交：1次')
  await app.tap('提交作业')
  await app.tap('提交')
  expect(app.toast()).toBe('不可提交空内容！')
  phone.willChoose(picture(), picture(), picture())
  await app.tap('添加图片')
  await app.wait(100)
  await app.tap('提交')
  await app.tap('提交')
  await app.wait(600)
  expect(app.text()).toContain('已提交：2次')

  await app.tap('提交记录')
  expect(app.all('.photos img')).toHaveLength(4)
  await app.tap('作业照片')
  expect([app.all('.photos img').length, app.query()]).toEqual([3, {}])
})

test.for([
  [{ progress: '99%', status: 1 }, 1, true],
  [{ progress: 100, status: 2 }, 0, false],
] as const)('a homework row with %j', async ([row, locks, takesWork]) => {
  const replies = { '/certificate_list': { code: 1, response_data: { lists: [{ id: 1, ...row }] } } }
  const app = await startApp(HOMEWORK, {}, { as: CLIENT, replies })
  expect([app.all('.lock').length, app.text().includes('提交作业')]).toEqual([locks, takesWork])
})

test("the client's certificate and homework are nobody else's", async () => {
  const app = await startApp(HOMEWORK, {}, { as: COUNSELLOR })
  expect(app.text()).toContain('暂无提交作业的记录！')
  const attempts = async () => [
    await certificateDetail({ id: 43 }),
    await drawCertificate({ id: 43 }),
    await homeworkSubmissions({ ...STUDENT, page: 1 }),
    await handInHomework({ ...STUDENT, thumbs: 'a.jpg' }),
  ]
  expect((await attempts()).map(answer => answer.code)).toEqual([0, 0, 0, 0])
  await startApp(HOMEWORK, {}, { as: CLIENT })
  expect((await attempts()).map(answer => answer.code)).toEqual([1, 1, 1, 1])
})
