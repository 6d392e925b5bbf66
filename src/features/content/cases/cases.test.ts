import { memberById } from '@server/world/account/members'
import { caseById, cases } from '@server/world/content/articles'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { fillAsTold } from '@test/forms'
import { typePin } from '@test/paying'
import { phone, picture } from '@test/phone'
import { expect, test } from 'vitest'
import { logout } from '@/core/session'
import { pinFor } from '@/features/money/payment/pin'
import { caseInfo, type CaseToSave, CaseUse, deleteCase, editCase, unlockCase } from './api'

const CASE = '/pages/home/article/case-item'
const UNLOCK = '观看全部(30)Davoder'

async function unlockWith(app: App, pin: string) {
  await app.tap(UNLOCK)
  await typePin(app, pin)
}

test('the paid sections leave the server only for points and the right PIN', async () => {
  const app = await startApp(CASE, { ids: 102 }, { as: CLIENT })
  expect((await caseInfo({ case_id: 102, type: CaseUse.viewing })).data).not.toHaveProperty('case_diagnosis')
  await unlockWith(app, '000000')
  expect(app.toast()).toBe('输入的支付密码不正确！')
  await app.wait(800)
  await unlockWith(app, '123456')
  expect([app.toast(), memberById(1)!.integral]).toEqual(['支付成功', 290])
  expect(app.text()).toMatch(/原因分析：\s*追问.*采取措施：.*效果评价：/)
})

test('a price that its author has raised meanwhile is told, and nothing is taken', async () => {
  const app = await startApp(CASE, { ids: 102 }, { as: CLIENT })
  const had = memberById(1)!.integral
  caseById(102)!.points = 200
  await unlockWith(app, '123456')
  expect([app.toast(), memberById(1)!.integral]).toEqual(['价格已变为200Davoder，请确认后再查看', had])
  expect(app.text()).toContain('观看全部(200)Davoder')
})

test('points leave once, never more than there are, and open the case to their owner alone', async () => {
  await startApp(CASE, { ids: 102 }, { as: CLIENT, world: () => void (memberById(1)!.integral = 70) })
  const unlock = (case_id: number) =>
    unlockCase({ case_id, integral: caseById(case_id)!.points, pay_password: pinFor(unlockCase, '123456') })
  const codes = [(await unlock(102)).code, (await unlock(102)).code, (await unlock(103)).code]
  expect([codes, memberById(1)!.integral]).toEqual([[1, 1, 0], 40])
  expect(await caseInfo({ case_id: 103, type: CaseUse.editing })).not.toHaveProperty('data')
  logout()
  expect((await caseInfo({ case_id: 102, type: CaseUse.viewing })).data).toMatchObject({ is_buy: 0 })
})

test('without a PIN the way leads to setting one', async () => {
  const app = await startApp(CASE, { ids: 102 }, { as: '13800000004' })
  await unlockWith(app, '123456')
  expect(app.text()).toContain('您未设置密码请先设置后支付')
  await app.tap('确定')
  expect([app.route(), app.query()]).toEqual(['/pages/min/set/payPassword', {}])
})

test.each([
  [{}, '', false],
  [{ id_id: 2041, to_id: 0 }, '2041', true],
  [{ id_id: 7, to_id: 2041 }, '2041', false],
])('opened with %o, the talk "%s" comes first', async (query, new_id, recalled) => {
  const app = await startApp(CASE, { ids: 102, ...query }, { as: CLIENT })
  expect([app.requests('/getTalksList')[0]?.fields.new_id, app.text().includes('我评论过')]).toEqual([new_id, recalled])
})

test('a talk is sent, and an older one opens its replies', async () => {
  const app = await startApp(CASE, { ids: 101 }, { as: CLIENT })
  await app.type('评论一下吧~', '受教了')
  await app.tap('发送')
  expect(app.text()).toMatch(/林晓.*受教了.*刚刚/)
  await app.tap('2条回复')
  expect(app.text()).toContain('前后一共八次')
})

async function chooseTags(app: App, ...names: string[]) {
  for (const text of ['案例分类', ...names, '确定']) await app.tap(text)
  await app.wait(400)
}

test('a case is checked in order, costs its readers what its author asks, and comes back whole', async () => {
  const FORM = '/pages/CreatorCenter/Releasecase/Releasecase'
  const app = await startApp(FORM, {}, { as: COUNSELLOR })
  await fillAsTold(app, '发布案例', [
    ['请输入案例标题', () => app.type('请输入案例标题', '不敢说不的人')],
    ['请上传案例图片', () => (phone.willChoose(picture()), app.tap('添加图片'))],
    ['请选择案例分类', () => chooseTags(app, '职场', '情绪')],
    ['请输入个案描述', () => app.type('请描述个案', '她总是答应别人。')],
    ['请输入原因分析', () => app.type('请描述原因分析', '害怕被讨厌。')],
    ['请输入采取措施', () => app.type('请描述采取措施', '从小事练习。').then(() => app.type('请输入观看所需Davoder', '30'))],
  ])
  expect(app.toast()).toBe('发布成功')
  const [published] = cases()
  expect(published).toMatchObject({
    title: '不敢说不的人',
    tagIds: [1, 4],
    points: 30,
    sections: ['害怕被讨厌。', '从小事练习。', ''],
  })

  const again = await startApp(FORM, { id: 101 }, { as: COUNSELLOR })
  const before = structuredClone(caseById(101))
  await chooseTags(again, '情绪')
  expect(again.text()).toContain('请选择案例分类')
  await chooseTags(again, '情绪')
  await again.tap('发布案例')
  expect([again.toast(), caseById(101)]).toEqual(['发布成功', before])
  const sent = app.requests('/Case/caseAddV1')[0]!.fields as unknown as CaseToSave
  expect((await editCase({ ...sent, case_id: 102 })).msg).toBe('只能编辑自己的案例')
})

test('who has paid for a case keeps it when its author deletes it, and others don’t', async () => {
  const app = await startApp(CASE, { ids: 102 }, { as: CLIENT })
  await unlockCase({ case_id: 102, integral: 30, pay_password: pinFor(unlockCase, '123456') })
  await ask(3, deleteCase, { id: 102 })
  expect(cases().some(({ id }) => id === 102)).toBe(false)
  await app.open('/pages/min/message/index')
  await app.tap('查看详情')
  expect([app.route(), app.text()]).toEqual([CASE, expect.stringContaining('采取措施')])
  expect(await ask(2, caseInfo, { case_id: 102, type: CaseUse.viewing })).toMatchObject({ code: 0 })
})
