import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { expectedAnswers } from '@server/world/account/sms'
import { testGuests } from '@server/world/assessments/submissions'
import { courseById } from '@server/world/courses/courses'
import { couponsOf, Def } from '@server/world/money/coupons'
import { inviteesIn, RUNNING_DRIVE } from '@server/world/points/invitations'
import { bargainOf } from '@server/world/promotion/bargains'
import { referrerOf } from '@server/world/promotion/referrals'
import { type App, CLIENT, startApp } from '@test/app'
import { expect, test } from 'vitest'
import { currentMember, openSignIn } from '@/core/session'
import { hasToken, storage } from '@/platform/storage'

const INVITED = '/pages/login/register'
const FROM_LOGIN = '/pages/login/new_login/register'
const NICKNAME = '请输入昵称(点击骰子随机生成)'
const NUMBER = '13900001111'
const agreed = { stored: { confirm_agreement: 1 } }

async function register(app: App, mobile = NUMBER) {
  await app.type('请输入手机号', mobile)
  await app.type('请输入验证码', '888888')
  await app.tap('注册')
}

test('the checks come in their order, and a new member reaches the guide', async () => {
  const app = await startApp(FROM_LOGIN)
  await app.type(NICKNAME, '')
  await app.tap('注册')
  expect(app.toast()).toBe('请先阅读并同意注册协议！')
  await app.tap('我已阅读并同意')
  await app.tap('注册')
  expect([app.toast(), storage.get('confirm_agreement'), app.requests('/register')]).toEqual(['请先设置昵称！', 1, []])

  await app.tap('随机昵称')
  const drawn = (app.find(NICKNAME) as HTMLInputElement).value
  await register(app, CLIENT)
  expect([app.toast(), hasToken()]).toEqual(['该手机号已注册', false])
  await register(app)
  expect([app.toast(), app.route(), currentMember()?.nickname]).toEqual(['注册成功', '/pages/login/new_people', drawn])
})

test('whoever has no account yet goes on with the number that they have typed', async () => {
  const app = await startApp('/pages/login/new_login/login')
  await app.tap('验证码登录')
  await app.type('请输入手机号', NUMBER)
  await app.type('请输入验证码', '888888')
  await app.tap('登录')
  expect(app.toast()).toBe('该手机号尚未注册')
  await app.tap('注册')
  expect([app.route(), app.query(), app.find('请输入手机号')]).toEqual([
    FROM_LOGIN,
    {},
    expect.objectContaining({ value: NUMBER }),
  ])
})

test('the calling code outlives reading the agreement, and the SMS control counts a minute', async () => {
  const app = await startApp(FROM_LOGIN)
  await app.type('区号', '852')
  await app.tap('隐私政策')
  expect(app.query()).toEqual({ open_type: '2', title: '隐私政策' })
  await app.back()
  await app.type('请输入手机号', NUMBER)
  await app.tap('获取验证码')
  expect(document.activeElement).toBe(app.find('请输入答案'))
  await app.type('请输入答案', expectedAnswers().get(NUMBER)!)
  await app.tap('确定')
  expect(document.activeElement).toBe(app.find('请输入验证码'))
  expect(app.requests('send_sms')[0]?.fields).toMatchObject({ flag: '1', phonecode: '852', tttst: '989' })
  await app.wait(1000)
  app.find('59')
  await app.wait(59_000)
  app.find('获取验证码')
})

test.for([
  [{ from_member_id: 'null', cepin: 3 }, '', ['1'], []],
  [{ from_member_id: 2, cepin: 9, integral_id: 5 }, '2', ['1', '2'], [{ type: '1', member_id: '2', appraisal_id: '5' }]],
  [{ from_member_id: 2, cepin: 11, integral_id: 5 }, '2', ['1', '2'], [{ type: '1', member_id: '2', project_id: '5' }]],
] as const)('the invitation %o is reported', async ([query, from_member_id, modes, reports]) => {
  const app = await startApp(INVITED, query, agreed)
  await register(app)
  expect(app.requests('/register')[0]?.fields).toMatchObject({ from_member_id, password: '', phonecode: '86' })
  expect(app.requests('coupons_list_add').map(one => one.fields.mode)).toEqual(modes)
  // Marked as announced, so that no popup comes between the first order and its talk.
  expect(couponsOf(memberByMobile(NUMBER)!)).toMatchObject([{ definition: Def.welcome, announced: true }])
  expect(app.requests('/invite').map(one => one.fields)).toMatchObject(reports)
  expect([app.routes(), currentMember()?.mobile]).toEqual([['/pages/home/index'], NUMBER])
  // 1: this phone is told of a sign-in on another.
  expect(storage.get('ishasLogin')).toBe('1')
})

const ACTIVITY = { id: RUNNING_DRIVE, from_member_id: 2, integral_tj_id: 2, integral_id: RUNNING_DRIVE }
const BARGAIN = { open_id: 36, from_member_id: 1, hdf: 9 }

test.for([
  ['/pages/vote/vote-item', ACTIVITY, () => inviteesIn(RUNNING_DRIVE, 2).at(-1)?.member],
  ['/pages/min/poster/Bargain-price/Bargain-price', BARGAIN, () => memberById(bargainOf(1, courseById(36))!.cuts[0]!.by)],
  ['/pages/Populardetails/index', { id: 8, from_member_id: 1, cepin: 9 }, () => memberById(testGuests().at(-1)!.guestId)],
] as const)('who registers from %s is back there, and counts for its sharer', async ([route, query, counted]) => {
  const app = await startApp(route, query, agreed)
  await app.wait(200)
  openSignIn()
  await app.wait()
  await app.tap('注册')
  await register(app)
  expect([app.routes(), counted()?.mobile]).toEqual([[route], NUMBER])
  expect(referrerOf(currentMember() as Member)?.id).toBe(query.from_member_id)
})

test('a member who scans a friend’s code is led to that friend', async () => {
  const app = await startApp('/pages/min/index', {}, { as: CLIENT })
  await app.open(INVITED, { from_member_id: 2 })
  expect([app.routes(), app.query()]).toEqual([
    ['/pages/min/index', '/pages/new_counsel/consult/consult_details'],
    { member_id: '2' },
  ])
})

test('a forgotten password leads back to the page that asked for the sign-in', async () => {
  const app = await startApp('/pages/vote/vote-item', ACTIVITY)
  openSignIn()
  await app.wait()
  await app.tap('忘记密码')
  await app.type('请输入手机号', CLIENT)
  await app.type('请输入验证码', '888888')
  await app.tap('下一步')
  for (const field of ['请设置新的登录密码', '请确认新的登录密码']) await app.type(field, 'abc123')
  await app.tap('确认重置')
  await app.type('请输入手机号', CLIENT)
  await app.type('请输入密码', 'abc123')
  await app.tap('登录')
  expect(app.routes()).toEqual(['/pages/vote/vote-item'])
})

test.for([
  ['/pages/vipinfo/index/index', { from_user_id: 2 }],
  ['/pages/min/poster/database/database_item', { id: 9005, uid: 2, activity_id: 999 }],
] as const)('whoever shared %s is credited, also for a page that opens above it', async ([route, query]) => {
  const app = await startApp(route, query)
  await app.open('/pages/min/shield/shield')
  await app.wait(500)
  expect(app.query()).toMatchObject({ from_member_id: '2' })
})
