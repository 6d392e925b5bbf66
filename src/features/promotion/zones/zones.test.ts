import { startBargain } from '@server/world/promotion/bargains'
import { memberById } from '@server/world/account/members'
import { courseById } from '@server/world/courses/courses'
import { orders } from '@server/world/orders/orders'
import { CLIENT, startApp } from '@test/app'
import { payInCoins } from '@test/booking'
import { checkOut } from '@test/paying'
import { expect, test } from 'vitest'

const ZONE = '/pages/min/poster/DiscountZone/DiscountZone'
const BARGAIN = '/pages/min/poster/Bargain-price/Bargain-price'

test.for([
  [1, '¥55.20'],
  [2, '¥39.00'],
  [3, '¥31.20'],
] as const)('in zone %i the row, the popup and the bill show one price', async ([istype, price]) => {
  const app = await startApp(ZONE, { istype }, { as: CLIENT })
  expect(app.all('li')[0]?.textContent).toContain(price)
  await app.tap('立即购买')
  expect(app.text()).toContain(`共计:${price}`)
  await checkOut(app)
  await payInCoins(app)
  await app.wait(2000)
  expect([app.requests('/create_order')[0]?.fields.zone, app.route()]).toEqual(['1', '/pages/min/order/index'])
  expect([...orders().values()].at(-1)).toMatchObject({ status: 'paid', fen: Number(price.slice(1)) * 100 })
})

test('who joins a bargain is led to it, and at once where another phone has joined', async () => {
  const app = await startApp(ZONE, { istype: 6 }, { as: CLIENT })
  await app.tap('立即参与')
  expect([app.toast(), app.route()]).toEqual(['参与成功', ZONE])
  expect(app.all('li')[0]?.textContent).toContain('邀友砍价')
  await app.wait(700)
  expect(app.route()).toBe(BARGAIN)
  await app.back()

  startBargain(memberById(1)!, courseById(37)!)
  await app.wait(900)
  await app.tap('立即参与', 1)
  expect([app.route(), app.query()]).toEqual([BARGAIN, { open_id: '37' }])
})

test('group courses are searched for, and a pull-down brings them all back', async () => {
  const app = await startApp(ZONE, { istype: 7 }, { as: CLIENT })
  const all = app.all('li').length
  await app.type('搜索...', '哀伤')
  await app.tap('搜索')
  expect(app.all('li')).toHaveLength(1)
  await app.pullDown()
  await app.wait(500)
  expect(app.all('li')).toHaveLength(all)
  await app.tap('我的拼团')
  expect(app.text()).toMatch(/拼团中.*还差1人拼成/)
})
