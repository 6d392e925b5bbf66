import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { spendTicket } from './api'

const TICKETS = '/pages/min/Electronicticket/Electronicticket'
const CAMP = '/pages/min/roll_package/huoim'

test('a ticket books a class once the form is whole, and is counted off', async () => {
  const app = await startApp(TICKETS, {}, { as: CLIENT })
  await app.tap('使用', 1)
  expect(app.toast()).toBe('暂无门票')
  await app.tap('使用')
  for (const [field, text, told] of [
    ['请输入学员姓名', '  ', '请输入学员姓名'],
    ['请输入学员姓名', '小林', '手机号输入错误'],
    ['请输入联系方式', '1234', '手机号输入错误'],
    ['请输入联系方式', '12345', '请选择场次'],
  ] as const) {
    await app.type(field, text)
    await app.tap('确定')
    expect(app.toast()).toBe(told)
  }
  await app.type('选择场次', '2')
  expect(app.text()).toContain('上海市静安区')
  for (const text of ['确定', '我知道啦']) await app.tap(text)
  expect(app.requests('useVoteV2')).toMatchObject([{ fields: { vote_id: '1', evu_id: '1', class_id: '2', mobile: '12345' } }])
  expect(app.text()).toMatch(/电子门票\*3\s*剩余门票\*1/)

  await app.tap('使用记录')
  expect(app.text()).toContain('赠送人：小林')
  for (const text of ['我的门票', '正念减压工作坊']) await app.tap(text)
  expect(app.text()).toMatch(/上海场.*小林\s*12345/)
})

test('a second try for the same student and class spends no second ticket', async () => {
  await startApp(TICKETS, {}, { as: CLIENT })
  const book = async (name: string) => (await spendTicket({ vote_id: 1, evu_id: 1, class_id: 1, mobile: '12345', name })).code
  expect([await book('小林'), await book('小林'), await book('小周')]).toEqual([1, 0, 1])
})

test.for([
  [CLIENT, false],
  [COUNSELLOR, true],
] as const)("the client's batch, opened by %s, is unknown: %s", async ([as, unknown]) => {
  const app = await startApp('/pages/min/Electronicticket/item', { vote_id: 1 }, { as })
  expect(app.text().includes('门票不存在')).toBe(unknown)
})

test("a running camp shows its time and one's own relatives, and hands them to the picker", async () => {
  const app = await startApp(CAMP, { open_id: 1 }, { as: ANCHOR })
  expect(app.text()).toMatch(/剩余时间：27天.*家属列表\s*陈安/)
  await app.tap('立即添加')
  expect(app.all('[aria-checked=true]').map(row => row.textContent)).toEqual([expect.stringMatching(/^陈安/)])
})

test('an ended camp is not shared', async () => {
  const app = await startApp(CAMP, { open_id: 4 }, { as: CLIENT })
  await app.tap('分享')
  expect(app.toast()).toBe('活动已结束')
  expect(app.text()).not.toMatch(/剩余时间|家属列表/)
})
