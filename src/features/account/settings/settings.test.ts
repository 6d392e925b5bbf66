import { memberByMobile } from '@server/world/account/members'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { LOGIN } from '@/platform/pageTable'
import { hasToken, storage } from '@/platform/storage'

const SETTINGS = '/pages/min/setting/index'

test.for([
  [undefined, ['立即登录']],
  [CLIENT, ['切换账号', '退出账号']],
  [COUNSELLOR, ['保证金管理', '设置欢迎语', '切换账号', '退出账号']],
] as const)('the rows of %s', async ([as, rows]) => {
  const app = await startApp(SETTINGS, {}, { as })
  expect([app.text().match(/保证金管理|设置欢迎语|切换账号|退出账号|立即登录/g), app.toast()]).toEqual([rows, undefined])
})

test('the service number that did not come is asked for again before the call', async () => {
  const app = await startApp(SETTINGS, {}, { replies: { protocol_list: 'offline' } })
  await app.tap('联系客服')
  expect([app.toast(), phone.opened]).toEqual(['网络连接失败', []])
  app.reply('protocol_list', 'normal')
  await app.tap('联系客服')
  expect(phone.opened).toEqual([expect.stringMatching(/^tel:\d+$/)])
})

test('after signing out, cancelling asks for a login', async () => {
  const app = await startApp(SETTINGS, {}, { as: CLIENT })
  await app.tap('退出账号')
  await app.tap('确定')
  await app.wait(500)
  expect([app.routes(), hasToken()]).toEqual([[SETTINGS, LOGIN], false])
  await app.back()
  await app.tap('暂不登录')
  await app.tap('注销账号')
  expect(app.toast()).toBe('您未登录请登录后查看')
  await app.wait(1000)
  expect(app.route()).toBe(LOGIN)
})

test('an account is cancelled only when confirmed and accepted', async () => {
  const app = await startApp(SETTINGS, {}, { as: CLIENT, replies: { user_logged: 'refused' } })
  for (const text of ['注销账号', '继续注销', '取消']) await app.tap(text)
  expect([app.text().includes('继续注销'), app.requests('user_logged')]).toEqual([false, []])
  for (const text of ['注销账号', '继续注销', '确定']) await app.tap(text)
  expect([app.toast(), hasToken()]).toEqual(['服务繁忙', true])

  app.reply('user_logged', 'normal')
  for (const text of ['继续注销', '确定']) await app.tap(text)
  await app.wait(1000)
  expect([app.routes(), hasToken(), memberByMobile(CLIENT)]).toEqual([[LOGIN], false, undefined])
})

test('the recommendation switch starts off and remembers', async () => {
  const app = await startApp(SETTINGS)
  for (const before of ['false', 'true']) {
    await app.tap('个性化推荐')
    expect(app.all('[role=switch]')[0]?.getAttribute('aria-checked')).toBe(before)
    await app.tap('个性化推荐')
    await app.back()
  }
})

test('the region page stores its city and goes back', async () => {
  const app = await startApp(SETTINGS)
  await app.open('/pages/min/set/local')
  await app.tap('点击选择地区')
  await app.tap('北京')
  expect([app.route(), String(storage.get('area_id'))]).toEqual([SETTINGS, '2'])
})
