import { COUNSELLED_REPORT } from '@server/world/assessments/submissions'
import { consultations } from '@server/world/counselling/consultations'
import { packages } from '@server/world/counselling/counsellors'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { orderPackage } from '@/features/counselling/ordering/api'

const REPORT = '/pages/Personalreport/index'
const NONE = '暂无可查看的测评报告'

test.for([
  ['its author', CLIENT, { id: 7 }, '-你的总得分-8'],
  ['its author while it is locked', CLIENT, { id: 8 }, NONE],
  ['the inviter', CLIENT, { id: 1, member_id: 105 }, '-你的总得分-14'],
  ['who only claims to be the inviter', ANCHOR, { id: 1, member_id: 105, from_member_id: 3, cepin: 11 }, NONE],
  ['the owner of its group', COUNSELLOR, { id: 4, member_id: 201, submit_id: 502 }, '-你的总得分-12'],
  ['another member of its group', CLIENT, { id: 4, member_id: 201, submit_id: 502 }, NONE],
  ['the counsellor of its order', COUNSELLOR, { id: 9, member_id: 1, submit_id: COUNSELLED_REPORT }, '-你的总得分-14'],
  ['that counsellor, for another report', COUNSELLOR, { id: 7, member_id: 1 }, NONE],
  ['a stranger who knows its number', ANCHOR, { id: 9, member_id: 1, submit_id: COUNSELLED_REPORT }, NONE],
] as const)('a report opened by %s', async ([, as, query, text]) => {
  expect((await startApp(REPORT, query, { as })).text()).toContain(text)
})

test.for([
  [CLIENT, { id: 4 }, ['立即查看测评报告', '综合分析', '为您推荐']],
  [CLIENT, { id: 4, cepin: 11 }, ['立即查看测评报告', '综合分析']],
  [COUNSELLOR, { id: 4, member_id: 1 }, ['立即查看测评报告', '综合分析', '下载']],
  [CLIENT, { id: 9 }, []],
  [COUNSELLOR, { id: 9, member_id: 1, istype: 9 }, ['综合分析', '下载']],
] as const)('for %s, %j shows %j', async ([as, query, parts]) => {
  const app = await startApp(REPORT, query, { as })
  expect(app.text().match(/立即查看测评报告|综合分析|为您推荐|下载/g) ?? []).toEqual(parts)
})

test('the full report is handed to the phone, or its failure is told', async () => {
  const app = await startApp(REPORT, { id: 4 }, { as: CLIENT })
  await app.tap('立即查看测评报告')
  expect(phone.saved).toEqual([expect.stringMatching(/\.doc$/)])
  app.mood('offline')
  await app.tap('立即查看测评报告')
  expect([app.toast(), app.busy()]).toEqual(['下载失败', false])
})

test('the counselling layout leads to an order that carries the report', async () => {
  const app = await startApp(REPORT, { id: 9 }, { as: CLIENT })
  await app.tap('了解更多')
  expect(app.query()).toEqual({ qingan_id: String(COUNSELLED_REPORT) })
})

test.for([
  [CLIENT, COUNSELLED_REPORT],
  [ANCHOR, 0],
] as const)("an order of %s that names the client's report carries %i", async ([as, carried]) => {
  await startApp(REPORT, { id: 9 }, { as })
  const before = new Set(consultations())
  await orderPackage({ package_id: packages()[0]!.id, num: 1, qingan_id: COUNSELLED_REPORT })
  expect(consultations().find(order => !before.has(order))?.reportId).toBe(carried)
})

test("the counsellor opens it from the order's card", async () => {
  const app = await startApp('/pages/min/order/saleOrder', {}, { as: COUNSELLOR })
  await app.scrollToEnd()
  await app.tap('查看测评报告')
  expect(app.text()).toMatch(/林晓.*爱的表达方式.*综合分析/)
})
