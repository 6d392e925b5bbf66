import { memberById } from '@server/world/account/members'
import { footprints } from '@server/world/account/visits'
import { consultations } from '@server/world/counselling/consultations'
import { packageById } from '@server/world/counselling/counsellors'
import { Def, grantCoupon } from '@server/world/money/coupons'
import { type App, CLIENT, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { checkOut } from '@test/paying'
import { expect, test, vi } from 'vitest'
import { PACKAGE } from '@/features/kit/routes/openProfile'
import { routeOfLink } from '@/features/kit/sharing/links'
import { readRoute } from '@/platform/routes'
import { social } from '@/platform/social'

const ORDERS = '/pages/min/order/index'
const DISCOUNTED = 2003
const WITH_STORES = 2013
const sent = (app: App) => app.requests('/create_order').at(-1)?.fields

function affordable(id: number) {
  packageById(id)!.price = 80_000
  memberById(1)!.coins = 100_000
}

test('a package comes through its one store, and is ordered with its coupon and all that it came through', async () => {
  const through = { small_shop_id: 'null', from_member_id: 3, listener_id: 101, article_details_id: 7 }
  const app = await startApp(PACKAGE, { id: WITH_STORES, ...through }, { as: CLIENT, world: () => affordable(WITH_STORES) })
  expect(app.text()).toMatch(/800.00.*\(480分钟\/语音、视频任选\).*推荐咨询.*套餐介绍/)
  expect(footprints()[0]).toMatchObject({ kind: 'package', objectId: WITH_STORES })
  await app.tap('下单')
  await checkOut(app, '长程陪伴套餐券')
  const provenance = { small_shop_id: '0', from_id: '3', listener_id: '101', article_id: '7', zone: '0' }
  expect(sent(app)).toMatchObject({ package_id: '2013', num: '1', bargain_id: '6', store_id: '1', ...provenance })
  await payInCoins(app)
  await app.wait(1300)
  expect([app.route(), app.query(), memberById(1)!.coins]).toEqual([ORDERS, { order_info: '9' }, 30_000])
})

test("from a store's page it is ordered for that store", async () => {
  const app = await startApp(PACKAGE, { id: WITH_STORES, store_id: 1 }, { as: CLIENT })
  await app.tap('下单')
  await checkOut(app)
  expect(sent(app)).toMatchObject({ package_id: '2013', store_id: '1' })
})

test('one that is gone says so once', async () => {
  const app = await startApp(PACKAGE, { id: 99 }, { as: CLIENT })
  expect([app.toast(), app.text().match(/不存在或已下架/g)?.length]).toEqual([undefined, 1])
})

test("the zone's price is shown and charged, and new coupons come before the order list", async () => {
  const app = await startApp(PACKAGE, { id: DISCOUNTED, zone: 1 }, { as: CLIENT, world: () => affordable(DISCOUNTED) })
  expect(app.text()).toContain('720.00')
  await app.tap('购买套餐')
  await checkOut(app)
  grantCoupon(memberById(1)!, Def.sharing)
  await payInCoins(app)
  await app.wait(1300)
  expect([app.route(), consultations()[0]]).toMatchObject([PACKAGE, { fen: 72_000, fromZone: true, storeId: 0 }])
  await app.tap('关闭')
  await app.wait(400)
  expect(app.route()).toBe(ORDERS)
})

test('who passes it on is named to its page', async () => {
  const share = vi.spyOn(social, 'share')
  const app = await startApp(PACKAGE, { id: DISCOUNTED, from_member_id: 3 }, { as: CLIENT })
  await app.tap('分享')
  await app.tap('微信好友')
  expect(readRoute(routeOfLink(share.mock.lastCall![0].link!)).query).toMatchObject({ id: '2003', from_member_id: '1' })
})

test('it is collected as a package', async () => {
  const app = await startApp(PACKAGE, { id: DISCOUNTED }, { as: CLIENT })
  await app.tap('收藏')
  expect([app.toast(), app.requests('/collection_operation')[0]?.fields]).toMatchObject(['收藏成功', { type: '7', id: '2003' }])
})

test.for(['立即下单', '分享', '收藏', '+关注'])('a visitor who taps %s is asked to sign in', async button => {
  const app = await startApp(PACKAGE, { id: 2001 })
  expect(app.text()).toContain('国家二级心理咨询师Belvane高阶催眠师')
  await app.tap(button)
  await app.wait(600)
  expect(app.route()).toBe('/pages/login/new_login/login')
})

test('a price that the seller has raised meanwhile is told before anything is paid', async () => {
  const app = await startApp(PACKAGE, { id: 2001 }, { as: CLIENT, world: () => void (packageById(2001)!.price = 10_000) })
  await app.tap('下单')
  packageById(2001)!.price = 80_000
  await checkOut(app)
  expect(app.text()).toMatch(/价格有变动\s*本单现在应付 ¥800\.00/)
  await app.tap('取消')
  expect([app.text().includes('确认付款'), app.text()]).toEqual([false, expect.stringContaining('800.00')])
})
