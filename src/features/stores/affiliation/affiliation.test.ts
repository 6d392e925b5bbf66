import { expect, test } from 'vitest'
import { COUNSELLOR, startApp } from '@test/app'

test('a store stays in the list while its fee is unpaid', async () => {
  const app = await startApp('/pages/min/newPage/guakaomendian', {}, { as: COUNSELLOR })
  await app.tap('挂靠')
  await app.tap('确定')
  expect(app.text()).toContain('500.00')
  await app.back()
  expect(app.text()).toContain('听松心理工作室')
})

test.for([
  ['13800000003', true],
  [COUNSELLOR, false],
] as const)('only the owner pays a commission: %s %s', async ([as, may]) => {
  const app = await startApp('/pages/min/newPage/givemoney', { store_id: 1, infos: { id: 4, member_id: 111 } }, { as })
  await app.type('请输入发放金额', '12')
  await app.tap('立即发放')
  await app.tap('确定')
  expect(app.requests('/store_send_commission')[0]?.fields.amount).toBe('1200')
  expect(app.text().includes('12.00')).toBe(may)
})
