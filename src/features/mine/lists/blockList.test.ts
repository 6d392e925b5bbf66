import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'

test('a double tap lifts one block, a refused one stays', async () => {
  const app = await startApp('/pages/min/shield/shield', {}, { as: CLIENT })
  await app.tap('解除屏蔽')
  await app.tap('解除屏蔽')
  expect(app.toast()).toBe('已解除屏蔽')
  expect(app.all('li')).toHaveLength(1)

  await app.wait(600)
  app.mood('refused')
  await app.tap('解除屏蔽')
  expect(app.toast()).toBe('服务繁忙')
  expect(app.all('li')).toHaveLength(1)

  await app.wait(600)
  app.mood('normal')
  await app.tap('解除屏蔽')
  expect(app.text()).toContain('暂无屏蔽用户')
})
