import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { orders, refund, settle } from '@server/world/orders/orders'
import { decide } from '@server/reviews'
import { distributionOf, shopOf, ties } from '@server/world/stores/shops'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { sentTwice, unheard } from '@test/network'
import { checkOut } from '@test/paying'
import { expect, test, vi } from 'vitest'
import { orderPrivilege } from '@/features/counselling/privileges/api'
import { ownOrder } from '@/features/courses/purchase/api'
import { orderGifts, orderVip } from '@/features/memberships/grades/api'
import { PayType } from '@/features/money/payment/payTypes'
import { device } from '@/platform/device'
import { routeOfLink } from '@/features/kit/sharing/links'
import type { Route } from '@/platform/pageTable'
import { readRoute, routeText } from '@/platform/routes'
import { social } from '@/platform/social'
import { addItem, bindShop, customerOrders, recordCall, shopRevenue, shopSales, unbindShop } from './api'

const SHOP = '/pages/min/make/make'
const ITEMS = '/pages/min/make/item'
const COURSES = '/pages/min/make/add_souse_item'

const address = (app: App) => routeText(app.route()!, app.query()!)
const shopped = (type: number) => shopOf(2)!.wares.filter(ware => ware.type === type).length

test('a name is saved once, an emptied one is refused, and the old name can come back', async () => {
  const app = await startApp(SHOP, {}, { as: COUNSELLOR })
  const rename = async (name: string) => {
    await app.type('商城名称', name)
    app.find('商城名称').dispatchEvent(new Event('blur'))
    await app.wait()
  }
  await rename(' ')
  expect(app.toast()).toBe('名称不能为空')
  for (const name of ['新店', '新店', '静宜的解忧小店']) await rename(name)
  expect(app.requests('/editMyShopInfo').map(({ fields }) => fields.shopname)).toEqual(['新店', '静宜的解忧小店'])
  expect(shopOf(2)!.name).toBe('静宜的解忧小店')
})

test('the owner sees three of a kind, and each button opens the list that it names', async () => {
  const app = await startApp(SHOP, { small_shop_id: 'null' }, { as: COUNSELLOR })
  for (const [tab, more, all, add] of [
    ['咨询', `${ITEMS}?type=5`, '店内咨询', `${ITEMS}?type=6`],
    ['套餐', `${ITEMS}?type=2`, '店内套餐', '/pages/min/make/add_set_meal'],
    ['课程', `${COURSES}?type=4`, '店内课程', `${COURSES}?type=2`],
    ['权益', `${COURSES}?type=6`, '店内权益', `${COURSES}?type=5`],
  ]) {
    await app.tap(tab!)
    expect(app.all('li').length).toBeLessThanOrEqual(3)
    await app.tap('查看更多')
    expect([address(app), app.text()]).toEqual([more, expect.stringContaining(all!)])
    await app.back()
    await app.tap(`添加${tab}`)
    expect(address(app)).toBe(add)
    await app.back()
  }
})

test('a visitor needs no login, manages nothing, and buys through the shop', async () => {
  const app = await startApp(SHOP, { small_shop_id: 2, from_member_id: 2, make: 'make' })
  expect(app.text()).not.toMatch(/移除|分享|我的客户/)
  await app.tap('会员')
  expect(app.text()).toContain('去分享')
  await app.tap('课程')
  await app.tap('21 天情绪自愈课')
  expect([app.route(), app.query()]).toMatchObject(['/pages/course/courseDetail/index', { small_shop_id: '2' }])
})

test('whoever has blocked its owner reads so, and not that a shop is gone', async () => {
  const app = await startApp(SHOP, { small_shop_id: 2 }, { as: CLIENT, world: () => block(1, 2) })
  expect(app.text()).toContain('您已屏蔽对方')
})

test('whoever has no shop of their own shares the one that they look at', async () => {
  const share = vi.spyOn(social, 'share')
  for (const [as, me, own] of [
    [CLIENT, '1', '2'],
    [ANCHOR, '3', '3'],
  ] as const) {
    const app = await startApp(SHOP, { small_shop_id: 2 }, { as })
    await app.tap('分享')
    await app.tap('微信好友')
    const link = routeOfLink(share.mock.lastCall![0].link!)
    expect(Object.fromEntries(new URLSearchParams(link.split('?')[1]))).toEqual({
      small_shop_id: own,
      from_member_id: me,
      make: 'make',
    })
  }
})

