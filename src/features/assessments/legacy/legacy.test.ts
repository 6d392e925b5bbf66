import { memberById } from '@server/world/account/members'
import { CLIENT, startApp } from '@test/app'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'

const AT = '/pages/home/components/appraisal'

test('a paid test is bought in the list, and then opens', async () => {
  const app = await startApp(`${AT}/appraisal`, {}, { as: CLIENT })
  await app.tap('人际边界测试')
  expect(app.text()).toContain('需支付10.00元测评费用')
  for (const control of ['确定', 'Quarni币支付', '立即付款']) await app.tap(control)
  await typePin(app)
  await app.wait(2500)
  await app.tap('人际边界测试')
  expect([memberById(1)?.coins, app.query()]).toEqual([49_000, { id: '203', appraisaltype: '2' }])
  expect(app.requests('/Appraisal/payAppraisalOrder')).toHaveLength(1)
})

test('who comes to a paid test by a link sees its price, and buys it there', async () => {
  const app = await startApp(`${AT}/detailslist`, { id: 203 }, { as: CLIENT })
  expect(app.text()).toContain('10.00')
  for (const control of ['开始测评', '确定', 'Quarni币支付', '立即付款']) await app.tap(control)
  await typePin(app)
  await app.wait(2500)
  await app.tap('开始测评')
  expect([memberById(1)?.coins, app.text()]).toEqual([49_000, expect.stringContaining('第1题')])
})

test('a branching test follows its answers to the result and the record', async () => {
  const app = await startApp(`${AT}/appraisal`, {}, { as: CLIENT })
  for (const control of ['你的周末充电方式', '开始测评', '马上出门', '热闹的市集', '和大家再坐一会儿', '立即交卷'])
    await app.tap(control)
  await app.wait(900)
  await app.tap('立即交卷')
  await app.wait(100)
  expect([app.requests('/question_submit').length, app.text()]).toEqual([1, expect.stringMatching(/您的测评结果.*较高/)])
  await app.tap('答题记录')
  expect([app.query(), app.all('[aria-checked=true]')[0]?.textContent]).toEqual([{}, 'B马上出门'])
})

test('a refused submission is told, and leads on', async () => {
  const replies = { '/question_submit': { code: 0, msg: '已经交过卷了' } }
  const app = await startApp(`${AT}/components/datiyemian`, { id: 201 }, { as: CLIENT, replies })
  for (const letter of 'ABCD') await app.tap(letter)
  expect(app.toast()).toBe('已经交过卷了')
  await app.wait(1000)
  expect(app.route()).toBe(`${AT}/reviewresults`)
})
