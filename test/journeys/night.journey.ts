import { expect, onTestFinished, test } from 'vitest'
import { COUNSELLOR, startSite } from '../browser'
import { hasHeard, withDevices } from './talking'

test('at two at night somebody new finds whoever is there, pays nothing, and is heard', async () => {
  const site = await startSite({ hour: 2 })
  onTestFinished(site.close)
  const newcomer = await site.open('', { before: withDevices })
  await newcomer.tap('即时倾诉')
  await newcomer.sees('现在没有合适的咨询师在线')

  const counsellor = await site.open('', { as: COUNSELLOR, before: withDevices })
  await newcomer.tap('公益倾听 15 分钟')
  await newcomer.tap('下单')
  await newcomer.tap('验证码登录')
  await newcomer.type('请输入手机号', '13900001111')
  await newcomer.type('请输入验证码', '888888')
  await newcomer.tap('登录')
  await newcomer.sees('该手机号尚未注册')
  await newcomer.tap('注册')
  await newcomer.type('请输入验证码', '888888')
  for (const text of ['我已阅读并同意', '注册', '下单']) await newcomer.tap(text)
  await newcomer.sees('咨询师现在在线')
  for (const text of ['已阅', '立即下单', '立即拨打']) await newcomer.tap(text)

  await counsellor.page.locator('.push-banner', { hasText: '正在等您进入咨询室' }).tap()
  await counsellor.tap('确定')
  await expect.poll(() => Promise.all([newcomer, counsellor].map(hasHeard))).toEqual([true, true])
  expect(site.faults).toEqual([])
})
