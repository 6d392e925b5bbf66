import { openSettingsOf } from '@server/world/openSettings'
import { expect, test } from 'vitest'
import { COUNSELLOR, startApp } from '@test/app'

test('a refused switch goes back, and the next one does not carry it along', async () => {
  const replies = { '/User/setMyOpen': { code: 0, msg: '暂不可关闭' } }
  const app = await startApp('/pages/min/q-k/q-k', {}, { as: COUNSELLOR, replies })
  await app.tap('即刻倾听')
  expect([app.toast(), app.text().includes('即刻倾听（开）')]).toEqual(['暂不可关闭', true])
  await app.tap('自动接单')
  expect(app.requests('/User/SetAuto')[0]?.fields).toMatchObject({ is_open_now: '1', isauto: '2' })
  expect(openSettingsOf(2).isauto).toBe(2)
})

test('the guarantee asks for 200.00, but for nothing where the deposit suffices', async () => {
  const fresh = await startApp('/pages/min/man/man', {}, { as: '13800000003' })
  await fresh.tap('立即开通')
  expect(fresh.text()).toContain('200.00')

  const app = await startApp('/pages/min/man/man', {}, { as: COUNSELLOR })
  await app.tap('取消开通')
  await app.tap('确定')
  await app.tap('立即开通')
  expect(app.toast()).toBe('开通成功')
})
