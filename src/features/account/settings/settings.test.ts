import { leftoversOf } from '@server/world/account/leftovers'
import { memberById, memberByMobile } from '@server/world/account/members'
import { counsellors, packages, services } from '@server/world/counselling/counsellors'
import { courses } from '@server/world/courses/courses'
import { publicStores } from '@server/world/stores/stores'
import { CLIENT, COUNSELLOR, NEWCOMER, startApp } from '@test/app'
import { ask } from '@test/asking'
import { phone } from '@test/phone'
import { unheard } from '@test/network'
import { expect, test } from 'vitest'
import { orderPackage } from '@/features/counselling/ordering/api'
import { LOGIN } from '@/platform/pageTable'
import { hasToken, storage } from '@/platform/storage'
import { cancelAccount } from './api'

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

const isFound = (id: number) => [
  counsellors().some(one => one.id === id),
  services().some(one => one.counsellorId === id),
  packages().some(one => one.counsellorId === id),
  courses().some(one => one.teacherId === id),
  publicStores().some(one => one.ownerId === id),
]

test('an account that holds money, orders or a membership is not cancelled, and each of them is led to', async () => {
  const app = await startApp(SETTINGS, {}, { as: COUNSELLOR })
  for (const text of ['注销账号', '继续注销', '确定']) await app.tap(text)
  expect(app.text()).toMatch(/Quarni币¥120\.00余额¥2680\.00.*提现中¥1088\.00.*保证金¥1620\.00.*未完成：.*会员.*到期/)
  expect([hasToken(), memberById(2)?.gone]).toEqual([true, false])
  await app.tap('余额')
  expect([app.route(), app.query()]).toEqual(['/pages/min/my/cashWidthdraw1', { istype: '1' }])
})

test('who is gone is found and sold nowhere', async () => {
  await startApp(SETTINGS)
  const bundle = packages().find(({ counsellorId }) => !leftoversOf(memberById(counsellorId)!).length)!
  const before = isFound(bundle.counsellorId)
  expect(await ask(bundle.counsellorId, cancelAccount, undefined)).toMatchObject({ status: 1 })
  expect([before.some(Boolean), isFound(bundle.counsellorId).some(Boolean)]).toEqual([true, false])
  expect((await ask(1, orderPackage, { package_id: bundle.id, num: 1 })).msg).toBe('该服务不存在或已下架')
})

test('an account is cancelled only when confirmed and accepted', async () => {
  const app = await startApp(SETTINGS, {}, { as: NEWCOMER, replies: { user_logged: 'refused' } })
  for (const text of ['注销账号', '继续注销', '取消']) await app.tap(text)
  expect([app.text().includes('继续注销'), app.requests('user_logged')]).toEqual([false, []])
  for (const text of ['注销账号', '继续注销', '确定']) await app.tap(text)
  expect([app.toast(), hasToken()]).toEqual(['服务繁忙', true])

  app.reply('user_logged', 'normal')
  for (const text of ['继续注销', '确定']) await app.tap(text)
  await app.wait(1000)
  expect([app.routes(), hasToken(), memberByMobile(NEWCOMER)]).toEqual([[LOGIN], false, undefined])
})

test('an account whose cancellation went unheard is told to be gone at the next try', async () => {
  const app = await startApp(SETTINGS, {}, { as: NEWCOMER, replies: { user_logged: unheard(cancelAccount) } })
  for (const text of ['注销账号', '继续注销', '确定']) await app.tap(text)
  expect([app.toast(), memberByMobile(NEWCOMER)]).toEqual(['网络连接失败', undefined])
  app.reply('user_logged', 'normal')
  for (const text of ['继续注销', '确定']) await app.tap(text)
  expect([app.toast(), hasToken()]).toEqual(['注销成功', false])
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
