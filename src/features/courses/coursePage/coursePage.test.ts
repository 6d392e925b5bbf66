import { memberById } from '@server/world/account/members'
import { tellMember } from '@server/world/chat/notices'
import { courseById, Sample } from '@server/world/courses/courses'
import { grantCourse } from '@server/world/courses/studies'
import { addStock, handOver } from '@server/world/promotion/gifts'
import { CLIENT, type Start, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { useCart } from '@/core/store'
import { unixNow } from '@/core/time'
import { readRoute } from '@/platform/routes'

const COURSE = '/pages/course/courseDetail/index'
const open = (query: object, o: Start = { as: CLIENT }) => startApp(COURSE, query, o)

test.for([
  [{ open_id: Sample.grouped }, /拼团价 ¥69.00.*99.00.*发起拼团.*1人在拼/, /剩余时间/],
  [{ open_id: Sample.timedGroup }, /3人团.*剩余时间.*2人在拼/, /拼团价/],
  [{ open_id: Sample.grouped, istype: 6 }, /参与砍价/, /拼团|在拼/],
  [{ open_id: Sample.grouped, zone: 1 }, /99\.00.*立即购买/, /拼团|在拼/],
  [{ open_id: Sample.discounted, zone: 1, istype: 4 }, /剩余时间.*55.20.*¥69.00.*8折/, /0元学课/],
  [{ open_id: Sample.owned }, /资料.*1、认识你的睡眠.*赠送好友/, /立即购买|加入|试看/],
  [{ open_id: 999 }, /课程不存在或已下架/, /立即购买/],
] as const)('%o shows %s', async ([query, shown, hidden]) => {
  const app = await open(query)
  expect(app.text()).toMatch(shown)
  expect(app.text()).not.toMatch(hidden)
})

test('when a discount runs out, the full price holds', async () => {
  const world = () => void (courseById(Sample.discounted)!.discount!.ends = unixNow() + 5)
  const app = await open({ open_id: Sample.discounted, zone: 1, istype: 4 }, { as: CLIENT, world })
  expect(app.text()).toMatch(/剩余时间.*55\.20/)
  await app.wait(7000)
  expect(app.text()).toContain('69.00')
  expect(app.text()).not.toMatch(/剩余时间|55\.20/)
})

test('the cart and the favourite follow the reply, not the tap', async () => {
  const app = await open({ open_id: Sample.timedGroup })
  await app.tap('加入')
  expect([app.toast(), useCart().coursenum]).toEqual(['已加入购物车', 1])
  await app.tap('收藏')
  expect(app.toast()).toBe('收藏成功')
  await app.wait(600)
  app.mood('refused')
  await app.tap('收藏')
  await app.wait(600)
  app.mood('normal')
  await app.tap('收藏')
  expect(app.toast()).toBe('取消成功')
})

test('the page follows what happened to its course in the cart', async () => {
  const app = await open({ open_id: Sample.plain })
  await app.tap('加入')
  await app.tap('购物车')
  for (const text of ['清空购物车', '确定']) await app.tap(text)
  await app.back()
  expect(useCart().coursenum).toBe(0)

  await app.tap('加入')
  await app.tap('购物车')
  grantCourse(1, courseById(Sample.plain)!)
  await app.back()
  expect(app.text()).not.toMatch(/立即购买|已加|试看/)
})

test('a course that arrives as a gift opens on the page that sold it, and later news leave the reader where they are', async () => {
  const app = await open({ open_id: Sample.plain, tuiguang: 7 })
  const [stock, client] = [addStock({ owner: 3, course: courseById(Sample.plain)!, copies: 1 }), memberById(1)!]
  handOver({ stock, giver: 3 }, client.mobile, client)
  await app.wait(100)
  expect(app.text()).toMatch(/1、从这里开始/)
  expect(app.text()).not.toMatch(/立即购买|试看/)

  await app.tap('简介')
  tellMember(1, { title: '通知', text: '别的消息' })
  await app.wait(100)
  expect(app.text()).toMatch(/更多推荐/)
  // An advert's click is counted once.
  expect(app.requests('project_info').map(({ fields }) => fields.tuiguang)).toEqual(['7', '0', '0'])
})

test.for([
  [CLIENT, '1'],
  [undefined, '3'],
] as const)('a link shared by %s names member %s and the first open group', async ([as, sharer]) => {
  const app = await open({ open_id: Sample.timedGroup, from_member_id: 3, small_shop_id: 'null', group_id: 3 }, { as })
  await app.tap('分享')
  await app.tap('微信好友')
  const link = readRoute(phone.copied[0]!.split('#')[1]!)
  expect(link).toMatchObject({
    path: COURSE,
    query: { open_id: '4', project_type: '1', open_type: '2', from_member_id: sharer, small_shop_id: '0', group_id: '3' },
  })
})
