import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'

const CENTRE = '/pages/CreatorCenter/CreatorCenter'
const CERTIFICATION = '/pages/min/authentication/my_authentication'

test('what is for counsellors leads others to certification, once', async () => {
  const app = await startApp(CENTRE, {}, { as: CLIENT })
  await app.tap('案例')
  await app.tap('案例')
  expect(app.toast()).toBe('你当前未认证咨询师，请先认证咨询师')
  await app.wait(900)
  expect(app.routes()).toEqual([CENTRE, CERTIFICATION])
  await app.back()
  await app.tap('文章')
  expect(app.query()).toEqual({ type: '1' })
})

test('a counsellor comes to the own cases', async () => {
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR })
  await app.tap('案例')
  expect([app.route(), app.text().includes('我的案例')]).toEqual(['/pages/CreatorCenter/Mywork/Mywork', true])
})

const menu = [
  { menu_id: 1, menu_name: '文章', is_open: 1 },
  { menu_id: '8', menu_name: '旧入口', is_open: 1 },
]
test.for([
  ['android', 1, /1粉丝2关注3帮助人数4小时点击查看我的发布 文章$/],
  ['ios', '2', /1粉丝2关注5我的收藏我的发布 笔记$/],
  ['android', 3, /1粉丝2关注我的发布 文章$/],
] as const)('on %s, pattern %s', async ([device, pattern, text]) => {
  const data = { nickname: '苏', fensi: 1, attention: 2, help_count: 3, sale_time: '4小时', collection: 5, pattern, menu }
  const app = await startApp(CENTRE, {}, { as: COUNSELLOR, search: { device }, replies: { getIdentity: { code: 1, data } } })
  expect(app.text()).toMatch(text)
})
