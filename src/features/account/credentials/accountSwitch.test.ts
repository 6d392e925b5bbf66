import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { im } from '@/platform/im'
import { HOME } from '@/platform/pageTable'
import { switchAccount } from './api'

const LIST = '/pages/min/setting/switchAccounts/switchAccounts'

test('an added account can be switched to, messaging and all', async () => {
  const app = await startApp(LIST, {}, { as: CLIENT })
  expect((await switchAccount({ id: 1 })).error_msg, "another member's link").toBe('该账号不能切换')
  await app.tap('添加新账号')
  await app.type('请输入新手机号', COUNSELLOR)
  await app.type('请输入验证码', '888888')
  await app.tap('确定')
  await app.wait(2000)
  await app.tap('苏静宜')
  expect([app.routes(), currentMember()?.id, im.userId]).toEqual([[HOME], 2, '2'])
})

test('when the new record does not come, nothing of the member before stays', async () => {
  const app = await startApp(LIST, {}, { as: COUNSELLOR, replies: { user_info: 'refused' } })
  app.reply('getMemberSwitchList', 'offline')
  await app.tap('13800000201')
  expect([app.route(), app.toast(), currentMember(), im.userId]).toEqual([LIST, '服务繁忙', undefined, ''])
  expect(app.text()).not.toContain('何一帆')
})

test('a link in review only tells so and can be deleted; the current account cannot', async () => {
  const app = await startApp(LIST, {}, { as: COUNSELLOR })
  await app.tap('苏静宜')
  await app.tap('何一帆')
  expect([app.toast(), app.requests('member_switch')]).toEqual(['当前账号正在审核中，不能切换！', []])
  await app.tap('删除', 0)
  expect(app.toast()).toBe('不能删除当前登录的账号')
  await app.tap('删除', 2)
  expect(app.text()).toContain('确定要删除账号 何一帆 吗？')
  await app.tap('确定')
  expect([app.toast(), app.text().includes('何一帆')]).toEqual(['删除成功', false])
})
