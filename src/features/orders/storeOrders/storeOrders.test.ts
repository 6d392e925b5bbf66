import { PayType } from '@/features/money/payment/payTypes'
import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { type Consultation, consultations, paymentOf } from '@server/world/counselling/consultations'
import { settle } from '@server/world/orders/orders'
import { listedFor } from '@server/world/orders/rows'
import { SEEDS_FROM } from '@server/world/state'
import { ANCHOR, type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import type { StoreOrder } from './api'

const LIST = '/pages/min/order-management/index'
const begin = (as = ANCHOR, query: object = { store_id: 1 }) => startApp(LIST, query, { as })
const states = (app: App) => app.all('.state').map(state => state.textContent)
const seed = (index: number) => consultations().find(({ id }) => id === SEEDS_FROM.orders + index)!

test('the filter chooses among the orders of either tab', async () => {
  const app = await begin()
  expect(states(app)).toEqual(['未支付 未完成', '已支付 未完成', '已支付 已完成', '已退款'])
  await app.tap('已完成')
  expect(states(app)).toEqual(['已支付 已完成'])
  await app.tap('到店咨询')
  expect(states(app)).toEqual(['已支付 已完成'])
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), states(app), app.text().includes('暂无已完成订单')]).toEqual(['删除成功！', [], true])
  const { clientId, id } = seed(5)
  expect(listedFor(memberById(clientId)!, 'buyer').map(({ row }) => row.id)).toEqual([id])
})

test("a store chosen for its orders shows those, not its owner's purchases", async () => {
  const app = await startApp('/pages/min/Store-management/store-mdlist', { type: 1, mddd: 1 }, { as: ANCHOR })
  await app.tap('知远催眠中心')
  expect([app.route(), states(app)]).toEqual([
    '/pages/min/order/index',
    ['未支付 未完成', '已支付 未完成', '已支付 已完成', '已退款'],
  ])
})

test('a deleted order that its buyer pays after all is back, without a reload', async () => {
  const app = await begin()
  await app.tap('删除')
  await app.tap('确定')
  expect(states(app)).toHaveLength(3)
  settle(paymentOf(seed(0)), PayType.wechat)
  await app.wait()
  expect(states(app)).toEqual(['已支付 未完成', '已支付 未完成', '已支付 已完成', '已退款'])
})

test('a buyer is reminded once, and the button stays so', async () => {
  const app = await begin()
  const { clientId, title } = seed(0)
  const notices = () => inboxOf(clientId).notices.filter(({ text }) => text.includes(`${title}”尚未支付`))
  await app.tap('提醒')
  expect([app.toast(), notices().length]).toEqual(['提醒成功', 1])
  await app.open(LIST, { store_id: 1 })
  await app.tap('已提醒')
  expect([app.toast(), notices().length]).toEqual(['已提醒', 1])
})

test('a refused deletion leaves the order', async () => {
  const app = await begin()
  app.reply('del_order', { error_code: 1, error_msg: '服务繁忙' })
  await app.tap('删除')
  await app.tap('确定')
  expect([app.toast(), states(app).length]).toEqual(['错误：服务繁忙', 4])
})

test.for([
  [CLIENT, { store_id: 1 }, '门店不存在'],
  [COUNSELLOR, { store_id: 1 }, '门店不存在'],
  [ANCHOR, {}, '未支付 未完成'],
  [CLIENT, {}, '暂无内容'],
] as const)('%s with %o sees only orders of their own stores', async ([as, query, shown]) => {
  expect((await begin(as, query)).text()).toContain(shown)
})

const DETAIL = { online: 'xszx-item', inStore: 'ddzx-item', course: 'kc-item', live: 'zbdd-item' }
test.for([
  [
    'online',
    { ready_second: 3660, order_status: 3, subscribe_type: 2 },
    ['咨询时长：01:01:00 咨询时间：暂未咨询', '已使用', '预约咨询'],
  ],
  ['online', { ready_second: '59', order_status: 1 }, ['00:00:59', '付款时间：暂未付款', '订单时长：无分钟', '未支付 未完成']],
  [
    'inStore',
    { ready_second: 0, store_name: '知远' },
    ['咨询时长：暂无时长', '咨询时间：暂未咨询', '门店名称：知远', '到店咨询'],
  ],
  ['course', { project_type: 3, y_total_price: 1999, order_status: 4 }, ['专业课程', '19.99', '已退款']],
  ['live', { live_sn: 'LiveRoom1', order_status: 3 }, ['房号:1', '已支付 已完成', '直播时长 ：暂未直播']],
] as [keyof typeof DETAIL, Partial<StoreOrder>, string[]][])('the page of an %s order with %o', async ([kind, order, lines]) => {
  const app = await startApp(`/pages/min/order-management/item/${DETAIL[kind]}` as typeof LIST, { item: { id: 1, ...order } })
  for (const line of lines) expect(app.text()).toContain(line)
})

test("a group's order goes to its page whole, and in no address", async () => {
  const title = '夜里 & 白天 #1 = 都在'
  const world = () => Object.assign(seed(9), { title, usedAt: 0 } satisfies Partial<Consultation>)
  const app = await startApp('/pages/min/studio/order/order', { id: SEEDS_FROM.stores }, { as: COUNSELLOR, world })
  await app.tap(title)
  expect([app.route(), app.query()]).toEqual(['/pages/min/studio/order/item', {}])
  for (const line of [title, '咨询时间：暂未咨询', '咨询时长：暂无时长', '订单时长：35分钟']) expect(app.text()).toContain(line)
})