test('who sends a membership from their shop is named to its page', async () => {
  const share = vi.spyOn(social, 'share')
  const owner = await startApp(SHOP, {}, { as: COUNSELLOR })
  for (const text of ['会员', '去分享', '微信好友']) await owner.tap(text)
  const { path, query } = readRoute(routeOfLink(share.mock.lastCall![0].link!))
  const buyer = await startApp(path as Route, query, { as: CLIENT })
  await buyer.tap('开通会员')
  await checkOut(buyer)
  expect(buyer.requests('/addVipOrderV1')[0]?.fields).toMatchObject({ from_user_id: '2', small_shop_id: '2' })
})

test('what is added from the catalogue stands in the shop, and what is taken out leaves it', async () => {
  const app = await startApp(COURSES, { type: 2 }, { as: COUNSELLOR })
  const before = shopped(3)
  app.reply('addItem', sentTwice(addItem))
  await app.tap('添加')
  expect([app.toast(), shopped(3)]).toEqual(['添加成功', before + 1])
  await app.open(COURSES, { type: 4 })
  app.mood('refused')
  await app.tap('移除')
  expect([app.toast(), app.all('li').length]).toEqual(['服务繁忙', before + 1])
  app.mood('normal')
  await app.wait(600)
  await app.tap('移除')
  expect([app.toast(), app.all('li').length, shopped(3)]).toEqual(['移除成功', before, before])
})

test("the catalogue of services begins in the member's province, and a pull brings everything", async () => {
  const app = await startApp(ITEMS, { type: 6 }, { as: COUNSELLOR })
  const asked = () => app.requests('/getAllShopList').at(-1)!.fields
  expect(asked()).toMatchObject({ type: '1', province_id: '1', page: '1' })
  await app.tap('筛选')
  await app.tap('倾听小组')
  expect(asked()).toMatchObject({ province_id: '1', order_by: '2', page: '1' })
  await app.pullDown()
  expect(asked()).toMatchObject({ province_id: '0', city_id: '0', order_by: '0', limit: '10' })
  await app.scrollToEnd()
  expect(asked().page).toBe('2')
})

test.for([
  ['/pages/min/make/add_set_meal', '/getAllShopList', '10'],
  ['/pages/min/make/add_souse_item', '/getShopList', '10'],
  ['/pages/min/retail/made', '/getMyRetailListAll', '3'],
] as const)('%s names the size of a page as its endpoint reads it', async ([route, path, pageSize]) => {
  const app = await startApp(route, {}, { as: COUNSELLOR })
  const { fields } = app.requests(path)[0]!
  expect([fields.pageSize, fields.limit]).toEqual([pageSize, undefined])
  // Only the list of services starts with the member's own province.
  expect(Number(fields.province_id ?? 0)).toBe(0)
})

const INTO_SHOP_2 = { small_shop_id: 2 }
const buy = async (sn = '') => (settle(orders().get(sn)!, PayType.wechat), orders().get(sn)!)

test('every purchase through a shop becomes a sale, of which the owner gets a share once it is reviewed', async () => {
  await startApp(SHOP, INTO_SHOP_2)
  const revenue = async () => Number((await ask(2, shopRevenue, undefined)).payprice)
  const [before, earned] = [await revenue(), memberById(2)!.amount]
  const course = await buy((await ask(1, ownOrder, { project_id: 2, ...INTO_SHOP_2 })).response_data?.sn)
  const grade = await buy((await ask(1, orderVip, { id: 11, is_up: 0, ...INTO_SHOP_2 })).response_data?.sn)
  await buy((await ask(1, orderGifts, { grade_id: 1, number: 1, ...INTO_SHOP_2 })).data?.sn)
  await buy((await ask(1, orderPrivilege, { noble_id: 1, ...INTO_SHOP_2 })).data?.sn)
  expect((await ask(2, customerOrders, { member_id: 1 })).count).toBe(4)
  // 10 % of 199, 198, 198 and 99.
  expect((await revenue()) - before).toBe(6940)

  decide('shopShare', course.id)
  decide('shopShare', grade.id, '刷单')
  expect([memberById(2)!.amount - earned, (await revenue()) - before]).toEqual([1990, 4960])
  refund(course)
  expect([memberById(2)!.amount - earned, (await revenue()) - before]).toEqual([0, 2970])
  const states = (await ask(2, shopSales, { page: 1, limit: 4 })).data?.map(sale => sale.is_issue)
  expect(states?.sort()).toEqual([1, 1, 3, 5])
})

test('an open list of sales shows the next one by itself', async () => {
  const app = await startApp('/pages/min/make/order', {}, { as: COUNSELLOR })
  const before = app.all('li').length
  await buy((await ask(1, ownOrder, { project_id: 2, ...INTO_SHOP_2 })).response_data?.sn)
  await app.wait()
  expect([app.all('li').length - before, app.text()]).toEqual([1, expect.stringContaining('林晓')])
})

