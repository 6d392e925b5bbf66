import { SeededNeed } from '@server/features/counselling/needSeeds'
import { needById, thankMoneyOf } from '@server/world/counselling/needs'
import { CLIENT, FACE_CHECK_DUE as OWNER, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { Rematch, rematch } from './api'
import OverduePrompt from './OverduePrompt.vue'

const overdue = () => needById(SeededNeed.overdue)!

async function offerToRaise() {
  const app = await showPart(OverduePrompt, { as: OWNER })
  await app.tap('继续等待')
  await app.wait(400)
  return app
}

test('a member without an overdue need is not asked', async () => {
  expect((await showPart(OverduePrompt, { as: CLIENT })).all('[role=dialog]')).toEqual([])
})

test('when one matching is ended, the next need comes up', async () => {
  const app = await showPart(OverduePrompt, { as: OWNER })
  expect(app.text()).toContain('困扰类型：失眠')
  await app.tap('结束匹配')
  expect([app.toast(), overdue().status, app.all('[role=dialog]')]).toEqual(['取消成功', 'refunded', []])
  await app.wait(400)
  expect(app.text()).toContain('困扰类型：工作压力')
})

test.for(['refused', 'offline'] as const)('an end that is %s is not called a success', async mood => {
  const app = await showPart(OverduePrompt, { as: OWNER, replies: { '/srtDrawback': mood } })
  await app.tap('结束匹配')
  expect([app.toast() === '取消成功', app.busy()]).toEqual([false, false])
})

test('matching again as before costs nothing', async () => {
  const app = await offerToRaise()
  await app.tap('原价匹配')
  expect(app.toast()).toBe('已为您重新匹配')
  await app.wait(400)
  expect([thankMoneyOf(overdue()), app.text()]).toEqual([0, expect.stringContaining('工作压力')])
})

test.for([
  ['确认支付', 2000, 2],
  ['放弃支付', 0, 1],
] as const)('raising the thank money: %s', async ([outcome, fen, checks]) => {
  const app = await offerToRaise()
  await app.tap('加速匹配')
  expect([app.toast(), app.requests('/reorder')]).toEqual(['请输入价格', []])
  await app.type('请输入您愿意增加的金额', '20')
  await app.tap('加速匹配')
  expect(app.text()).toContain('20.00')
  await app.tap('立即付款')
  await app.tap(outcome)
  await app.wait(3000)
  expect([thankMoneyOf(overdue()), app.requests('/OvertimeDemand').length]).toEqual([fen, checks])
})

test.for(['0', '-5', '10000', 'Infinity'])('thank money of %s gives no order', async price => {
  await showPart(OverduePrompt, { as: OWNER })
  expect((await rematch({ type: Rematch.raised, id: SeededNeed.overdue, price })).code).toBe(0)
})
