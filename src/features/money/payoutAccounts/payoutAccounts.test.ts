import { memberById } from '@server/world/account/members'
import { type App, CLIENT, NEWCOMER, startApp } from '@test/app'
import { expect, test } from 'vitest'
import type { Check } from '@/core/checks'
import { md5 } from '@/platform/md5'
import { alipayChecks, pinChecks } from './checks'

const PAGE = '/pages/min/my/authentication'
const firstFailed = (checks: Check[]) => checks.find(([holds]) => !holds)?.[1]

test.for([
  ['12800000001', '林晓', '请填写正确的手机号或者邮箱'],
  ['a@elevenchars.cn', '林晓', '请填写正确的手机号或者邮箱'],
  ['a@mail.cn', '', '支付宝姓名不能为空'],
  ['a@mail.cn', '林', '支付宝姓名不能少于2位'],
  ['13800000001', '林晓', undefined],
] as const)('the Alipay account %s of "%s": %s', ([alipay_account, alipay_name, told]) => {
  expect(firstFailed(alipayChecks({ alipay_account, alipay_name }))).toBe(told)
})

test.for([
  ['      ', '654321', '654321', '不能输入空格'],
  ['12345', '12345', '', '旧密码与新密码不能一致'],
  ['123456', '12.345', '12.345', '支付密码为6位数字！'],
  ['123456', '654321', '', '密码不能为空'],
  ['123456', '654321', '654320', '俩次输入新密码不匹配'],
] as const)('the PINs "%s", "%s", "%s": %s', ([old, fresh, again, told]) => {
  expect(firstFailed(pinChecks(old, fresh, again))).toBe(told)
})

test('an Alipay account is bound once, leads back, and shows the next time', async () => {
  const app = await startApp('/pages/min/setting/Thirdparty', {}, { as: CLIENT })
  await app.tap('支付宝')
  await app.type('请输入支付宝账号', 'lin@mail.cn')
  await app.type('请输入支付宝姓名', '林晓')
  for (const text of ['确定', '确定']) await app.tap(text)
  await app.wait(1500)
  expect([app.route(), app.requests('edit_member_info').length]).toEqual(['/pages/min/setting/Thirdparty', 1])
  await app.open(PAGE)
  expect(app.text()).toMatch(/lin@mail\.cn.*林晓.*重新绑定/)
})

test('the PIN changes only with the old one', async () => {
  async function change(app: App, old: string) {
    await app.type('填写原密码', old)
    for (const field of ['填写新密码', '再次填写确认']) await app.type(field, '654321')
    await app.tap('确定')
    await app.wait(1000)
    return [app.toast(), memberById(1)!.pinDigest]
  }
  const app = await startApp(PAGE, { bind_type: 2 }, { as: CLIENT })
  expect(await change(app, '111111')).toEqual(['错误：输入的支付密码不正确！', md5('123456')])
  expect(await change(app, '123456')).toEqual(['操作成功！', md5('654321')])
})

test('WeChat is bound with its code, and not without', async () => {
  const app = await startApp(PAGE, { bind_type: 3 }, { as: CLIENT })
  for (const text of ['绑定微信号', '取消']) await app.tap(text)
  expect([app.toast(), app.requests('edit_member_info')]).toEqual(['微信登录取消', []])
  for (const text of ['绑定微信号', '未绑定的账号']) await app.tap(text)
  expect(app.text()).toMatch(/微信账户\s*林晓\s*更换绑定微信号/)
})

test('who has no PIN yet is asked for a new one, not for the old', async () => {
  const app = await startApp(PAGE, { bind_type: 2 }, { as: NEWCOMER })
  expect(app.route()).toBe('/pages/min/set/payPassword')
})
