import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { consultations } from '@server/world/counselling/consultations'
import { afterSales } from '@server/world/orders/afterSales'
import { expect, test } from 'vitest'
import { addAfterSale } from '@/features/help/support/api'
import { ROOM_PAGE } from '@/features/kit/roomEntry/entering'
import { ANCHOR, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { payInCoins } from '@test/booking'

test('a counsellor opens a tier with its price and periods', async () => {
  const app = await startApp('/pages/min/qy/qy', { member_id: 2, istype: 1 }, { as: COUNSELLOR })
  await app.type('请输入价格', '88')
  await app.tap('3个月')
  await app.tap('1个月')
  await app.tap('确认协议并发布')
  expect([app.toast(), app.requests('/nobleAdd')[0]?.fields]).toMatchObject(['开通成功', { price: '88', monthid: '2,1' }])
})

test("another tier's first option is ordered after a change of tab", async () => {
  const app = await startApp('/pages/min/qy/qy', { member_id: 3, istype: 2, small_shop_id: 'null' }, { as: CLIENT })
  await app.tap('3个月')
  await app.tap('极光贵族')
  await app.tap('确认协议并以 ¥199开通')
  expect(app.requests('/placeAnNobleOrder')[0]?.fields.small_shop_id).toBe('0')
  expect(app.text()).toContain('199.00')
})

test.for([
  ['13800000201', /咨询师申请转出.*我的订单.*购买咨询师：沈若溪.*咨询室.*已退款.*已到期/],
  ['13800000101', /我的订单.*出售购买人：半糖乌龙/],
  [ANCHOR, /订单转入申请/],
] as const)('%s sees the orders from their own side', async ([as, seen]) => {
  expect((await startApp('/pages/min/qy/index/index', {}, { as })).text()).toMatch(seen)
})

test('a paid tier costs its price once, which the counsellor earns with its months, and opens a room', async () => {
  const app = await startApp('/pages/min/qy/qy', { member_id: 3, istype: 2 }, { as: CLIENT })
  await app.tap('3个月')
  await app.tap('确认协议并以 ¥282.15开通')
  await payInCoins(app)
  await app.tap('确认协议并以 ¥282.15开通')
  await app.wait(1500)
  expect([memberById(1)!.coins, memberById(3)!.amount]).toEqual([50_000 - 28_215, 1_520_000])

  await app.open('/pages/min/qy/index/index')
  await app.tap('咨询室')
  expect([app.route(), app.text()]).toEqual([ROOM_PAGE, expect.stringContaining('欢迎进入咨询室')])
})

test('it stands among the orders at its price, and with its refund the privilege ends', async () => {
  const QY = '/pages/min/qy/qy'
  const query = { member_id: 3, istype: 2 }
  const app = await startApp(QY, query, { as: CLIENT })
  await app.tap('确认协议并以 ¥99开通')
  await payInCoins(app)
  await app.open('/pages/min/qy/index/index')
  expect(app.text()).toMatch(/紫金贵宾\s*¥99\.00.*剩余服务时长：30分钟/)
  await app.open('/pages/min/order/index')
  expect(app.text()).toMatch(/紫金贵宾专属咨询\s*¥99\.00/)

  const { id } = consultations()[0]!
  const about = { order_type: '2', order_id: String(id), reason_id: 201, content: '', thumb: '', audio: '', mobile: '' }
  await addAfterSale(about)
  decide('afterSale', afterSales().at(-1)!.id)
  expect([memberById(1)!.coins, memberById(3)!.amount]).toEqual([50_000, 1_520_000])
  await app.open(QY, query)
  expect(app.text()).toContain('紫金贵宾 未开通')
})

test.for([
  ['13800000201', 'C2C101'],
  ['13800000101', 'C2C201'],
] as const)('%s writes to the other party', async ([as, conversationID]) => {
  const app = await startApp('/pages/min/qy/index/index', {}, { as })
  await app.tap('发消息')
  expect(app.query()).toEqual({ conversationID })
})
