import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { placesOf, supervisionGroups } from '@server/world/promotion/supervision'
import { daysAgo } from '@server/world/state'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { checkOut } from '@test/paying'
import { expect, test } from 'vitest'
import { markAttended, transferPlace } from './api'

const GROUP = '/pages/min/Du/Supervision'
const LIST = '/pages/min/Du/dlist/dlist'
const RECORDS = '/pages/min/Du/userxu/userxu'
const PURCHASES = '/pages/min/poster/DiscountZone/it-hd'
const ORDER = 'GroupBuy'

const [RUNNING, OVER, TOPICAL] = [8600, 8601, 8606]
const placesOfClient = () => placesOf(memberById(1)!).map(({ detail }) => detail.group.id)

test('an own place costs the group price, and its buyer then invites others', async () => {
  const app = await startApp(GROUP, { open_id: RUNNING, from_member_id: 2 }, { as: CLIENT })
  expect(app.text()).toMatch(/已开课，报名后不能取消.*立即报课/)
  await app.tap('立即报课')
  await checkOut(app)
  expect(app.requests(ORDER)).toMatchObject([{ fields: { sid: '8600', from_id: '2', mobile: '', log_id: '0' } }])
  for (const text of ['立即付款', '确认支付']) await app.tap(text)
  expect(app.text()).toMatch(/我的拼团.*邀请好友.*报课记录\s*用户：林晓/)
  await app.wait(1500)
  expect([app.routes(), app.query()]).toEqual([[PURCHASES], { istype: '12' }])
  // Only the place in the group that is still to begin can be given back.
  const cancellable = app.all('li').map(row => [/倾听|焦虑|家庭/.exec(row.textContent)?.[0], /取消/.test(row.textContent)])
  expect(cancellable).toEqual([
    ['倾听', false],
    ['家庭', true],
    ['焦虑', false],
  ])
})

test('a gift needs a whole phone number, costs the list price, and offers what its receiver can choose', async () => {
  const app = await startApp(GROUP, { open_id: TOPICAL }, { as: CLIENT })
  await app.tap('赠送好友')
  expect(app.text()).toContain('389.00')
  await app.type('赠送人手机号', '13800')
  await checkOut(app)
  expect([app.toast(), app.requests(ORDER)]).toEqual(['请输入正确的手机号', []])

  await app.type('赠送人手机号', '13800000002')
  for (const text of ['选择课程', '确定']) await app.tap(text)
  await app.tap('立即下单')
  expect(app.requests(ORDER)).toMatchObject([{ fields: { mobile: '13800000002', log_id: '1' } }])
  for (const text of ['立即付款', '确认支付']) await app.tap(text)
  expect(placesOf(memberById(2)!)).toMatchObject([{ fen: 38_900, member: 1 }])
  expect(inboxOf(2).notices[0]!.text).toMatch(/^林晓送给您一个督导名额/)

  // The client has brought the first two to other groups already.
  await app.tap('立即报课')
  await app.tap('选择课程')
  expect(app.all('[role=option]').map(option => option.textContent!.trim())).toEqual(['青少年个案', '哀伤个案'])
})

test.for([
  ['13800000001', '不能赠送给自己'],
  ['13912345678', '该手机号尚未注册，请先邀请对方注册'],
  // Their block of the organiser is nobody else's business.
  [COUNSELLOR, '该用户不能报名此督导'],
] as const)('a gift to %s: %s', async ([mobile, told]) => {
  const app = await startApp(GROUP, { open_id: RUNNING }, { as: CLIENT, world: () => block(2, 3) })
  await app.tap('赠送好友')
  await app.type('赠送人手机号', mobile)
  await checkOut(app)
  expect(app.toast()).toBe(told)
})

test('an ended group sells nothing and is not shared', async () => {
  const app = await startApp(GROUP, { open_id: OVER }, { as: CLIENT })
  expect(app.text()).toMatch(/已结束.*拼团已结束/)
  expect(app.text()).not.toMatch(/剩余时间|立即报课/)
  await app.tap('分享')
  expect(app.toast()).toBe('活动已结束')
})

