import { isFollowing } from '@server/world/account/follows'
import { type App, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { unheard } from '@test/network'
import { expect, test } from 'vitest'
import { followSwitch } from './api'

/** Whether the page shows a followed member: in words, or by a filled heart. */
const follows = (app: App) => app.text().includes('已关注') || app.all('[aria-label=关注][aria-pressed=true]').length > 0

test.for([
  ['/pages/min/Store-management/store_details', { store_id: 5 }, '关注'],
  ['/pages/counsel/onlineCounsel/onlineCounselDetail', { id: 1002 }, '+关注'],
  ['/pages/new_counsel/consult/consult_details', { member_id: 3 }, '+ 关注'],
] as const)('%s %o shows that one follows only once the server has switched', async ([route, query, text]) => {
  const app = await startApp(route, query, { as: NEWCOMER, replies: { attention_operation: 'refused' } })
  await app.tap(text)
  expect([app.toast(), follows(app)]).toEqual(['服务繁忙', false])
  app.reply('attention_operation', 'normal')
  await app.wait(1000)
  await app.tap(text)
  expect(follows(app)).toBe(true)
})

test.for([50, 700])('both halves of a double tap follow once, with an answer after %d ms', async ms => {
  const app = await startApp('/pages/new_counsel/consult/consult_details', { member_id: 2 }, { as: NEWCOMER })
  app.reply('attention_operation', async fields => {
    await new Promise(resolve => setTimeout(resolve, ms))
    return ask(4, followSwitch, fields)
  })
  await app.tap('+ 关注')
  await app.wait(ms + 50)
  await app.tap('已关注')
  await app.wait(ms + 50)
  expect(isFollowing(4, 2)).toBe(true)
  await app.wait(500)
  await app.tap('已关注')
  await app.wait(ms + 50)
  expect(isFollowing(4, 2)).toBe(false)
})

test('after a lost answer the same tap follows once, and the opposite one unfollows', async () => {
  const PROFILE = ['/pages/new_counsel/consult/consult_details', { member_id: 2 }] as const
  const app = await startApp(...PROFILE, { as: NEWCOMER })
  async function unheardTap(text: string) {
    app.reply('attention_operation', unheard(followSwitch))
    await app.tap(text)
    app.reply('attention_operation', 'normal')
    await app.wait(1000)
  }
  await unheardTap('+ 关注')
  await app.tap('+ 关注')
  expect([follows(app), isFollowing(4, 2)]).toEqual([true, true])
  await app.wait(1000)

  await unheardTap('已关注')
  await app.open(...PROFILE)
  await app.tap('+ 关注')
  expect([follows(app), isFollowing(4, 2)]).toEqual([true, true])
})
