import { memberById } from '@server/world/account/members'
import { orders } from '@server/world/orders/orders'
import { CLIENT, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { typePin } from '@test/paying'
import { says } from '@test/phone'
import { expect, test } from 'vitest'
import { BOOKS_BOUGHT, dynamics } from '@/features/content/interactions/api'
import { infosOf } from './infos'

const MALL = '/website/library/library'
const CASHIER = '/website/pay-new/pay-new'
/** The origin of a message from a page of the app itself that stands in a sandbox. */
const SANDBOXED = 'null'

const paymentOf = (money: string, book = 1) => JSON.stringify({ pay_data: JSON.stringify({ book, money }) })
const wish = { type: 'openH5Page2', data: paymentOf('19.99') }

/** The mall over the tab from which it was opened, with the cashier over both. */
async function atCashier(o: Start = {}) {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT, ...o })
  await app.open(MALL)
  says(wish, SANDBOXED)
  await app.wait()
  expect(app.routes()).toEqual(['/pages/min/index', MALL, CASHIER])
  return app
}

test.for([
  ['Quarni币支付', 48_001],
  ['微信支付', 50_000],
] as const)('a book is paid by %s and then shown; the way back leaves the mall too', async ([channel, coins]) => {
  const app = await atCashier()
  expect(app.text()).toContain('19.99')
  await app.tap(channel)
  await app.tap('去支付')
  if (channel === '微信支付') await app.tap('确认支付')
  else await typePin(app)
  await app.wait(1000)
  expect([app.text(), memberById(1)!.coins]).toEqual([expect.stringContaining('《与情绪和解》'), coins])
  await app.back()
  expect(app.routes()).toEqual(['/pages/min/index'])
  expect([...orders().values()].at(-1)).toMatchObject({ title: '图书《与情绪和解》', fen: 1999, status: 'paid' })
})

test('a bought book stands in the own orders, and in nobody else’s', async () => {
  const ORDERS = '/website/library/order'
  const app = await atCashier()
  await app.tap('去支付')
  await app.tap('放弃支付')
  await app.tap('确定')
  await app.open(ORDERS)
  // The list holds neither the unpaid order, nor what others have said to the member's posts.
  expect(app.text()).toContain('还没有买过图书')
  await app.back()
  await app.tap('去支付')
  await app.tap('确认支付')
  await app.wait(1000)
  expect(app.text()).toContain('《与情绪和解》')
  expect(app.text()).toContain('已支付 ¥19.99')
  await app.tap('《与情绪和解》')
  expect(app.route()).toBe(MALL)

  expect((await ask(2, dynamics, { page: 1, limit: 20, keywords: '', type: BOOKS_BOUGHT })).data).toEqual([])
})

test('a payment that was left keeps the cashier open; who turns back leaves the mall too', async () => {
  const app = await atCashier()
  await app.tap('去支付')
  await app.tap('放弃支付')
  expect(app.text()).toContain('未能成功支付')
  await app.tap('确定')
  expect(app.route()).toBe(CASHIER)
  await app.back()
  expect(app.routes()).toEqual(['/pages/min/index'])
})

test('nobody but the shop in the frame opens the cashier', async () => {
  const app = await startApp(MALL, {}, { as: CLIENT })
  says(wish)
  says(wish, 'https://elsewhere.example')
  dispatchEvent(new MessageEvent('message', { data: wish, origin: SANDBOXED, source: window }))
  says({ ...wish, type: 'other' }, SANDBOXED)
  await app.wait()
  expect(app.route()).toBe(MALL)
})

test('a price that is not the shop’s is refused', async () => {
  const app = await startApp(CASHIER, { type: 9, infos: infosOf(paymentOf('0.01')) }, { as: CLIENT })
  await app.tap('去支付')
  expect(app.toast()).toBe('错误：金额与商城的价格不符，请重新下单')
})

test.for([undefined, 'x', infosOf('{}'), infosOf({ pay_data: '{"money":-5}' })])('infos %s hold no payment', async infos => {
  const app = await startApp(CASHIER, { type: 9, infos }, { as: CLIENT })
  expect(app.text()).toContain('没有待支付的订单')
  expect(() => app.find('去支付')).toThrow()
})

test('on iOS only coins pay', async () => {
  const app = await atCashier({ search: { device: 'ios' } })
  expect(app.text()).not.toContain('支付方式')
  await app.tap('去支付')
  expect(app.text()).toContain('输入支付密码')
})
