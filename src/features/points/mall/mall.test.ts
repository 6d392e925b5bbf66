import { decide } from '@server/reviews'
import { memberById } from '@server/world/account/members'
import { couponsOf } from '@server/world/money/coupons'
import { addresses } from '@server/world/points/addresses'
import { exchanges, GOODS, soldOf } from '@server/world/points/exchanges'
import { pointsEntries } from '@server/world/points/ledger'
import { type App, CLIENT, COUNSELLOR, NEWCOMER, startApp } from '@test/app'
import { unheard } from '@test/network'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { pinFor } from '@/features/money/payment/pin'
import { confirmReceipt, exchangeGoods, exchangeOrder } from './api'

const ORDER = '/pages/PointsMall/Immediate'
const [coupon, candle, diary, soldOut] = GOODS.map(({ id }) => id)
const outOfReach = GOODS.find(({ level }) => level > 3)!.id

async function exchange(app: App, pin = '123456') {
  await app.tap('兑换')
  await typePin(app, pin)
}
const points = () => memberById(1)!.integral
const sum = () => pointsEntries().reduce((total, { member, by }) => total + (member === 1 ? by : 0), 0)

test('goods by post are paid for once with the PIN, and the new order opens', async () => {
  const app = await startApp(ORDER, { goods_id: diary }, { as: CLIENT })
  await app.tap('增加数量')
  expect(app.text()).toContain('共2件，所需Davoder：180')
  await exchange(app, '000000')
  expect([app.toast(), points()]).toEqual(['输入的支付密码不正确！', 320])

  await app.wait(800)
  await exchange(app)
  expect([app.toast(), points(), sum()]).toEqual(['支付成功', 140, 140])
  expect(app.requests('exchangeGoods')).toHaveLength(2)
  expect(app.requests('exchangeGoods')[1]?.fields).toMatchObject({
    nums: '2',
    pay_password: expect.stringMatching(/^[\da-f]{32}$/),
  })

  await app.wait(1000)
  expect(app.route()).toBe('/pages/PointsMall/shoppDetails')
  expect(app.text()).toMatch(/×2180.*收货人林晓.*省市区北京市朝阳区.*兑换日期2026-03-07 10:00/)
  expect(app.text()).not.toContain('运单号')
})

test('an exchange whose answer was lost is not made again by confirming again', async () => {
  const app = await startApp(ORDER, { goods_id: diary }, { as: CLIENT })
  app.reply('exchangeGoods', unheard(exchangeGoods))
  await exchange(app)
  expect([app.toast(), points()]).toEqual(['网络连接失败', 230])
  app.reply('exchangeGoods', 'normal')
  await app.wait(800)
  await exchange(app, '000000')
  expect(app.toast()).toBe('输入的支付密码不正确！')
  await app.wait(800)
  await exchange(app)
  expect([app.toast(), points()]).toEqual(['支付成功', 230])
})

test('what isn’t sent needs no address and is there at once', async () => {
  const before = couponsOf(memberById(1)!).length
  const app = await startApp(ORDER, { goods_id: coupon }, { as: CLIENT })
  expect(app.text()).not.toContain('林晓')
  await exchange(app)
  await app.wait(1000)
  expect(app.requests('exchangeGoods')[0]?.fields.address_id).toBe('0')
  expect([couponsOf(memberById(1)!).length - before, exchanges()[0]?.status]).toEqual([1, 3])
  expect(app.text()).not.toContain('收货人')
})

test('the quantity stays between 1 and 10', async () => {
  const app = await startApp(ORDER, { goods_id: coupon }, { as: CLIENT })
  await app.tap('减少数量')
  expect([app.toast(), app.text()]).toEqual([undefined, expect.stringContaining('共1件')])
  for (let piece = 1; piece <= 10; piece++) await app.tap('增加数量')
  expect([app.toast(), app.text()]).toEqual(['单次最多只能兑换10', expect.stringContaining('共10件，所需Davoder：100')])
})

test('a deleted address goes from the order, and one stays while the connection is lost', async () => {
  const app = await startApp(ORDER, { goods_id: candle }, { as: CLIENT })
  app.mood('offline')
  await app.hide()
  await app.hide(false)
  expect(app.text()).toContain('望京西路8号院3号楼1202')
  app.mood('normal')
  addresses().length = 0
  await app.hide()
  await app.hide(false)
  await app.tap('兑换')
  expect([app.toast(), app.text()]).toEqual(['请填写配送地址', expect.stringContaining('请选择你的地址')])
})

test('goods above the highest level can’t be exchanged, and without a PIN the way leads to one', async () => {
  const app = await startApp(ORDER, { goods_id: outOfReach }, { as: CLIENT })
  expect(app.find('等级不足')).toHaveProperty('disabled', true)
  const other = await startApp(ORDER, { goods_id: coupon }, { as: NEWCOMER })
  await exchange(other)
  expect(other.text()).toContain('您未设置密码请先设置后支付')
})

