import { memberByMobile, tokenOf } from '@server/world/account/members'
import { type App, CLIENT, COUNSELLOR, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { logout, signedInElsewhere } from '@/core/session'
import { storeCouponChoice } from '@/features/money/coupons/choice'
import { HOME, LOGIN } from '@/platform/pageTable'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'

const WALLET = '/pages/min/my/myWallet'
const SETTINGS = '/pages/min/setting/index'
const FEEDBACK = '/pages/min/setting/feedback'

async function signIn(app: App, mobile: string) {
  await app.type('请输入手机号', mobile)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录')
  await app.wait(1500)
}

const typed = (app: App) => app.all('input, textarea').map(field => (field as HTMLInputElement).value)

async function expireUnderForm() {
  const app = await startApp(FEEDBACK, {}, { as: CLIENT })
  await app.type('姓名', '林晓')
  await app.type('电话', CLIENT)
  await app.type(app.all('textarea')[0]!.getAttribute('placeholder')!, '这是一段写到一半的很私人的话')
  app.mood('loggedOut')
  await app.tap('提交')
  app.mood('normal')
  await app.wait(500)
  return app
}

test('after a logout no page holds anything of the member, not even its note', async () => {
  const app = await startApp(WALLET, {}, { as: CLIENT })
  expect(app.text()).toContain('500.00')
  await app.open(SETTINGS, {}, { note: { about: 'somebody' } })
  logout()
  await app.wait()
  expect([document.body.textContent.includes('500.00'), stack.at(-1)?.note]).toEqual([false, {}])
  await app.back()
  expect([app.route(), app.text()]).toEqual([WALLET, expect.stringContaining('您已退出登录')])

  await app.tap('去登录')
  await signIn(app, CLIENT)
  expect([app.route(), app.text()]).toEqual([WALLET, expect.stringContaining('500.00')])
})

test('a question that was open does not act for the member who signs in from another tab', async () => {
  const app = await startApp(SETTINGS, {}, { as: CLIENT })
  for (const text of ['注销账号', '继续注销']) await app.tap(text)
  localStorage.setItem('access_token', JSON.stringify(tokenOf(memberByMobile(COUNSELLOR)!)))
  dispatchEvent(new StorageEvent('storage', { key: 'access_token' }))
  await app.wait(500)
  expect(() => app.find('确定')).toThrow()
  expect([app.text(), app.requests('user_logged')]).toEqual([expect.stringContaining('登录的账号已变化'), []])
})

test('an expired token takes the record with it, and its member finds the form again', async () => {
  const app = await expireUnderForm()
  expect([app.route(), storage.get('userInfo')]).toEqual([LOGIN, undefined])
  await app.back()
  expect(typed(app)).toEqual([])
  await app.tap('去登录')
  await signIn(app, CLIENT)
  expect([app.route(), typed(app)]).toEqual([FEEDBACK, ['这是一段写到一半的很私人的话', '林晓', CLIENT]])
})

test('a form waits also where another tab has ended the same login first', async () => {
  const app = await startApp(FEEDBACK, {}, { as: CLIENT })
  await app.type('姓名', '林晓')
  const left = { login_expired: 1, userInfo: null, access_token: '' }
  for (const [key, value] of Object.entries(left)) localStorage.setItem(key, JSON.stringify(value))
  signedInElsewhere()
  await app.wait(600)
  await signIn(app, CLIENT)
  expect(typed(app)).toContain('林晓')
})

test.for([
  [CLIENT, FEEDBACK],
  [COUNSELLOR, HOME],
])('after an expired token, %s lands on %s', async ([mobile, route]) => {
  const app = await expireUnderForm()
  await signIn(app, mobile!)
  expect(app.routes()).toEqual([route])
})

test("another member who comes back to the page doesn't find the form", async () => {
  const app = await expireUnderForm()
  await app.back()
  await app.tap('去登录')
  await signIn(app, COUNSELLOR)
  expect([app.route(), typed(app)]).toEqual([FEEDBACK, ['', '', '']])
})

test("what pages hand each other stays through a visitor's sign-in, and goes with the login", async () => {
  const app = await startApp(LOGIN)
  storeCouponChoice(20, 7)
  await signIn(app, CLIENT)
  expect(storage.get('bargain_id')).toBe(7)
  logout()
  expect(storage.get('bargain_id')).toBeUndefined()
})

test("a visitor's page stays through a sign-in", async () => {
  const app = await startApp(FEEDBACK)
  await app.type('姓名', '林晓')
  await app.open(LOGIN, { goback: 1 })
  await signIn(app, CLIENT)
  expect(typed(app)).toContain('林晓')
})

test('a tab that slept through the login of another member keeps nothing for them', async () => {
  const app = await startApp(FEEDBACK, {}, { as: CLIENT })
  await app.type('姓名', '林晓')
  const left = { login_expired: 2, userInfo: null, access_token: '' }
  for (const [key, value] of Object.entries(left)) localStorage.setItem(key, JSON.stringify(value))
  for (const key of Object.keys(left)) dispatchEvent(new StorageEvent('storage', { key }))
  await app.wait()
  await app.tap('去登录')
  await signIn(app, COUNSELLOR)
  expect([app.route(), typed(app)]).toEqual([FEEDBACK, ['', '', '']])
})
