import { memberById } from '@server/world/account/members'
import { type App, startApp } from '@test/app'
import { peer } from '@test/peers'
import { expect, test } from 'vitest'
import { PROFILE, SERVICE } from '@/features/kit/routes/openProfile'
import { oldKeywords } from './history'
import { HOME } from '@/platform/pageTable'

const CATALOGUE = '/pages/home/zixun/index'
const QUALIFIED = '/pages/home/home_item'
const FREE = '/pages/home/item_y'

const asked = (app: App) => app.requests('/get_subscribe_list').map(({ fields }) => fields)

async function tapAll(app: App, texts: string) {
  for (const text of texts.split(' ')) await app.tap(text)
  return asked(app).at(-1)
}

test('an entry of the directory opens its class, which holds until another is chosen', async () => {
  const app = await startApp('/pages/home/zixun/consulting')
  expect(await tapAll(app, '失眠')).toMatchObject({ c_class_id: '13', class_id: '0', is_type: '2' })
  expect(await tapAll(app, '排序 价格排序')).toMatchObject({ c_class_id: '13', order_by: '2' })
  expect(await tapAll(app, '失眠 亲子教育 确定')).toMatchObject({ c_class_id: '0', class_id: '3' })
  expect(await tapAll(app, '亲子教育 重置 确定')).toMatchObject({ c_class_id: '13', class_id: '0' })
})

test.for([
  [CATALOGUE, { istype: 7 }, { yellowVip: '1' }, PROFILE, '苏静宜'],
  [CATALOGUE, { istype: 0, type_type: 71 }, { yellowVip: '0', hover_type: '0' }, PROFILE, '袁素心'],
  [CATALOGUE, { istype: 14, verif_type: 10 }, { verif_type: '10' }, PROFILE, '余暖'],
  [CATALOGUE, { istype: 14 }, { verif_type: '0' }, SERVICE, '袁素心'],
  [QUALIFIED, { type: 2 }, { verif_type: '2', is_type: '1', type: '0' }, SERVICE, '夏语桐'],
  [QUALIFIED, {}, { verif_type: '0' }, PROFILE, '袁素心'],
  [FREE, {}, { verif_type: '6', c_class_id: '66', is_type: '1' }, SERVICE, '袁素心'],
] as const)('%s with %o asks for %o, and a card opens %s of %s', async ([route, query, fields, opened, name]) => {
  const app = await startApp(route, query)
  expect(asked(app)).toMatchObject([fields])
  app.all('.person')[0]!.click()
  await app.wait()
  expect([app.route(), app.query()?.type_y]).toEqual([opened, route === FREE ? '999' : undefined])
  expect(app.text()).toContain(name)
})

test.for([
  [{ istype: 9 }, { online: '1' }, ['公益倾听 15 分钟', '和焦虑好好相处']],
  [{ istype: 8, min_price: 50 }, { hover_type: '2', min_price: '50' }, ['和焦虑好好相处']],
] as const)('with %o only who is there and listens is listed, what is free first', async ([query, fields, titles]) => {
  const app = await startApp(CATALOGUE, query)
  const cards = () => app.all('.person').map(card => titles.find(title => card.textContent.includes(title)))
  expect(asked(app)).toMatchObject([fields])
  for (const text of ['现在没有合适的咨询师在线', '发布需求', '预约咨询']) expect(app.text()).toContain(text)
  expect(app.all('a[href^="tel:"]').map(({ textContent }) => textContent)).toEqual(['12356', '120', '110'])
  // Another is there too, but takes only bookings.
  memberById(103)!.is_open_now = 0
  const [counsellor] = await Promise.all([peer('2'), peer('103')])
  await app.wait(10_000)
  expect(cards()).toEqual(titles)
  await counsellor.logout()
  await app.wait(10_000)
  expect(cards()).toEqual([])
})

test.for([
  [CATALOGUE, {}, '筛选 500以下 OH咨询师 大V 确定', { price_qj: '5', verif_type: '11', more_where: '3' }],
  [CATALOGUE, {}, '筛选 500以下 确定 筛选·1 重置 确定', { price_qj: '0' }],
  [CATALOGUE, { istype: 14, verif_type: 10 }, '筛选 确定', { verif_type: '0' }],
  [QUALIFIED, { type: 3 }, '筛选 线上预约 确定', { subscribe_type: '2', price_qj: '0', verif_type: '3' }],
  [QUALIFIED, { type: 3 }, '筛选 500以下 不限 确定', { subscribe_type: '0', price_qj: '5', verif_type: '12' }],
  [FREE, {}, '筛选 线上即刻 女咨询师 确定', { subscribe_type: '1', more_where: '2', verif_type: '6', c_class_id: '66' }],
] as const)('%s with %o: "%s" asks for %o', async ([route, query, taps, fields]) => {
  expect(await tapAll(await startApp(route, query), taps)).toMatchObject(fields)
})

test('a search starts at page 1 and keeps the filters; later pages belong to what was searched', async () => {
  const app = await startApp(CATALOGUE)
  await tapAll(app, '筛选 女咨询师 确定')
  await app.type('搜索...', '关系')
  await app.scrollToEnd()
  await app.tap('搜索')
  await app.scrollToEnd()
  expect(asked(app).map(({ page, keywords, more_where }) => [page, keywords, more_where].join())).toEqual([
    '1,,0',
    '1,,2',
    '2,,2',
    '1,关系,2',
    '2,关系,2',
  ])
  expect(oldKeywords()).toEqual(['关系'])
})

test.for([
  [CATALOGUE, ''],
  [QUALIFIED, '情绪'],
  [FREE, '情绪'],
] as const)('a pull-down on %s drops region, sort and keyword, and leaves "%s" in the bar', async ([route, bar]) => {
  const app = await startApp(route)
  await app.type('搜索...', '情绪')
  expect((await tapAll(app, '搜索 地区 浙江 杭州市 排序 销量优先 筛选 女咨询师 确定'))?.city_id).not.toBe('0')
  await app.pullDown()
  expect(asked(app).at(-1)).toMatchObject({ province_id: '0', city_id: '0', order_by: '1', keywords: '', more_where: '2' })
  expect(app.text()).toContain('地区')
  expect(app.find('搜索...')).toHaveProperty('value', bar)
})

test('whoever searches for a way to die finds whom to call, and somebody who listens', async () => {
  const app = await startApp(CATALOGUE)
  await app.type('搜索...', '割腕')
  await app.tap('搜索')
  expect(app.text()).toMatch(/12356.*公益倾听 15 分钟/)
  await app.open('/pages/home/search/searchResult', { defaultKeyword: '割腕' })
  expect(app.text()).toMatch(/12356.*公益倾听 15 分钟/)
})

test('the free list ends with its own words, and its arrow leads home', async () => {
  const app = await startApp('/pages/home/zixun/consulting')
  await app.open(FREE)
  expect(app.text()).toContain('没有更多数据了...')
  await app.tap('返回')
  expect([app.routes(), app.text()]).toEqual([[HOME], expect.stringContaining('找咨询师')])
})
