import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'

const FOOTPRINTS = '/pages/min/my/footprint'
const HISTORY = '/pages/min/my/history'

test('a footprint of a later page joins its day', async () => {
  const visit = (date: string, title: string) => ({ date, title, time: '09:00', type: '4', objid: 1 })
  const first = Array.from({ length: 10 }, (_, index) => visit(index ? '03-06' : '03-07', `课${index}`))
  const myVistor = ({ page }: Record<string, string>) => ({ code: 1, list: page === '1' ? first : [visit('03-07', '迟来的')] })
  const app = await startApp(FOOTPRINTS, {}, { as: CLIENT, replies: { myVistor } })
  await app.scrollToEnd()
  expect(app.all('section h2').map(day => day.textContent)).toEqual(['03-07', '03-06'])
  expect(app.all('section')[0]?.textContent).toContain('迟来的')
})

test('a footprints tab reads on each time it is shown', async () => {
  const app = await startApp(FOOTPRINTS, {}, { as: CLIENT })
  for (const tab of ['动态', '咨询', '动态']) await app.tap(tab)
  expect(app.requests('/User/myVistor').map(({ fields }) => `${fields.type}/${fields.page}`)).toEqual([
    '0/1',
    '1/1',
    '2/1',
    '1/2',
  ])
})

test.for([
  [{ type: '1', new: '1', objid: 7 }, '/pages/home/article/article-item', '情绪低落和抑郁，有什么不同'],
  [{ type: '1', new: '2', objid: 7 }, '/pages/home/article/article-item-new', '情绪低落和抑郁，有什么不同'],
  [{ type: '2', objid: 1002 }, '/pages/counsel/onlineCounsel/onlineCounselDetail', '陪你走出情绪低谷¥650'],
  [{ type: '3', objid: 2001 }, '/pages/set-meal/set-meal', '情绪减压 · 4 次陪伴计划¥2040'],
  [{ type: '4', objid: 7 }, '/pages/course/courseDetail/index', '与焦虑做朋友'],
  [{ type: '5', objid: 7 }, '/pages/new_counsel/consult/consult_details', '名片周远'],
] as const)('the footprint %o opens %s', async ([kind, route, shown]) => {
  const list = [{ ...kind, title: '看过的', date: '03-07', time: '09:00' }]
  const app = await startApp(FOOTPRINTS, {}, { as: CLIENT, replies: { myVistor: { code: 1, list } } })
  await app.tap('看过的')
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test.for([
  ['课程', '成长课程', '/pages/course/courseDetail/index', '21 天情绪自愈课'],
  ['咨询', '线上咨询', '/pages/counsel/onlineCounsel/onlineCounselDetail', '陪你走出情绪低谷¥300'],
  ['咨询', '线下咨询', '/pages/counsel/offlineCounsel/offlineCounselDetail', '给紧绷的自己松松绑¥600'],
  ['直播', '房号:26030701', '/pages/live/liveDetail/index', '自我催眠入门直播课'],
] as const)('a record under %s marked %s opens its page', async ([tab, label, route, shown]) => {
  const app = await startApp(HISTORY, {}, { as: CLIENT })
  await app.tap(tab)
  await app.tap(label)
  expect([app.route(), app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test('deleting needs a mark and a yes, keeps the marks on failure, and lets later records move up', async () => {
  const app = await startApp(HISTORY, {}, { as: CLIENT })
  await app.tap('编辑')
  await app.tap('删除')
  expect(app.toast()).toBe('未选择删除项！')

  await app.tap('全选')
  await app.tap('成长课程')
  await app.tap('删除')
  await app.tap('取消')
  expect(app.requests('/history_del')).toEqual([])

  app.mood('refused')
  await app.tap('删除')
  await app.tap('确定')
  expect(app.toast()).toBe('错误：服务繁忙')
  expect(app.all('.record[aria-checked=true]')).toHaveLength(9)

  app.mood('normal')
  await app.tap('删除')
  await app.tap('确定')
  expect(app.toast()).toBe('删除成功！')
  expect(app.requests('/history_del').at(-1)?.fields).toMatchObject({ type: '1', ids: '2,3,4,5,6,7,8,9,10' })
  expect(app.all('.record[aria-checked=false]')).toHaveLength(4)
})
