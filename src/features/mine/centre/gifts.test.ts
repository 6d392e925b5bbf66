import { ANCHOR, startApp } from '@test/app'
import { expect, test } from 'vitest'

test('each kind of gift shows how many wait, and opens its page', async () => {
  const replies = { getMyGiveCount: { code: 1, count: { p: 0, v: 99, c: 150, all: 249 } } }
  const app = await startApp('/pages/min/wo-gift/wo-gift', {}, { as: ANCHOR, replies })
  expect(app.all('.badge').map(badge => badge.textContent)).toEqual(['99', '99'])
  await app.tap('代金券赠送')
  expect(app.text()).toMatch(/^代金券赠送/)
  await app.back()
  app.reply('getMyGiveCount', 'normal')
  await app.hide()
  await app.hide(false)
  expect(app.all('.badge').map(badge => badge.textContent)).toEqual(['5', '5'])
})
