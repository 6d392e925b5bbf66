import { expectedAnswers } from '@server/world/account/sms'
import { type App, CLIENT, COUNSELLOR, FACE_CHECK_DUE, NEWCOMER, NO_IDENTITY, REFUSED, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { pause } from '@/core/time'
import { im } from '@/platform/im'
import { pages } from '@/platform/pages'
import { HOME, LOGIN } from '@/platform/pageTable'
import { encrypt } from '@/platform/routes'
import { hasToken, storage } from '@/platform/storage'

const BLOCK_LIST = '/pages/min/shield/shield'

async function signIn(app: App, mobile: string, password = 'quarni123') {
  await app.type('请输入手机号', mobile)
  await app.type('请输入密码', password)
  await app.tap('登录')
}

test('an empty form and a wrong password are told, the right one leads home', async () => {
  const app = await startApp(LOGIN)
  await app.tap('登录')
  expect(app.toast()).toBe('手机号不能为空')
  await app.wait(1400)
  await signIn(app, CLIENT, 'nope')
  expect(app.toast()).toBe('手机号或密码错误')
  await app.wait(1400)
  await signIn(app, CLIENT)
  expect(app.toast()).toBe('登录成功')
  expect(app.routes()).toEqual([HOME])
  expect(currentMember()?.nickname).toBe('林晓')
  expect(app.requests('/user/user/login')).toHaveLength(2)
  expect(app.requests('memberLoginLog')[0]?.fields).toMatchObject({ member_id: '1', type: '1' })
  expect(app.requests('memberLoginLog')[0]?.fields).not.toHaveProperty('access_token')
})

test('the SMS code stands behind the arithmetic question', async () => {
  const app = await startApp(LOGIN)
  await app.tap('验证码登录')
  await app.type('请输入手机号', '1')
  await app.tap('获取验证码')
  expect(app.toast()).toBe('请输入手机号')

  await app.wait(2100)
  await app.type('请输入手机号', CLIENT)
  await app.type('区号', '852')
  await app.tap('获取验证码')
  await app.type('请输入答案', expectedAnswers().get(CLIENT)!)
  await app.tap('确定')
  expect(app.requests('send_sms')[0]?.fields).toMatchObject({ mobile: CLIENT, flag: '2', phonecode: '852', tttst: '989' })
  await app.wait(1000)
  app.find('59')

  await app.hide()
  await app.hide(false)
  await app.wait(59_000)
  app.find('获取验证码')
  await app.type('请输入验证码', '888888')
  await app.tap('登录')
  expect(app.requests('/user/user/login')[0]?.fields).toMatchObject({ type: '1', phonecode: '852', password: '' })
  expect(app.route()).toBe(HOME)
})

test.for([
  ['is refused', REFUSED, {}, '您的账号暂时无法登录，请联系客服'],
  ['gives no answer', CLIENT, { getMemberRealName: 'offline' }, '网络请求失败'],
  ['lets no face check begin', FACE_CHECK_DUE, { getMemberCardid: 'refused' }, '服务繁忙'],
] as const)('a gate that %s ends the login', async ([, mobile, replies, words]) => {
  const app = await startApp(LOGIN, {}, { replies })
  await signIn(app, mobile)
  expect([app.toast(), app.route(), hasToken(), app.busy()]).toEqual([words, LOGIN, false, false])
})

test('a face check that is left ends the login, even when its report is lost; one that passes goes on', async () => {
  const app = await startApp(LOGIN, {}, { replies: { getFaceVerifyInfo: 'offline' } })
  await signIn(app, FACE_CHECK_DUE)
  expect(app.requests('getMemberCardid')[0]?.fields).not.toHaveProperty('password')
  await app.back()
  expect([app.toast(), hasToken()]).toEqual(['认证已取消', false])

  app.reply('getFaceVerifyInfo', () => new Promise(() => {}))
  await app.wait(1400)
  await app.tap('登录')
  await app.tap('验证通过')
  expect(app.toast()).toBe('认证成功')
  await app.wait(300)
  expect([app.route(), hasToken()]).toEqual([HOME, true])
})

test.for([FACE_CHECK_DUE, NO_IDENTITY])('another address at the face check of %s ends the login', async mobile => {
  const app = await startApp(LOGIN)
  await signIn(app, mobile)
  expect(hasToken()).toBe(true)
  await app.open('/pages/min/my/myWallet')
  expect([app.text(), hasToken()]).toEqual([expect.stringContaining('您已退出登录'), false])
})

test('a late word of the gate leaves the login that followed alone', async () => {
  const slowRefusal = () => pause(5000).then(() => ({ code: 0, msg: '无法登录' }))
  const app = await startApp(LOGIN, {}, { replies: { getMemberRealName: slowRefusal } })
  await signIn(app, REFUSED)
  app.reply('getMemberRealName', 'normal')
  await app.back()
  await app.open(LOGIN)
  await signIn(app, CLIENT)
  await app.wait(5000)
  expect([app.toast(), currentMember()?.id]).toEqual([undefined, 1])
})

test('a member without an identity enters one; leaving that screen ends the login', async () => {
  const app = await startApp('/pages/home/index')
  await app.open(LOGIN)
  await signIn(app, NO_IDENTITY)
  expect(app.query()).toEqual({ types: '9' })
  await app.back()
  expect([app.route(), hasToken()]).toEqual([LOGIN, false])

  await app.wait(1400)
  await app.tap('登录')
  await app.type('请输入姓名', '田禾')
  await app.type('请输入身份证号码', '11')
  await app.tap('提交认证')
  expect(app.toast()).toBe('身份证号输入错误')
  await app.type('请输入身份证号码', '11010119950101002X')
  await app.tap('提交认证')
  await app.tap('验证通过')
  await app.wait(500)
  expect(app.routes()).toHaveLength(1)
  expect([currentMember()?.name, im.userId]).toEqual(['田禾', '6'])
})

test('a reload of the login page keeps the way back', async () => {
  const app = await startApp(LOGIN, { goback: `${BLOCK_LIST}?from_member_id=2` })
  await signIn(app, CLIENT)
  expect([app.routes(), app.query()]).toEqual([[HOME, BLOCK_LIST], { from_member_id: '2' }])
})

test('who passes the gate is back at the page that asked, which then shows what is theirs', async () => {
  const app = await startApp(BLOCK_LIST)
  expect(app.text()).toContain('未登录')
  await app.wait(500)
  await signIn(app, NO_IDENTITY)
  await app.type('请输入姓名', '田禾')
  await app.type('请输入身份证号码', '11010119950101002X')
  await app.tap('提交认证')
  await app.tap('验证通过')
  await app.wait(500)
  expect([app.routes(), app.text()]).toEqual([[BLOCK_LIST], expect.stringContaining('暂无屏蔽用户')])
})

test.for([
  ['/pages/Populardetails/index', '我的测评', '/pages/Myevaluation/index'],
  ['/pages/min/index', '我的订单', '/pages/min/order/index'],
] as const)('a tap on %s that only opens a page needn’t be repeated', async ([route, tap, opened]) => {
  const app = await startApp(route, { id: 8 })
  await app.tap(tap)
  await app.wait(1000)
  await signIn(app, CLIENT)
  expect(app.routes()).toEqual([route, opened])
})

test('the identity on file is shown masked', async () => {
  const app = await startApp('/pages/face/face', { types: 2 }, { as: CLIENT })
  expect(app.all('input').map(input => (input as HTMLInputElement).value)).toEqual(['林**', '110***********0029'])
  expect(app.text()).not.toContain('提交认证')
})

test('the record of the member before never stands beside a new token', async () => {
  const app = await startApp(LOGIN, {}, { as: COUNSELLOR, replies: { user_info: 'offline' } })
  await signIn(app, CLIENT)
  expect([hasToken(), storage.get('userInfo')]).toEqual([true, undefined])
})

test.for([
  ['a return route', { pages: encrypt(`${BLOCK_LIST}?from=中`) }, BLOCK_LIST, { from: '中' }],
  ['a callback', { callbackUrl: { url: BLOCK_LIST, roomId: 7 } }, BLOCK_LIST, { roomId: '7' }],
  ['a return route that leads outside', { pages: encrypt('https://example.org') }, HOME, {}],
] as const)('%s is followed, and the way back leads home', async ([, query, route, args]) => {
  const app = await startApp(LOGIN, query)
  await signIn(app, CLIENT)
  expect([app.route(), app.query()]).toEqual([route, args])
  if (route !== HOME) await app.back()
  expect(app.routes()).toEqual([HOME])
})

test('a newcomer is guided, and warned before the counsellor road', async () => {
  const app = await startApp(LOGIN)
  await signIn(app, NEWCOMER)
  await app.back()
  await app.tap('我想成为咨询师')
  await app.tap('立即前往')
  expect([app.query(), app.text()]).toEqual([{ type: '2' }, expect.stringMatching(/^信息完善/)])
  // As an application does, which closes itself and the page below it.
  pages.back(1)
  await app.wait()
  expect(app.routes()).toEqual([HOME])
})

test('a WeChat account that is new here binds a mobile number first', async () => {
  const app = await startApp(LOGIN)
  await app.tap('微信登录')
  await app.tap('未绑定的账号')
  expect(hasToken()).toBe(false)
  await app.type('请输入手机号', CLIENT)
  await app.tap('获取验证码')
  expect(app.requests('send_sms')[0]?.fields).toMatchObject({ flag: '3', tttst: '454' })
  await app.type('请输入验证码', '888888')
  await app.tap('确认')
  expect([app.route(), currentMember()?.id]).toEqual([HOME, 1])
})
