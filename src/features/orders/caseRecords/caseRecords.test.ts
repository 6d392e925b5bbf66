import { expect, test } from 'vitest'
import { ANCHOR, startApp } from '@test/app'
import { caseRecord, caseRecordList, saveCaseNotes } from './api'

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
  [ANCHOR, false],
] as const)('after a reload the editor reads the record: %s sees it %s', async ([as, sees]) => {
  const app = await startApp('/pages/min/an/et', { type: 2, isType: 1, order_id: 440 }, { as })
  expect((app.find('请输入基本信息') as HTMLTextAreaElement).value.includes('独居')).toBe(sees)
})

test.for(['/pages/min/an/add', '/pages/min/an/et'] as const)(
  '%s does not take a server that is down for an empty record',
  async route => {
    const replies = { '/isCaseRecord': 'garbage' } as const
    const app = await startApp(route, { type: 2, isType: 1, order_id: 440 }, { as: AUTHOR, replies })
    expect(app.text()).toContain('重试')
  },
)

test.for([ANCHOR, '13800000201'])('%s, who did not write it, can neither read nor change a record', async as => {
  await startApp(undefined, {}, { as })
  const answers = await Promise.all([
    caseRecord({ id: 1 }),
    saveCaseNotes({ type: 1, order_id: 440, info: '改写' }),
    caseRecordList({ member_id: 201, page: 1, num: 20 }),
  ])
  expect(answers).toMatchObject([{ code: 0 }, { code: 0 }, { response_data: { lists: [] } }])
})

test("a row's link opens its own record, whose editor saves to its order", async () => {
  const app = await startApp('/pages/min/an/an', { member_id: 201 }, { as: AUTHOR })
  await app.tap('修改', 1)
  await app.tap('反思与总结')
  await app.tap('提交')
  expect(app.requests('/CaseRecord/CaseRecord')[0]?.fields).toMatchObject({
    type: '1',
    order_id: '440',
    summary: expect.stringMatching(/^来访者/),
  })
})
