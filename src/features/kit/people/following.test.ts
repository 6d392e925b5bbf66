import { type App, NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'

/** In words, or by a heart that is filled. */
const follows = (app: App) => app.text().includes('已关注') || app.all('[aria-label=关注][aria-pressed=true]').length > 0

test.for([
  ['/pages/min/Store-management/store_details', { store_id: 5 }, '关注'],
  ['/pages/counsel/onlineCounsel/onlineCounselDetail', { id: 1002 }, '+关注'],
  ['/pages/new_counsel/consult/consult_details', { member_id: 2 }, '+ 关注'],
] as const)('%s %o shows that one follows only once the server has switched', async ([route, query, text]) => {
  const app = await startApp(route, query, { as: NEWCOMER, replies: { attention_operation: 'refused' } })
  await app.tap(text)
  expect([app.toast(), follows(app)]).toEqual(['服务繁忙', false])
  app.reply('attention_operation', 'normal')
  await app.wait(1000)
  await app.tap(text)
  expect(follows(app)).toBe(true)
})
