import { cartOf } from '@server/world/courses/studies'
import { type App, CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'

const ALL = '/pages/new_class/other/allClass_new'
const selected = (app: App) => app.all('[aria-selected=true]')[0]?.textContent?.trim()
const asked = (app: App) =>
  app.requests('/getClassProject').map(({ fields }) => `${fields.project_type}/${fields.page}${fields.keywords ?? ''}`)

test('the tab lists one category at a time, the offline courses too', async () => {
  const app = await startApp('/pages/new_class/index', {}, { as: CLIENT })
  await app.tap('成长课程')
  await app.scrollToEnd()
  await app.tap('大咖课程')
  expect(asked(app)).toEqual(['1/1', '2/1', '2/2', '1/1'])
  await app.tap('线下课程', 1)
  expect(app.text()).toMatch(/¥2980.00.*免费/)
  await app.tap('父母成长沙龙')
  expect(app.text()).toMatch(/^课程详情父母成长沙龙免费/)
  await app.back()
  await app.tap('线下课程')
  expect([app.route(), selected(app)]).toEqual([ALL, '线下课程'])
})

test('after a lost connection one tap brings the whole tab', async () => {
  const app = await startApp('/pages/new_class/index', {}, { mood: 'offline' })
  app.mood('normal')
  await app.tap('重试')
  expect(app.text()).toMatch(/全部课程.*热门课程.*师资力量.*大咖课程/)
})

test.for([
  [ALL, {}, '大咖课程', ['1/1']],
  [ALL, { ids: 2 }, '专业课程', ['1/1', '3/1']],
  [ALL, { ids: 40 }, '线下课程', ['1/1']],
  ['/pages/new_class/other/allClass', { ids: 5 }, '精选课程', ['5/1']],
  ['/pages/new_class/other/allClass', { ids: 0 }, '大咖课程', ['1/1']],
] as const)('%s with %o opens on %s', async ([route, query, name, requests]) => {
  const app = await startApp(route, query, { as: CLIENT })
  expect([selected(app), asked(app)]).toEqual([name, requests])
})

test('a search holds for the shown category and those loaded later, until a pull', async () => {
  const app = await startApp(ALL, { ids: 1, birthday: 1 }, { as: CLIENT })
  await app.type('请输入要搜索的内容...', '睡眠')
  await app.tap('搜索')
  expect(app.all('.course')).toHaveLength(1)
  await app.tap('大咖课程')
  await app.tap('专业课程')
  await app.pullDown()
  expect(asked(app)).toEqual(['1/1', '2/1', '2/1睡眠', '3/1睡眠', '3/1'])
  await app.tap('催眠入门十二讲')
  expect(app.query()).toMatchObject({ open_id: '2' })
})

test.for([
  [ALL, { ids: 1 }],
  ['/pages/course/specialTopic/specialTopicDetail', { id: 2 }],
] as const)('%s follows what was done in the cart', async ([route, query]) => {
  const app = await startApp(route, query, { as: CLIENT, world: () => cartOf(1).add(1) })
  await app.tap('加入')
  await app.tap('X2')
  for (const text of ['清空购物车', '确定']) await app.tap(text)
  await app.back()
  await app.wait(500)
  expect(app.text()).not.toMatch(/已加|X\d/)
})