test('the server refuses what a member can’t have, and takes nothing for it', async () => {
  const address_id = addresses()[0]!.id
  await startApp(ORDER, { goods_id: candle }, { as: CLIENT })
  const right = { goods_id: candle!, nums: 1, pay_password: pinFor(exchangeGoods, '123456'), address_id }
  const answers = []
  for (const wrong of [
    { nums: 0 },
    { nums: 1.5 },
    { nums: -1 },
    { nums: 11 },
    { nums: 3 },
    { address_id: 0 },
    { goods_id: soldOut! },
    { goods_id: outOfReach },
  ])
    answers.push((await exchangeGoods({ ...right, ...wrong })).msg)
  const amount = '兑换数量有误'
  expect(answers).toEqual([amount, amount, amount, amount, '您的Davoder不足', '请填写配送地址', '商品库存不足', '等级不足'])
  expect([points(), exchanges().length]).toEqual([320, 4])

  await startApp(ORDER, { goods_id: candle }, { as: COUNSELLOR, world: () => void (memberById(2)!.integral = 500) })
  expect((await exchangeGoods(right)).msg).toBe('请填写配送地址')
})

test('what has run out says so before the PIN, also when others take the last pieces meanwhile', async () => {
  const app = await startApp('/pages/PointsMall/PointsMall', {}, { as: CLIENT })
  expect(app.text().match(/已兑完/g)).toHaveLength(1)
  for (const route of ['/pages/PointsMall/commodityDetails', ORDER] as const) {
    await app.open(route, { goods_id: soldOut })
    expect(app.find('已兑完')).toHaveProperty('disabled', true)
  }
  for (const route of ['/pages/PointsMall/commodityDetails', ORDER] as const) await app.open(route, { goods_id: candle })
  exchanges().push({ ...exchanges()[0]!, goods: GOODS[1]!, pieces: 199 })
  await exchange(app)
  expect([app.toast(), points(), app.text()]).toEqual(['商品库存不足', 320, expect.stringContaining('已兑完')])
  await app.back()
  expect(app.text()).toContain('已兑完')
  while (app.routes().length > 1) await app.back()
  expect(app.text().match(/已兑完/g)).toHaveLength(2)
})

test('an order is received once it has been shipped, and by its owner alone', async () => {
  const app = await startApp('/pages/PointsMall/conversion', {}, { as: CLIENT })
  const states = () => app.all('.tag').map(tag => tag.textContent)
  expect(states()).toEqual(['待发货', '已发货', '已完成', '不发货'])
  const waiting = exchanges()[0]!
  decide('exchange', waiting.id)
  await app.wait()
  for (const text of ['确认收货', '确定']) await app.tap(text)
  expect([app.toast(), states()[0], app.route()]).toEqual(['确认收货成功', '已完成', '/pages/PointsMall/conversion'])

  const theirs = { order_id: exchanges()[1]!.id }
  await startApp('/pages/PointsMall/conversion', {}, { as: COUNSELLOR })
  expect([(await confirmReceipt(theirs)).code, (await exchangeOrder(theirs)).data, exchanges()[1]!.status]).toEqual([
    0,
    undefined,
    2,
  ])
})

test('one that won’t be sent gives the points back', async () => {
  const app = await startApp('/pages/PointsMall/conversion', {}, { as: CLIENT })
  const waiting = exchanges()[0]!
  const sold = soldOf(waiting.goods)
  decide('exchange', waiting.id, '缺货')
  await app.wait()
  expect([app.all('.tag')[0]?.textContent, points(), sum(), soldOf(waiting.goods)]).toEqual(['不发货', 410, 410, sold - 1])
})

test('of three pieces that won’t be sent, the points of three come back', async () => {
  const app = await startApp(ORDER, { goods_id: diary }, { as: CLIENT })
  for (let more = 0; more < 2; more++) await app.tap('增加数量')
  await exchange(app)
  expect(points()).toBe(50)
  decide('exchange', exchanges()[0]!.id, '缺货')
  expect([points(), sum()]).toEqual([320, 320])
})

test('the ranking leads to the goods and to their order; all goods start at the named category', async () => {
  const app = await startApp('/pages/PointsMall/PointsMall', {}, { as: CLIENT })
  await app.tap('立即兑换', 1)
  expect([app.routes().length, app.route(), app.query()]).toEqual([2, ORDER, { goods_id: String(candle) }])
  await app.back()
  await app.tap('桌面绿植盆栽#温暖小物#')
  expect(app.text()).toMatch(/110.*暂无兑换.*暂无详情/)

  await app.open('/pages/PointsMall/consult', { type: 3, index: 0 })
  const titles = () => app.all('.title').map(title => title.textContent)
  expect(titles()).toEqual(['情绪日记本 90天引导式书写#书写陪伴#', '心理学入门书单 三册装#书写陪伴#'])
  await app.type('搜索商品', '小熊')
  await app.tap('搜索')
  expect(titles()).toEqual(['陪伴小熊 毛绒公仔 35厘米#温暖小物#'])
  await app.type('搜索商品', '')
  expect(titles()).toHaveLength(2)
})
