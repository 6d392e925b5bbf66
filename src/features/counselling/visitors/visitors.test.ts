import { COUNSELLED_REPORT, submissionById, submissions } from '@server/world/assessments/submissions'
import { archives } from '@server/world/counselling/archives'
import { ANCHOR, type App, CLIENT, COUNSELLOR, NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { newArchive } from './archiveForm'

const ARCHIVE = '/pages/min/Order_center/daiok'
const APPRAISALS = '/pages/Interviewer/index'
const ORDER = '/pages/Myevaluation/tl_order_detail'
const REPORT = '/pages/Personalreport/index'

const ticks = (app: App) => app.all('[aria-checked=true]').map(option => option.textContent.trim())
const STORED = ['35-45岁', '男', '白羊座']

test('the first archive earns points, and the second submission changes it', async () => {
  const app = await startApp(ARCHIVE, { tit: 1 }, { as: CLIENT })
  await app.tap('男')
  await app.tap('提交')
  expect([ticks(app), app.text()]).toEqual([['25-35岁', '男', '狮子座'], expect.stringContaining('+ 10')])
  await app.wait(2000)
  await app.tap('提交')
  expect(app.text()).not.toContain('+ 10')
  expect(app.requests('archiveAdd').map(({ fields }) => fields.id)).toEqual(['', String(archives().get(1)!.id)])
})

test.for([
  ['the client’s counsellor', COUNSELLOR, JSON.stringify(newArchive(STORED)), STORED],
  ['a counsellor who has nothing to do with them', '13800000102', JSON.stringify(newArchive(STORED)), []],
  ['a stranger', NEWCOMER, JSON.stringify(newArchive(STORED)), []],
  ['the counsellor, of a broken archive,', COUNSELLOR, '{"basicInfo":{}}', []],
] as const)('%s sees only what was answered', async ([, as, content, seen]) => {
  const app = await startApp(ARCHIVE, { tit: 2, member_id: 1 }, { as, world: () => void archives().set(1, { id: 9, content }) })
  await app.tap('女')
  expect([ticks(app), app.all('.btn')]).toEqual([seen, []])
})

test.for([
  [{ order_id: 490, status: 3 }, '订单详情', ORDER, 'Q2026000490'],
  [{ order_id: 490, status: 4 }, '订单详情', ORDER, 'Q2026000490'],
  [{ order_id: 490, status: 2 }, '塔罗', ORDER, 'Q2026000490'],
  [{ order_id: 490, status: 2 }, '解答详情', '/TUIKit/TUI-Chat/chat', '好好睡觉互助小组'],
  [{ order_id: '0', submit_id: COUNSELLED_REPORT }, '查看报告', REPORT, '你的总得分'],
  [{ archive: 1 }, '档案', ARCHIVE, '档案我的基础信息'],
] as const)('on the row %j, "%s" opens its page alone', async ([own, tapped, route, shown]) => {
  const list = [{ id: 9, member_id: 1, title: '塔罗', group_id: 'circle-1', ...own }]
  const world = () => void archives().set(1, { id: 9, content: JSON.stringify(newArchive(STORED)) })
  const app = await startApp(
    APPRAISALS,
    {},
    { as: COUNSELLOR, world, replies: { visitorAppraisal: { code: 1, response_data: { list, count: 1 } } } },
  )
  await app.tap(tapped)
  expect([app.routes(), app.text()]).toEqual([[APPRAISALS, route], expect.stringContaining(shown)])
})

test('a row opens its own result, though the visitor has taken the test again', async () => {
  const again = () => ({ ...submissionById(COUNSELLED_REPORT)!, id: 599, score: 987, at: 2e9, inviterId: 2 })
  const app = await startApp(APPRAISALS, {}, { as: COUNSELLOR, world: () => void submissions().unshift(again()) })
  await app.tap('查看报告', 1)
  expect([app.route(), app.text()]).toEqual([REPORT, expect.stringMatching(/^(?!.*987).*你的总得分/)])
})

test('another counsellor sees nothing of that report', async () => {
  const app = await startApp(APPRAISALS, {}, { as: ANCHOR })
  expect(app.text()).not.toContain('查看报告')
  await app.open(REPORT, { id: 9, submit_id: COUNSELLED_REPORT, member_id: 1 })
  expect(app.text()).not.toContain('你的总得分')
})
