import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'

const PAGE = '/pages/min/my/enshrine-new'
const LIST = '/Article/getMyCollection'

test('25 favourites load as three pages, and coming back keeps them all', async () => {
  const app = await startApp(PAGE, {}, { as: CLIENT })
  for (let reach = 0; reach < 3; reach++) await app.scrollToEnd()
  expect(app.requests(LIST).map(({ fields }) => fields.page)).toEqual(['1', '2', '3'])
  expect(app.all('article')).toHaveLength(25)
  expect(app.text()).toContain('没有更多了~')

  await app.open('/pages/min/shield/shield')
  await app.back()
  expect(app.requests(LIST)).toHaveLength(6)
  expect(app.all('article')).toHaveLength(25)
})

test('a double tap removes one post, from every tab; a refused removal leaves it', async () => {
  const app = await startApp(PAGE, { tabIndex: 1 }, { as: CLIENT })
  expect(app.requests(LIST)[0]?.fields).toMatchObject({ type: '1', page: '1', limit: '10' })
  await app.scrollToEnd()
  await app.tap('全部')

  app.mood('refused')
  await app.tap('移除')
  expect(app.all('article')).toHaveLength(10)

  await app.wait(600)
  app.mood('normal')
  await app.tap('移除')
  await app.tap('移除')
  expect(app.toast()).toBe('已取消收藏')
  expect(app.requests('/article_history_operation').at(-1)?.fields).toMatchObject({ id: '1', mode: '4' })
  await app.tap('动态')
  expect(app.all('article')).toHaveLength(11)
})

test('a visitor is told, and stays', async () => {
  const app = await startApp(PAGE)
  await app.wait(1000)
  expect([app.toast(), app.route()]).toEqual(['您未登录', PAGE])
})

test('videos and cases show on the older page only', async () => {
  const app = await startApp(PAGE, {}, { as: COUNSELLOR })
  expect(app.all('.video-cover, .case')).toHaveLength(0)
  await app.open('/pages/min/my/enshrine')
  expect(app.all('.video-cover, .case')).toHaveLength(4)
  expect(app.text()).not.toMatch(/移除|删除/)
})

test.for([
  ['动态', '/pages/home/article/article-item-new', '吵架之后，怎样重新靠近'],
  ['作品', '/pages/newstyle/newstyle', '一个动作，缓解紧张'],
  ['咨询', '/pages/counsel/onlineCounsel/onlineCounselDetail', '找回一夜好眠¥350'],
  ['套餐', '/pages/set-meal/set-meal', '情绪减压 · 6 次陪伴计划¥1530'],
  ['课程', '/pages/course/courseDetail/index', '催眠入门十二讲'],
  ['案例', '/pages/home/article/case-item', '总在冷战'],
] as const)('an entry under %s opens its page', async ([tab, route, shown]) => {
  const app = await startApp('/pages/min/my/enshrine', {}, { as: COUNSELLOR })
  await app.tap(tab)
  app.all('article button')[0]!.click()
  await app.wait()
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
})
