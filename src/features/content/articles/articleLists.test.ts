import { startApp } from '@test/app'
import { expect, test } from 'vitest'

const GRID = '/pages/home/Fs-nav/Fs-nav'
const LIST = '/pages/home/miravelList'
const ARTICLES = '/Article/article_list_new_new2'

test.each([
  ['its own category', '1', '缓解焦虑', '11'],
  ['the fifth, for a category that the server does not list', '99', '睡前安眠', '51'],
])('the grid shows the sub-categories of %s', async (_, type, title, class_id) => {
  const app = await startApp(GRID, { type })
  await app.tap(title)
  expect([app.route(), app.query()]).toEqual([LIST, { type, class_id, title }])
})

test('a search stays in the sub-category, and a pull-down drops it', async () => {
  const app = await startApp(LIST, { type: 5, class_id: 51, title: '睡前安眠' })
  await app.type('搜索...', '身体扫描')
  await app.tap('搜索')
  expect(app.requests(ARTICLES).at(-1)?.fields).toMatchObject({
    page: '1',
    keywords: '身体扫描',
    article_type: '5',
    class_id: '51',
  })
  expect(app.all('article')).toHaveLength(1)
  await app.pullDown()
  expect(app.all('article')).toHaveLength(2)
  expect(app.find('搜索...')).toHaveProperty('value', '')
})

test.each([
  [20, 1],
  [21, 2],
])('a total of %i takes %i pages', async (count, pages) => {
  const data = Array.from({ length: 20 }, (_, id) => ({ id: id + 1, title: '一篇文章' }))
  const app = await startApp(LIST, { type: 1 }, { replies: { [ARTICLES]: { code: 1, data: { count, data } } } })
  await app.type('搜索...', '还没有搜')
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect(app.requests(ARTICLES).map(({ fields }) => fields.keywords)).toEqual(Array(pages).fill(''))
})
