import { memberById } from '@server/world/account/members'
import { inboxOf } from '@server/world/chat/notices'
import { type App, CLIENT, startApp } from '@test/app'
import { unheard } from '@test/network'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { createActivityOrder } from './api'

const AT = '/pages/home/bannerDetail/bannerActive'
const ORDER = '/active/active/create_order'

async function submit(app: App, name = '林晓', phone = CLIENT, withCity = true) {
  await app.type('请填写真实姓名', name)
  await app.type('请填写手机号', phone)
  if (withCity) {
    await app.tap('请选择城市')
    await app.tap('确定')
  }
  await app.tap('提交信息')
}

test('from the poster through the payment to the Miravel tab', async () => {
  const app = await startApp(`${AT}/high_course`, { id: 1 }, { as: CLIENT })
  await app.tap('立即报名')
  await app.type('填写推荐人姓名', '苏静宜')
  await submit(app)
  expect(app.requests(ORDER)[0]?.fields).toMatchObject({
    active_id: '1',
    my_mobile: CLIENT,
    city_id: '2',
    referrer_name: '苏静宜',
  })
  expect(app.text()).toMatch(/北京市.*催眠高阶研修班.*398\.00/)
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  expect(memberById(1)?.coins).toBe(50_000 - 39_800)
  expect(inboxOf(1).notices[0]?.text).toMatch(/^林晓已成功报名催眠高阶研修班，.*联系到您/)
  await app.tap('提交信息')
  await app.wait(2000)
  expect([app.route(), app.requests(ORDER).length]).toEqual([`${AT}/regisSuccess`, 1])
  await app.wait(3500)
  expect(app.routes()).toEqual(['/pages/home/index'])
})

test.each([
  ['', '', '请填写姓名'],
  ['林晓', '', '请填写手机号'],
  ['林晓', '1380000000', '请填写正确手机号'],
  ['林晓', '138000000012', '请填写正确手机号'],
  ['林晓', '23800000001', '请填写正确手机号'],
  [' ', CLIENT, '请选择城市'],
])('"%s", "%s": %s', async (name, phone, told) => {
  const app = await startApp(`${AT}/submitPay`, { id: 1 }, { as: CLIENT })
  await submit(app, name, phone, false)
  expect([app.toast(), app.requests(ORDER)]).toEqual([told, []])
})

test.each([['refused'], [{ status: 0 }], [{ status: 1 }]] as const)('no order (%j), no payment', async reply => {
  const app = await startApp(`${AT}/submitPay`, { id: 1 }, { as: CLIENT, replies: { [ORDER]: reply } })
  await submit(app)
  expect(app.toast()).toBe('提交信息有误')
  expect(app.text()).not.toContain('立即付款')
})

test('the amount is that of the activity, whatever the address says', async () => {
  const app = await startApp(`${AT}/submitPay`, { id: 1, bm_price: 1 }, { as: CLIENT, replies: { active_info: 'offline' } })
  await submit(app)
  expect([app.toast(), app.requests(ORDER)]).toEqual(['网络连接失败', []])
  app.reply('active_info', 'normal')
  await app.tap('提交信息')
  expect(app.text()).toContain('¥398.00')
})

test('a lost answer holds no registration up, nor does that of somebody else in the family', async () => {
  const app = await startApp(`${AT}/submitPay`, {}, { as: CLIENT, replies: { [ORDER]: unheard(createActivityOrder) } })
  await submit(app)
  app.reply(ORDER, 'normal')
  await app.tap('提交信息')
  expect(app.toast()).toBe('下单成功')
  await app.open(`${AT}/submitPay`)
  await submit(app, '林小满')
  expect(app.toast()).toBe('下单成功')
})

test('the form opens only once the activity is known', async () => {
  const app = await startApp(`${AT}/high_course`, { id: 1 }, { as: CLIENT, mood: 'offline' })
  await app.tap('立即报名')
  expect(app.route()).toBe(`${AT}/high_course`)
  app.mood('normal')
  await app.tap('立即报名')
  expect(app.query()).toEqual({ id: '1' })
})

test.each([
  [undefined, '登录'],
  [CLIENT, '我的推荐人苏静宜'],
])('the referrer poster leads %s to "%s"', async (as, shown) => {
  const app = await startApp(`${AT}/courseRegis`, { id: 2 }, { as })
  await app.tap('立即报名')
  await app.wait(500)
  expect(app.text()).toContain(shown)
})
