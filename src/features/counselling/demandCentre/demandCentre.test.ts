import { SeededNeed } from '@server/features/counselling/needSeeds'
import { needById, referralsOf } from '@server/world/counselling/needs'
import { daysAgo } from '@server/world/state'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'
import { actOnNeed, DemandAction, DemandListType, needList } from '@/features/counselling/needs/api'
import { TASK_CENTRE } from '@/features/counselling/needs/routes'
import { claimNeed } from './api'

const CENTRE = '/pages/Questionnaire/DemandCenter/DemandCenter'
const OFFER = '/pages/Questionnaire/RequirementRecommendation/RequirementRecommendation'
const open = () => needById(SeededNeed.open)!

test('a claim takes the row away, another moves up, and it leads to the claimed needs', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  await app.tap('领取任务')
  expect([open().detail.counsellorId, app.all('article').length]).toEqual([2, 10])
  await app.tap('确定')
  await app.wait(450)
  expect([app.route(), app.text()]).toEqual([TASK_CENTRE, expect.stringMatching(/服务中难过、孤独.*用户：/)])
})

test('thank money moves a need up', async () => {
  const world = () => void (needById(SeededNeed.open + 7)!.detail.matchingSince = daysAgo(0))
  await startApp(CENTRE, {}, { as: COUNSELLOR, world })
  const { data } = await needList({ type: DemandListType.open, status: 0, page: 1, limit: 10 })
  expect(data!.map(({ id }) => Number(id) - SeededNeed.open).slice(0, 3)).toEqual([7, 0, 1])
})

test.for([
  ['继续接单', 3, false],
  ['查看订单', 0, true],
] as const)('who is serving a need is asked first, on the detail too: %s', async ([button, claimant, leaves]) => {
  const app = await startApp(CENTRE, {}, { as: ANCHOR, world: () => void (open().detail.content = 'A&B #1?') })
  await app.tap('A&B #1?')
  expect([app.text(), app.query()]).toEqual([expect.stringContaining('倾诉描述:A&B #1?'), {}])
  await app.tap('领取任务')
  await app.tap(button)
  await app.wait(450)
  expect([open().detail.counsellorId, app.route() === TASK_CENTRE]).toEqual([claimant, leaves])
})

test('the page of a need says that another was quicker', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  await app.tap(open().detail.content)
  expect(app.text()).toContain('领取任务')
  await ask(3, claimNeed, { id: SeededNeed.open, gradetype: 1 })
  await app.wait()
  expect(app.text()).toMatch(/已被领取或已结束$/)
})

test.for([
  [CLIENT, SeededNeed.open, '认证咨询师才能查看和领取需求'],
  [COUNSELLOR, SeededNeed.inService, '该需求已被其他咨询师领取'],
  [COUNSELLOR, SeededNeed.refunded, '需求不存在或已结束'],
  [ANCHOR, SeededNeed.open, '不能领取自己发布的需求'],
] as const)('%s can’t claim %i', async ([as, id, msg]) => {
  await startApp(CENTRE, {}, { as, world: () => void (open().member = 3) })
  expect(await claimNeed({ id, gradetype: 1 })).toEqual({ code: 0, msg })
})

test('a claim whose answer was lost holds when it is repeated', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  await claimNeed({ id: SeededNeed.open, gradetype: 1 })
  for (const text of ['领取任务', '继续接单']) await app.tap(text)
  expect([app.text(), app.all('article').length]).toEqual([expect.stringContaining('领取成功'), 10])
})

test.for(['1', '01', '1.0'])('who is no counsellor reads no open need, with the type written %s', async type => {
  await startApp(TASK_CENTRE, {}, { as: CLIENT })
  expect((await needList({ type: type as never, status: 0, page: 1 })).data).toBeUndefined()
})

async function offered() {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  await app.open(OFFER, {}, { note: { info: referralsOf(open()).find(({ member_id }) => member_id === 2) } })
  await app.wait(70)
  return app
}

test('an offer outlasts the back key, and leads to the need that it has won', async () => {
  const app = await offered()
  await app.back()
  expect(app.text()).toContain('系统为你派发')
  await app.tap('立即领取')
  await app.wait(260)
  expect([app.toast(), app.routes()]).toEqual(['领取成功', [CENTRE, TASK_CENTRE]])
})

test.for([
  ['called off', () => ask(1, actOnNeed, { id: SeededNeed.open, status: DemandAction.endMatching })],
  ['won by another', () => ask(3, claimNeed, { id: SeededNeed.open, gradetype: 1 })],
] as const)('the offer of a need that is %s closes by itself', async ([, step]) => {
  const app = await offered()
  open().member = 1
  await step()
  await app.wait()
  expect([app.toast(), app.routes()]).toEqual(['该需求已被领取或已结束', [CENTRE]])
})
