import { memberById } from '@server/world/account/members'
import { type App, CLIENT, NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { md5 } from '@/platform/md5'
import { savePin } from './api'

const SETTINGS = '/pages/min/setting/index'
const SET = '/pages/min/set/payPassword'
const RESET = '/pages/min/set/forgetPassword'

async function enter(app: App, pin: string, repeated = pin) {
  await app.type('请输入6位数字', pin)
  await app.type('请再次输入密码', repeated)
  await app.tap('确定')
  return app.toast()
}

test('a first PIN is checked, travels as its digest and shows in the stored record', async () => {
  const app = await startApp(SET, {}, { as: NEWCOMER })
  expect(await enter(app, '', '123456')).toBe('支付密码不能为空')
  for (const pin of ['12345', '12345a']) expect(await enter(app, pin)).toBe('支付密码不少于6位数字')
  expect(await enter(app, '123456', '123457')).toBe('两次输入密码不一致！')
  expect(await enter(app, '246810')).toBe('设置密码成功!')
  expect(app.requests('paypassword').map(one => one.fields)).toMatchObject([{ pay_password: md5('246810'), is_reset: '1' }])
  expect([app.route(), !!currentMember()?.pay_password]).toEqual([SET, true])
})

test('a PIN is replaced only after the SMS code, which serves once', async () => {
  const app = await startApp(SETTINGS, {}, { as: CLIENT })
  await app.open(SET, { smsPassed: true })
  expect([app.routes(), app.text()]).toEqual([[SETTINGS, RESET], expect.stringContaining('138****0001')])
  const direct = () => savePin({ pay_password: md5('000000'), re_pay_password: md5('000000'), is_reset: 1 })
  expect((await direct()).error_msg).toBe('请先通过短信验证')

  await app.type('请输入验证码', '88888')
  expect(app.requests('check_sms_code')).toEqual([])
  await app.type('请输入验证码', '888880')
  expect(app.toast()).toBe('错误：验证码不正确')
  await app.type('请输入验证码', '888888')
  await app.wait(400)
  await enter(app, '246810')
  await app.wait(2000)
  await direct()
  expect([app.routes(), memberById(1)?.pinDigest]).toEqual([[SETTINGS], md5('246810')])
})

test('a PIN that was set on another phone leads to the SMS code as well', async () => {
  const app = await startApp(SET, {}, { as: NEWCOMER })
  memberById(4)!.pinDigest = md5('123456')
  app.reply('user_info', 'refused')
  expect(await enter(app, '246810')).toBe('服务繁忙')
  app.reply('user_info', 'normal')
  await enter(app, '246810')
  expect([app.routes(), app.requests('paypassword')]).toEqual([[RESET], []])
})

test('the countdown lasts a minute, unless no SMS was sent', async () => {
  const app = await startApp(RESET, {}, { as: CLIENT, replies: { send_sms: 'refused' } })
  await app.tap('获取验证码')
  expect(app.toast()).toBe('服务繁忙')
  app.reply('send_sms', 'normal')
  await app.tap('获取验证码')
  await app.tap('59秒后可重新获取')
  await app.wait(59_000)
  app.find('0秒后可重新获取')
  await app.wait(1000)
  app.find('获取验证码')
  expect(app.requests('send_sms').map(one => one.fields)).toMatchObject([{}, { mobile: CLIENT, flag: '2', type: '1' }])
})
