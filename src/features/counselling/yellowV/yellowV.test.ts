import { memberById } from '@server/world/account/members'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'

const PAGE = '/pages/min/v_Approve/v_Approve'
const MINE = '/pages/min/index'

test('the anchor buys the badge, and wears it on the Mine tab', async () => {
  const app = await startApp(MINE, {}, { as: ANCHOR })
  expect(app.all('[aria-label=黄V]')).toHaveLength(0)
  await app.tap('黄V认证 +')
  for (const text of ['立即开通', 'Quarni币支付', '立即付款']) await app.tap(text)
  await typePin(app)
  await app.wait(1000)
  expect([app.routes(), memberById(3)!.coins]).toEqual([[MINE], 56_200])
  expect(app.all('[aria-label=黄V]')).toHaveLength(1)
  await app.tap('黄V认证 +')
  expect(app.text()).toMatch(/到期时间：2027-03-07.*已开通$/)
})

test.for([
  [CLIENT, {}, '尚未满足条件：已通过咨询师认证'],
  [ANCHOR, { cardid: '' }, '请先完成实名认证'],
] as const)('%s with %j is told what is missing', async ([as, own, told]) => {
  const app = await startApp(PAGE, {}, { as, world: () => void Object.assign(memberById(Number(as.slice(-1)))!, own) })
  await app.tap('立即开通')
  expect(app.toast()).toBe(told)
})

test('who has the badge buys none', async () => {
  const app = await startApp(PAGE, {}, { as: COUNSELLOR })
  await app.tap('已开通')
  expect(app.requests('creatOrder')).toEqual([])
})
