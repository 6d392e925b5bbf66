import { expect, test } from 'vitest'
import { startApp } from '@test/app'

const AUTHOR = '13800000101'

test('the first saved field makes the record, and its text stays out of the address', async () => {
  const app = await startApp('/pages/min/an/add', { isType: 1, order_id: 442 }, { as: AUTHOR })
  expect(app.text()).toContain('添加个案记录')
  await app.tap('求助目标')
  await app.type('请记录求助目标', '睡好&吃好#')
  await app.tap('提交')
  await app.wait(1100)
  expect(app.text()).toMatch(/修改个案记录.*睡好&吃好#/)
  await app.tap('求助目标')
  expect(JSON.stringify(app.query())).not.toContain('睡好')
  expect(app.text()).toContain('6/500')
})

test.for([
  [AUTHOR, true],
  ['13800000003', false],
] as const)('after a reload the editor reads the record: %s sees it %s', async ([as, sees]) => {
  const app = await startApp('/pages/min/an/et', { type: 2, isType: 1, order_id: 440 }, { as })
  expect((app.find('请输入基本信息') as HTMLTextAreaElement).value.includes('独居')).toBe(sees)
})
