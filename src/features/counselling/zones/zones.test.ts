import { CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { PACKAGE, SERVICE } from '@/features/kit/routes/openProfile'

const ZONE = '/pages/min/ConsultationDiscounts/ConsultationDiscounts'
const SERVICE_ZONE = '/pages/new_class/activity-co/activity-co'
const SERVICES = '/Subscribe/getDiscountZoneSubscribe'
const ORDERS = ['/pages/min/order/index', { order_info: '9' }] as const
const PROMOTED = '/pages/min/generalization/generalization'

test.for([
  [ZONE, undefined, SERVICES, ORDERS, [SERVICE, { relatives: '2', zone: '1', price_new: '85000', qingan_id: '5' }]],
  [ZONE, '1000', '/Package/getDiscountZoneSubscribe', ORDERS, [PACKAGE, { zone: '1' }]],
  [ZONE, '888', '/Listen/getListenList', [PROMOTED, { istype: '2' }], [SERVICE, { from_member_id: '1', listener_id: '1' }]],
  [ZONE, '999', '/Subscribe/getSaleLists', [PROMOTED, { istype: '3' }], [PACKAGE, { from_member_id: '1' }]],
  [SERVICE_ZONE, '1000', SERVICES, ORDERS, [SERVICE, { relatives: '2', zone: '1' }]],
] as const)('%s with istype %s asks %s', async ([route, istype, path, orders, offer]) => {
  const app = await startApp(route, { istype, qingan_id: 5 }, { as: CLIENT })
  expect(app.requests(path).map(one => one.fields)).toMatchObject([{ istype: istype ?? '6', page: '1', num: '20', keywords: '' }])

  const [card] = app.all('li.card')
  const title = card!.textContent
  card!.click()
  await app.wait(500)
  expect([app.route(), app.query()]).toMatchObject(offer)
  expect(title).toContain(/(?:等级(?:上古|.))(.+?)¥/.exec(app.text())![1])
  await app.back()
  await app.tap(orders[0] === PROMOTED ? '推广订单' : '我的订单')
  expect([app.route(), app.query(), app.text()]).toEqual([...orders, expect.stringMatching(/^(我的|推广)订单/)])
})

test('a search lasts until a pull-down, and a refusal takes neither the title nor the rows', async () => {
  const app = await startApp(ZONE, { istype: 99 })
  const asked = () => app.requests(SERVICES).at(-1)!.fields
  await app.scrollToEnd()
  const all = app.all('li.card').length
  expect(all).toBeGreaterThan(20)

  await app.type('搜索...', '顾明川')
  await app.tap('搜索')
  expect([asked().keywords, asked().page, app.all('li.card').length]).toEqual(['顾明川', '1', 1])

  app.reply(SERVICES, { code: 0, msg: '活动已结束', title: '' })
  await app.pullDown()
  expect([asked().keywords, app.toast(), app.all('li.card').length]).toEqual(['', '活动已结束', 1])
  expect(app.text()).toContain('等级优惠专区')
})
