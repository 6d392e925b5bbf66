import { type App, startApp } from '@test/app'
import { expect, test } from 'vitest'

const COUNSELLORS = '/pages/home/components/listeninggroup/listening'
const asked = (app: App) => app.requests('_ranking').map(({ fields }) => [fields.type, fields.page].join('/'))

test('the counsellors open on the period asked for, page until none are left, and keep each tab', async () => {
  const app = await startApp(COUNSELLORS, { istype: 6, ind: 1 })
  for (let turn = 0; turn < 3; turn++) await app.scrollToEnd()
  expect(app.all('.entry')).toHaveLength(40)
  expect(app.all('.place[role=img]')).toHaveLength(3)
  expect(app.text()).toContain('没有更多了~')
  for (const tab of ['周排行', '月排行', '周排行']) await app.tap(tab)
  expect(asked(app)).toEqual(['6/1', '6/2', '6/3', '5/1'])
})

test.for([
  ['[aria-label^=等级]', '/pages/new_counsel/consult/dj', '等级规则'],
  ['.entry', '/pages/new_counsel/consult/consult_details', '名片周远'],
] as const)('a tap on %s opens only %s', async ([selector, route, shown]) => {
  const member_ranking = { code: 1, response_data: [{ id: 7, name: '周远', grade: 2 }] }
  const app = await startApp(COUNSELLORS, {}, { replies: { member_ranking } })
  app.all(selector)[0]!.click()
  await app.wait()
  expect([app.routes(), app.text()]).toEqual([[COUNSELLORS, route], expect.stringContaining(shown)])
})

test('only the first tab of the stores tells the people served; an entry opens its store', async () => {
  const app = await startApp('/pages/home/components/hypnotic/hypnotic')
  expect(app.text()).toContain('服务人数 3260人')
  await app.tap('最受欢迎')
  expect(app.text()).not.toContain('服务人数')
  expect(asked(app)).toEqual(['1/', '2/1'])
  await app.tap('慢时光催眠馆')
  expect(app.text()).toMatch(/^慢时光催眠馆营业中/)
})