test('only the organiser says who has come', async () => {
  const client = await startApp(RECORDS, { open_id: RUNNING }, { as: CLIENT })
  expect(client.text()).toContain('支付时间')
  expect(client.text()).not.toMatch(/未上课|已上课|发信息/)
  expect((await markAttended({ id: 8702 })).code).toBe(0)

  const app = await startApp(RECORDS, { open_id: RUNNING }, { as: ANCHOR })
  expect(app.text()).toMatch(/未上课.*发信息/)
  const open = () => app.all('button').filter(one => one.textContent!.trim() === '已上课').length
  for (const text of ['已上课', '确定']) await app.tap(text)
  expect([open(), app.toast()]).toEqual([2, '已上课'])
  await app.pullDown()
  expect(open()).toBe(2)
})

test.for([
  [{ istype: 17, ids: 8701, type: 3 }, '立即改签', '改签成功', [8606, 8601]],
  [{ istype: 18, ids: 8700, fxtype: 1 }, '立即报课', '报课成功', [8600, 8602, 8601]],
] as const)('with %o a place goes on to another group, once', async ([query, button, told, places]) => {
  const app = await startApp(LIST, query, { as: CLIENT })
  await app.tap(button, 'fxtype' in query ? 0 : 1)
  expect(placesOfClient()).toHaveLength(2)
  await app.tap('确定')
  expect(app.toast()).toBe(told)
  expect(placesOfClient().toSorted()).toEqual([...places].toSorted())
  const [further] = supervisionGroups().filter(({ id }) => id === 8604)
  if ('fxtype' in query) expect((await transferPlace({ id: query.ids, new_id: further!.id, fxtype: 1 })).code).toBe(0)
})

test('whoever has blocked its organiser reads so, and not that a supervision is gone', async () => {
  const app = await startApp(GROUP, { open_id: RUNNING }, { as: CLIENT, world: () => block(1, 3) })
  expect(app.text()).toContain('您已屏蔽对方')
})

test('a place that has left a group under way offers no 取消', async () => {
  const app = await startApp(PURCHASES, { istype: 12 }, { as: CLIENT })
  expect(app.text()).toContain('取消')
  const place = placesOf(memberById(1)!).find(({ id }) => id === 8701)!
  place.detail.group.starts = daysAgo(0)
  expect((await transferPlace({ id: place.id, new_id: TOPICAL, fxtype: 0 })).code).toBe(1)
  await app.pullDown()
  expect(app.text()).toMatch(/已报课 ?改签/)
  expect(app.text()).not.toContain('取消')
})

test('whoever comes back to the catalogue from paying reads that they have a place', async () => {
  const app = await startApp(LIST, { istype: 15 }, { as: CLIENT })
  const first = () => app.all('li')[0]!.textContent
  expect(first()).toContain('立即报课')
  for (const text of ['倾听与共情（第 3 期）', '立即报课']) await app.tap(text)
  await checkOut(app)
  for (const text of ['立即付款', '确认支付']) await app.tap(text)
  await app.wait(1500)
  await app.back()
  expect([app.route(), first()]).toEqual([LIST, expect.stringContaining('已报课')])
})

test('the catalogue has its kinds and its search; without a mode it is the own list', async () => {
  const app = await startApp(LIST, { istype: 15 }, { as: COUNSELLOR })
  const rows = () => app.all('li').length
  expect(rows()).toBe(20)
  await app.scrollToEnd()
  expect(rows()).toBe(25)
  await app.tap('高阶课')
  expect(rows()).toBe(6)
  await app.type('搜索...', '青少年')
  await app.tap('搜索')
  expect(app.requests('allGroupList').at(-1)!.fields).toMatchObject({ keywords: '青少年', type: '2', page: '1' })
  expect(app.text()).not.toContain('催眠技术')

  await app.open(LIST)
  expect(app.text()).toMatch(/个案督导课程/)
})
