import { memberByMobile, tokenOf } from '@server/world/account/members'
import { type App, CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { LOGIN_PENDING } from '@/platform/login'
import { HOME, LOGIN } from '@/platform/pageTable'
import { getTokenStorage, hasToken, storage } from '@/platform/storage'

const QUICK = '/pages/login/quickLogin/quickLogin'
const BINDING = '/pages/login/bindmobile'
const FREE_NUMBER = '13900001111'

test('the quick login asks no question and passes no gate', async () => {
  const app = await startApp(QUICK)
  await app.tap('微信一键登录')
  expect([app.toast(), app.requests('getAppid')]).toEqual(['请勾选下面协议', []])
  await app.type('请输入手机号', CLIENT)
  await app.tap('验证码登录')
  expect(app.requests('send_sms').map(one => one.fields)).toMatchObject([{ mobile: CLIENT, flag: '2', tttst: '454' }])
  await app.type('请输入验证码', '888888')
  await app.tap('登录')
  expect([app.routes(), currentMember()?.id, app.requests('getMemberRealName')]).toEqual([[HOME], 1, []])
})

test.for<Record<string, string>>([{ code: 'theirs', state: '1' }, { code: 'theirs' }])(
  'a code that this tab never asked for is not used: %o',
  async search => {
    const app = await startApp(QUICK, {}, { search })
    expect([app.requests('weixin_login'), location.search, app.toast()]).toEqual([[], '', '微信授权已失效，请重新登录'])
  },
)

async function reachBinding() {
  const app = await startApp(LOGIN)
  await app.tap('QQ登录')
  await app.tap('未填手机号的会员')
  expect([app.route(), hasToken()]).toEqual([BINDING, true])
  return app
}

async function bind(app: App, mobile: string) {
  await app.type('请输入手机号', mobile)
  await app.type('请输入验证码', '888888')
  await app.tap('提交')
}

test('an unbound login outlives reading the SMS, but not its screen', async () => {
  const app = await reachBinding()
  await app.hide()
  await app.hide(false)
  await bind(app, '12345')
  expect([app.toast(), hasToken()]).toEqual(['手机号输入错误', true])
  await bind(app, CLIENT)
  expect(app.toast()).toBe('该手机号已注册')
  await app.back()
  expect([app.route(), hasToken()]).toEqual([LOGIN, false])
})

test.for([undefined, BINDING] as const)('an app that ended on the binding screen starts logged out (at %s)', async route => {
  await startApp(route, {}, { as: CLIENT, stored: { [LOGIN_PENDING]: 'an earlier run' } })
  expect([hasToken(), storage.get('userInfo')]).toEqual([false, undefined])
})

test('a login that was abandoned does not take the next one with it, not even at the next start', async () => {
  const app = await startApp(QUICK, {}, { stored: { [LOGIN_PENDING]: 'an earlier run' } })
  await app.type('请输入手机号', CLIENT)
  await app.tap('验证码登录')
  await app.type('请输入验证码', '888888')
  await app.tap('登录')
  const stored = Object.fromEntries(Object.keys(localStorage).map(key => [key, storage.get(key)]))
  await startApp(HOME, {}, { stored })
  expect(currentMember()?.id).toBe(1)
})

test('a bound number leads through the gate, and the login stays when the screen closes', async () => {
  const app = await reachBinding()
  await bind(app, FREE_NUMBER)
  expect([app.route(), app.query()]).toEqual(['/pages/face/face', { types: '10' }])
  await app.type('请输入姓名', '田禾')
  await app.type('请输入身份证号码', '11010119950101002X')
  await app.tap('提交认证')
  await app.tap('验证通过')
  await app.wait(500)
  expect([app.routes().length, getTokenStorage()]).toEqual([1, tokenOf(memberByMobile(FREE_NUMBER)!)])
  expect(app.requests('coupons_list_add').map(one => one.fields)).toMatchObject([{ mode: '1', member_id: '0' }])
})

test('a verified member lands a second after binding', async () => {
  const app = await startApp(BINDING, {}, { as: CLIENT, replies: { bind_mobile: { response_data: {} } } })
  await bind(app, FREE_NUMBER)
  expect([app.toast(), app.route()]).toEqual(['登录成功', BINDING])
  await app.wait(1000)
  expect([app.routes(), hasToken()]).toEqual([[HOME], true])
})

test('outside WeChat the openid page takes a code only from the phone', async () => {
  const app = await startApp('/pages/login/login', {}, { search: { code: 'x' } })
  expect(app.text()).not.toContain('其他社交账号登录')
  await app.tap('99999')
  await app.tap('已绑定的账号')
  expect(app.requests('getOpenid').map(one => one.fields.code)).toEqual(['bound'])
})
