import { invoices } from '@server/features/orders/invoices'
import { decide } from '@server/reviews'
import { giveBack } from '@server/world/counselling/consultationSteps'
import { consultations, paymentOf, renew } from '@server/world/counselling/consultations'
import { Seeded } from '@server/world/orders/seeds'
import { ANCHOR, CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { requestInvoice } from './api'
import { isEmail } from './email'

const ENTRY = '/pages/min/invoice/invoice'
const PICKER = '/pages/min/invoice/development'

test.for([
  ['a.b-c_d@x-y.z.cn', true],
  ['a@b', false],
  ['a+b@c.cn', false],
  ['林@c.cn', false],
] as const)('%s is an address: %s', ([text, holds]) => {
  expect(isEmail(text)).toBe(holds)
})

test('an invoice over two orders waits in the history, and both have left the picker', async () => {
  const app = await startApp(ENTRY, {}, { as: CLIENT })
  await app.tap('开具发票')
  await app.tap('开具发票')
  expect(app.toast()).toBe('未选择订单')
  for (const text of ['¥300.00', '¥625.00', '开具发票', '企业', '企业', '个人']) await app.tap(text)
  await app.type('请填写“个人”或您的姓名', '林晓')
  await app.type('请输入您的邮箱地址', 'a@b')
  await app.tap('提交')
  expect([app.toast(), app.requests('invoice_apply')]).toEqual(['邮箱格式不正确', []])
  await app.type('请输入您的邮箱地址', 'a@b.cn')
  await app.tap('提交')
  expect(app.requests('invoice_apply')).toMatchObject([
    { fields: { type: '1', model: '1', number: '0', price: '92500', order_ids: '301,303' } },
  ])
  expect(app.toast()).toBe('开票申请已提交')
  await app.wait(2100)

  // What is paid for the order later is not on this invoice.
  const invoiced = consultations().find(({ id }) => id === Seeded.unused)!
  renew(invoiced, 300, { ...paymentOf(invoiced), title: '咨询续费', fen: 2500 })
  for (const text of ['开票历史', '待审核']) await app.tap(text)
  expect(app.query()).toEqual({})
  expect(app.text()).toMatch(/个人.*林晓.*¥925\.00.*发票订单.*苏静宜.*¥300\.00.*¥625\.00/)
  await app.open(PICKER)
  expect(app.text()).not.toMatch(/¥325\.00|¥625\.00/)
})

test('a request is decided on by the platform, and a refund closes its invoice', async () => {
  const app = await startApp('/pages/min/invoice/Invoicehistory', {}, { as: CLIENT })
  const terms = { type: 1, model: 1, title: '林晓', number: 0, email: 'a@b.cn' }
  await requestInvoice({ ...terms, order_ids: Seeded.unused, price: 30_000 })
  const { id } = invoices()[0]!
  decide('invoice', id)
  await app.wait()
  expect(app.text()).toMatch(/^\S+ \S+已发放发票含1个订单¥300\.00/)
  giveBack(consultations().find(order => order.id === Seeded.unused)!)
  await app.wait()
  expect(app.text()).toMatch(/^\S+ \S+已退款，发票关闭/)
})

test('"全选" follows the rows, and another kind starts unticked', async () => {
  const app = await startApp(PICKER, {}, { as: CLIENT })
  const all = () => app.find('全选').getAttribute('aria-checked')
  for (const text of ['套餐', '全选']) await app.tap(text)
  expect([all(), app.text().includes('共计¥4870.00')]).toEqual(['true', true])
  await app.tap('¥2880.00')
  expect([all(), app.text().includes('共计¥1990.00')]).toEqual(['false', true])
  for (const text of ['咨询', '套餐']) await app.tap(text)
  expect(app.text()).toContain('共计¥0.00')
})

test.for([
  [CLIENT, { price: 29_900 }, '开票金额与订单不符'],
  [CLIENT, { order_ids: '301,301', price: 60_000 }, '所选订单不可开票或已开票'],
  [CLIENT, { order_ids: Seeded.waiting, price: 64_000 }, '所选订单不可开票或已开票'],
  [CLIENT, { order_ids: Seeded.usedUpBundle, type: 2, price: 204_000 }, '所选订单不可开票或已开票'],
  [ANCHOR, {}, '所选订单不可开票或已开票'],
] as const)('%s asking with %j hears %s', async ([as, own, told]) => {
  await startApp(ENTRY, {}, { as })
  const request = { type: 1, model: 1, title: '林晓', number: 0, email: 'a@b.cn', order_ids: Seeded.unused, price: 30_000 }
  expect((await requestInvoice({ ...request, ...own })).msg).toBe(told)
})
