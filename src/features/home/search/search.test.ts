import { type App, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { storage } from '@/platform/storage'

const SEARCH = '/pages/home/search/search'
const RESULTS = '/pages/home/search/searchResult'
const BY_NEED = '/pages/home/search/search-new'
const SERVICES = '/get_subscribe_list'

const history = () => JSON.parse(storage.get<string>('OldKeys') ?? '[]') as string[]
const asked = (app: App, path: string) => app.requests(path).map(({ fields }) => fields)
const TEN = [...'甲乙丙丁戊己庚辛壬癸']

test.for([
  ['焦虑 & 失眠', TEN, ['焦虑 & 失眠', ...TEN.slice(0, 9)]],
  ['丙', ['甲', '乙', '丙'], ['丙', '甲', '乙']],
  ['甲 ', ['甲'], ['甲 ', '甲']],
  ['100%=#', { not: 'a list' }, ['100%=#']],
] as const)('"%s" is searched for as typed and stands first in the history', async ([keyword, before, after]) => {
  const app = await startApp(SEARCH, {}, { stored: { OldKeys: JSON.stringify(before) } })
  await app.type('搜索...', keyword)
  expect(app.text()).not.toContain('历史搜索')
  await app.tap('搜索')
  expect(asked(app, SERVICES)).toMatchObject([{ keywords: keyword, title: keyword, is_type: '1' }])
  expect(history()).toEqual(after)
})

test('a past keyword searches again on the tab asked for; clearing needs a yes', async () => {
  const app = await startApp(SEARCH, { type: 4 }, { stored: { OldKeys: '["催眠"]' } })
  await app.tap('催眠')
  expect(app.text()).toContain('催眠入门十二讲')
  expect(app.requests(SERVICES)).toEqual([])

  await app.back()
  await app.tap('清除')
  await app.tap('清除历史搜索')
  await app.tap('取消')
  expect(history()).toEqual(['催眠'])
  await app.tap('清除历史搜索')
  await app.tap('确定')
  expect(storage.get('OldKeys')).toBeUndefined()
  expect(app.text()).not.toContain('历史搜索')
})

test('a tab is loaded once for a keyword, and a new search starts all of them over', async () => {
  const app = await startApp(RESULTS, { defaultKeyword: '焦虑' })
  for (const tab of ['咨询', '课程', '咨询师', '咨询']) await app.tap(tab)
  expect(asked(app, SERVICES).map(fields => fields.is_type)).toEqual(['1', '2'])
  expect(asked(app, '/project_list')).toMatchObject([{ type: '0', is_type: '2', num: '10' }])

  await app.type('焦虑', '恐龙')
  await app.tap('搜索')
  await app.tap('课程')
  expect(app.text()).toContain('没有找到相关内容')
  expect(asked(app, '/project_list').at(-1)).toMatchObject({ keywords: '恐龙', page: '1' })
  expect(history()).toEqual(['恐龙'])
})

test('a page that failed is asked for again', async () => {
  const app = await startApp(RESULTS)
  expect(asked(app, SERVICES)[0]).not.toHaveProperty('title')
  await app.tap('套餐')
  app.mood('refused')
  await app.scrollToEnd()
  expect(app.toast()).toBe('错误：服务繁忙')
  app.mood('offline')
  await app.tap('加载失败，点击重试')
  expect(app.busy()).toBe(false)
  app.mood('normal')
  await app.tap('加载失败，点击重试')
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect(asked(app, '/packageSearch').map(({ page }) => page)).toEqual(['1', '2', '2', '2', '3'])
  expect(app.all('.person')).toHaveLength(24)
})

test('a late answer fills the tab that asked', async () => {
  let answer = (_: object) => {}
  const late = () => new Promise<object>(done => (answer = done))
  const app = await startApp(RESULTS, { type: 2 }, { replies: { article_list_keywords: late } })
  await app.tap('课程')
  answer({ code: 1, count: 1, data: [{ id: 1, member_id: 2, title: '迟到的文章' }] })
  await app.wait()
  expect(app.text()).toContain('21 天情绪自愈课')
  expect(app.text()).not.toContain('迟到的文章')
  await app.tap('文章')
  expect(app.text()).toContain('迟到的文章')
})

test.for([
  ['咨询师', '/pages/new_counsel/consult/consult_details', /名片沈若溪/],
  ['咨询', '/pages/counsel/onlineCounsel/onlineCounselDetail', /^咨询详情沈若溪/],
  ['套餐', '/pages/set-meal/set-meal', /^套餐详情沈若溪/],
] as const)('a card under %s opens %s', async ([tab, route, shown]) => {
  const app = await startApp(RESULTS, { defaultKeyword: '沈若溪' })
  await app.tap(tab)
  app.all('.person')[0]!.click()
  await app.wait()
  expect([app.route(), app.text()]).toEqual([route, expect.stringMatching(shown)])
})

test.for([
  ['', SERVICES, { level_id: '', price_qj: '0', c_class_id: '', keywords: '', is_type: '2', page: '1', num: '10' }],
  ['困扰 失恋 情绪压力 亲子教育 职场发展 情绪压力', SERVICES, { c_class_id: '3,4,22' }],
  ['困扰 失恋 情绪压力 重置', SERVICES, { c_class_id: '' }],
  ['困扰 确定 唐 下一步 500-1000', SERVICES, { level_id: '5', price_qj: '4' }],
  ['等级 唐 跳过 500以下 重置', SERVICES, { level_id: '0', price_qj: '0' }],
  ['情绪压力 等级 上古 下一步 500以下 清除全部', SERVICES, { c_class_id: '', level_id: '0', price_qj: '0' }],
  ['等级 唐 套餐服务 恋爱婚姻', '/packageSearch', { class_id: '2', level_id: '' }],
  ['情绪压力 套餐服务 恋爱婚姻 清除全部 咨询服务', SERVICES, { c_class_id: '1' }],
] as const)('the need told by "%s" goes to %s', async ([taps, path, fields]) => {
  const app = await startApp(BY_NEED)
  for (const text of [...taps.split(' ').filter(Boolean), '搜索']) await app.tap(text)
  expect(asked(app, path)).toMatchObject([fields])
})

test('the matches hand `memberids` on from page to page, and a pull-down starts without them', async () => {
  const rows = (count: number) => Array.from({ length: count }, (_, id) => ({ id }))
  const packageSearch = ({ page }: Record<string, string>) =>
    page === '1' ? { code: 1, data: rows(10), count: 13, memberids: '7,8' } : { code: 1, data: rows(3), count: 3 }
  const app = await startApp('/pages/home/search/sea-it', { parms: { num: 10 }, istype: 2 }, { replies: { packageSearch } })
  await app.scrollToEnd()
  await app.scrollToEnd()
  await app.pullDown()
  expect(asked(app, '/packageSearch').map(({ page, memberids }) => `${page}:${memberids}`)).toEqual(['1:', '2:7,8', '1:'])
})

test('after a lost connection one retry brings every list of the form', async () => {
  const app = await startApp(BY_NEED, {}, { mood: 'offline' })
  app.mood('normal')
  await app.tap('重试')
  await app.tap('困扰')
  expect(app.text()).toContain('信任危机')
})