test("a course that is sold, and one that is given back, show on its teacher's open screens", async () => {
  const app = await startApp('/pages/min/order/saleOrder', {}, { as: ANCHOR })
  const before = app.all('article').length
  const course = await buy((await ask(1, ownOrder, { project_id: 2 })).response_data?.sn)
  await app.wait()
  expect(app.all('article').length - before).toBe(1)
  refund(course)
  await app.wait()
  expect(app.all('article')[0]!.textContent).toContain('已退款')
})

test('a call is recorded before it is dialled, and only a customer can be called', async () => {
  const dial = vi.spyOn(device, 'dial').mockResolvedValue(true)
  const app = await startApp('/pages/min/make/my_customer/my_customer', {}, { as: COUNSELLOR })
  app.mood('refused')
  await app.tap('打电话')
  expect(dial).not.toHaveBeenCalled()
  app.mood('normal')
  await app.wait(1100)
  await app.tap('打电话')
  expect(dial.mock.calls).toEqual([[memberById(203)!.mobile]])
  await app.tap('通话记录')
  expect(app.all('li')).toHaveLength(4)
  expect((await ask(2, recordCall, { to_member_id: 1 })).msg).toBe('该用户不是您的客户')
})

test('a cover is chosen when the server has taken it', async () => {
  const app = await startApp('/pages/min/make/image', { image: '/sample/cover/1.svg' }, { as: COUNSELLOR })
  await app.tap('更换封面')
  app.mood('refused')
  await app.tap('封面3')
  const current = () => app.find('当前封面').getAttribute('src')
  expect(app.find('封面1').closest('[aria-pressed]')!.getAttribute('aria-pressed')).toBe('true')
  app.mood('normal')
  await app.wait(600)
  await app.tap('封面3')
  expect([app.toast(), current()]).toEqual(['更换成功', '/sample/cover/7.svg'])
})

test('distribution is one switch on two pages; off, its settings stay shut', async () => {
  const app = await startApp('/pages/min/retail/retail', {}, { as: COUNSELLOR })
  await app.tap('设置分销套餐')
  app.mood('refused')
  await app.tap('开通全部')
  expect(app.find('开通全部').getAttribute('aria-checked')).toBe('true')
  app.mood('normal')
  await app.wait(600)
  await app.tap('开通全部')
  expect([app.toast(), app.text().match(/~未添加~/g)]).toMatchObject(['关闭成功', { length: 3 }])
  await app.back()
  await app.tap('设置分销套餐')
  expect([app.toast(), app.route()]).toEqual(['请先开通分销', '/pages/min/retail/retail'])
  await app.tap('开通分销')
  await app.wait(600)
  await app.tap('取消开通')
  await app.tap('取消')
  expect(distributionOf(2).on).toBe(true)
})

test('a tie to a shop shows on the profile, and in the shop among its partners', async () => {
  const app = await startApp('/pages/min/retail/shop', {}, { as: COUNSELLOR })
  await app.tap('绑定商城')
  expect([app.toast(), ties().at(-1)]).toEqual(['绑定成功', { memberId: 2, shopId: 3 }])
  await app.open('/pages/new_counsel/consult/consult_details', { member_id: 2 })
  await app.wait(1000)
  expect(app.text()).toContain('换绑商城')
  await app.back()
  await app.tap('解绑商城')
  expect(ties().some(({ memberId }) => memberId === 2)).toBe(false)
})

test('past a block nobody stays tied to a shop that they find no more', async () => {
  const app = await startApp('/pages/min/retail/shop', {}, { as: '13800000101', world: () => block(2, 101) })
  expect(app.text()).not.toContain('解绑商城')
  await app.open('/pages/new_counsel/consult/consult_details', { member_id: 101 })
  await app.wait(1000)
  expect(app.find('绑定商城')).toBeTruthy()
})

test('a shop left without hearing the answer, and joined again, can be left again', async () => {
  const isTied = () => ties().some(({ memberId }) => memberId === 2)
  await startApp('/pages/min/retail/shop', {}, { as: COUNSELLOR, replies: { '/unbindShop': unheard(unbindShop) } })
  await expect(unbindShop({ shop_id: 3 })).rejects.toThrow()
  await bindShop({ shop_id: 3 })
  expect(isTied()).toBe(true)
  await unbindShop({ shop_id: 3 }).catch(() => {})
  expect(isTied()).toBe(false)
})
