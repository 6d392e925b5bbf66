import { SampleClass } from '@server/world/courses/offlineCourses'
import { orders, settle } from '@server/world/orders/orders'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { onSite, SITE } from '@test/site'
import { expect, test, vi } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { followPaymentForm } from '@/platform/paymentForm'

const COURSE = '/website/item/item'
const PAYING = '/website/pay/pay'
const ELSEWHERE = '/website/about/about'

async function ordered(app: App) {
  await app.open(COURSE, { id: SampleClass.online, tt: 2 })
  await app.tap('立即购买')
  return orders().get(app.query()?.sn ?? '')!
}
const asked = (app: App) => app.requests('orderStatus').length

test('a course is paid by the code, and asked about only while the code shows', async () => {
  const app = await onSite()
  const order = await ordered(app)
  expect([app.route(), app.query()?.tt, app.text()]).toEqual([PAYING, '2', expect.stringContaining('¥199.00')])
  await app.tap('微信支付')
  await app.wait(6000)
  expect(asked(app)).toBe(3)

  await app.open(ELSEWHERE)
  await app.wait(6000)
  expect(asked(app)).toBe(3)
  settle(order, PayType.wechat)
  await app.back()
  expect([asked(app), app.toast()]).toEqual([4, '支付成功'])
  await app.wait(1200)
  expect([app.route(), app.text()]).toEqual(['/website/cg/cg', expect.stringContaining('您已完成《催眠基础三十讲》课程的支付')])
  await app.wait(6000)
  expect(asked(app)).toBe(4)
  await app.tap('我的订单', 1)
  expect(app.text()).toContain(order.sn)
})

test('an order that is paid already leads to the orders', async () => {
  const app = await onSite()
  const order = await ordered(app)
  settle(order, PayType.wechat)
  await app.tap('支付宝支付')
  expect(app.toast()).toBe('支付成功')
  await app.wait(1200)
  expect([app.routes(), app.text()]).toEqual([[SITE], expect.stringContaining(order.sn)])
})

test('only its buyer pays an order or hears of it', async () => {
  const app = await onSite()
  const order = await ordered(app)
  order.member = 2
  await app.open(PAYING, { id: SampleClass.online, sn: order.sn })
  expect([app.toast(), app.all('[alt="微信支付二维码"]')]).toEqual(['订单不存在', []])
  settle(order, PayType.wechat)
  await app.wait(4000)
  await app.open('/website/cg/cg', { istype: 2, out_trade_no: order.sn })
  expect(app.text()).toContain('订单不存在')
  expect(app.text()).not.toContain('支付完成')
})

test('an order is told as paid only once the server knows of its payment', async () => {
  const app = await onSite()
  const order = await ordered(app)
  await app.open('/website/cg/cg', { istype: 2, out_trade_no: order.sn })
  expect(app.text()).toContain('暂未收到付款')
  expect(app.text()).not.toContain('支付完成')
  settle(order, PayType.alipay)
  await app.tap('重试')
  expect(app.text()).toMatch(/支付完成.*《催眠基础三十讲》/)
})

test('a category whose courses cannot be had shows no others', async () => {
  const app = await startApp(SITE, { istype: 1 })
  app.reply('get_course_list', 'offline')
  await app.tap('家庭教育')
  expect(app.text()).toContain('网络连接失败')
  expect(app.text()).not.toContain('催眠基础三十讲')
  app.reply('get_course_list', 'normal')
  await app.tap('重试')
  expect(app.text()).toContain('青春期沟通课')
  expect(app.text()).not.toContain('催眠基础三十讲')
  await app.tap('家庭教育')
  expect(app.text()).toMatch(/热门课程.*催眠基础三十讲/)
})

test('a login that has ended leads to the form, and from there back to the course', async () => {
  const app = await onSite()
  await app.open(COURSE, { id: SampleClass.online, tt: 2 })
  app.reply('projectOrder', { code: -1, msg: '未登录' })
  await app.tap('立即购买')
  expect(app.toast()).toBe('请登录账号')
  await app.wait(1000)
  expect(app.text()).toContain('验证码登录')
  await app.type('请输入手机号', COUNSELLOR)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录', 1)
  await app.wait(1000)
  expect([app.route(), app.text()]).toEqual([COURSE, expect.stringContaining('催眠基础三十讲')])
  expect(app.text()).not.toContain('未登录')
})

test('a code whose payment could no longer be heard of goes, and a new sign-in finds it paid', async () => {
  const app = await onSite()
  const order = await ordered(app)
  app.reply('orderStatus', { code: -1, msg: '未登录' })
  await app.wait(2000)
  expect([app.text(), app.all('[alt="微信支付二维码"]')]).toEqual([expect.stringContaining('请登录账号'), []])
  settle(order, PayType.wechat)
  await app.tap('去登录')
  await app.type('请输入手机号', CLIENT)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录', 1)
  await app.wait(2200)
  expect(app.text()).toContain(order.sn)
})

test.for([
  ['https://pay.example/gateway?charset=utf-8', 'https://pay.example/gateway?charset=utf-8'],
  ['/local/pay/page', `${location.origin}/local/pay/page`],
  ['http://pay.example/', undefined],
  ['javascript:alert(1)', undefined],
  ['', undefined],
])("a provider's form to %j leads to %j", async ([action, target]) => {
  await startApp(SITE)
  let sent: unknown
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (this: HTMLFormElement) {
    sent = [this.getAttribute('action'), ...[...this.elements].map(field => field.outerHTML)]
  })
  const html = `<img src=x onerror="alert(1)"><form name="alipaysubmit" action="${action}"><input name="submit" value="a&amp;b" onfocus="alert(1)"></form>`
  expect(followPaymentForm(html, 'alipaysubmit')).toBe(!!target)
  expect(sent).toEqual(target && [target, '<input type="hidden" name="submit" value="a&amp;b">'])
  expect(document.querySelector('[onerror], [onfocus]')).toBeNull()
})
