import { dismiss } from '@server/messaging/groups'
import type { Member } from '@server/world/account/members'
import { closeShow, roomOf } from '@server/world/live/lives'
import { referrerOf } from '@server/world/promotion/referrals'
import { type App, CLIENT, type Start, startApp } from '@test/app'
import { peer } from '@test/peers'
import { phone, says } from '@test/phone'
import { expect, test } from 'vitest'
import { currentMember, logout } from '@/core/session'
import { pages } from '@/platform/pages'
import { storage, tabStorage } from '@/platform/storage'

const H5 = '/pages/live_broadcast/livePlayer/H5_live'
const END = '/pages/live_broadcast/End-of-live/End-of-live'
const INPUT = '说点什么...'

async function watch(anchorId: number, o: Start = {}) {
  const app = await startApp(H5, { roomId: `LiveRoom10000${anchorId}`, is_live: 0 }, o)
  await app.wait(1000)
  return app
}

async function signIn(app: App) {
  await app.type('请输入您的手机号', CLIENT)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录')
  await app.wait(1000)
}

const give = async (app: App, digits: string) => (await app.type('密码', digits), app.tap('确定'))
const lines = (app: App) => app.all('[role=log] button').map(line => line.textContent!.trim())
const asksToSignIn = (app: App) => app.all('[role=dialog]').some(box => box.getAttribute('aria-label') === '进入直播间')

test('a visitor watches; what they typed waits for their sign-in, and the picture goes on', async () => {
  const app = await watch(102)
  expect([phone.framed, app.text()]).toEqual([
    [expect.stringMatching(/webrtc=webrtc:\/\/.*user=visitor/)],
    expect.stringMatching(/顾明川.*官方/),
  ])

  await app.type(INPUT, '老师晚上好呀')
  await app.tap('发送')
  expect([asksToSignIn(app), app.requests('getServices')]).toEqual([true, []])
  await signIn(app)
  expect([asksToSignIn(app), phone.framed.length, tabStorage.get('userInfo')]).toMatchObject([false, 1, { id: 1 }])
  await app.tap(INPUT)
  await app.type(INPUT, '老师晚上好呀')
  await app.tap('发送')
  expect(lines(app).at(-1)).toBe('粉丝林晓: 老师晚上好呀')

  await app.tap('顾明川')
  await app.wait(1000)
  await app.back()
  await app.wait(1000)
  expect([app.route(), lines(app)]).toEqual([H5, expect.arrayContaining(['粉丝林晓: 老师晚上好呀'])])
})

test('a visitor who registers is back in the room as a member, and counts for whoever has shared it', async () => {
  const app = await startApp(
    H5,
    { roomId: 'LiveRoom10000102', is_live: 0, from_member_id: 2 },
    { stored: { confirm_agreement: 1 } },
  )
  await app.wait(1000)
  for (const text of ['关注', '注册']) await app.tap(text)
  await app.type('请输入手机号', '13900001111')
  await app.type('请输入验证码', '888888')
  await app.tap('注册')
  await app.wait(1000)
  expect([app.routes(), asksToSignIn(app), referrerOf(currentMember() as Member)?.id]).toEqual([[H5], false, 2])
  await app.type(INPUT, '我也来了')
  await app.tap('发送')
  expect(lines(app).at(-1)).toContain('我也来了')
})

test('who has signed in here and signs out in the app is a visitor here again', async () => {
  const app = await watch(102)
  await app.tap('关注')
  await signIn(app)
  pages.relaunch('/pages/min/shield/shield')
  await app.wait()
  logout()
  await app.open(H5, { roomId: 'LiveRoom10000102' })
  await app.wait(1000)
  expect([currentMember(), app.text()]).toEqual([undefined, expect.not.stringContaining('观看')])
})

test.for(['关注', '优惠券', '商品', '点赞'])(
  'a visitor who taps %s is asked to sign in, and may go on watching',
  async control => {
    const app = await watch(102)
    await app.tap(control)
    await app.wait(100)
    expect([asksToSignIn(app), app.route()]).toEqual([true, H5])
    await app.tap('关闭')
    expect([asksToSignIn(app), app.all('iframe').length]).toEqual([false, 1])
  },
)

test('the address of a locked room is asked for only after the right digits', async () => {
  const app = await watch(103)
  expect(() => app.find('关闭')).toThrow()
  await signIn(app)
  await give(app, '000000')
  expect([app.toast(), app.requests('getLiveAddress')]).toEqual(['观看密码错误', []])
  await give(app, '123456')
  expect([phone.framed.length, app.all('[role=dialog]')]).toEqual([1, []])
})

test('who closes the box for the PIN is back at the price, and still in the room', async () => {
  const app = await watch(104, { as: CLIENT })
  await app.tap('立即支付')
  await app.tap('关闭')
  expect([app.route(), app.all('[role=dialog]').map(box => box.getAttribute('aria-label'))]).toEqual([H5, ['直播间需要收费']])
})

test('whoever is asked for money when the live ends reads so', async () => {
  const app = await watch(104, { as: CLIENT })
  await app.tap('立即支付')
  closeShow(roomOf(104)!)
  dismiss('104', roomOf(104)!.number)
  await app.wait(7000)
  expect([app.route(), app.text()]).toEqual([END, expect.stringContaining('直播')])
})

test("where only an anchor's fans may watch, the sign-in can't be closed", async () => {
  const app = await watch(102, { world: () => void (roomOf(102)!.access.groups = ['1']) })
  await app.tap('关闭')
  expect([app.toast(), asksToSignIn(app), phone.framed]).toEqual(['请登录后观看', true, []])
})

test.for([
  ['LiveRoom10000105', {}, '4', '您没有权限进入'],
  ['LiveRoom10000106', {}, '2', '暂无直播'],
  ['LiveRoom10000106', { in_room: { ErrorCode: 5, ErrorInfo: '直播已结束' } }, '3', '直播已结束'],
  ['LiveRoom10000102', { DescribeLiveStreamState: { StreamState: 'inactive' } }, '2', '暂无直播'],
  ['', {}, '1', '参数错误'],
] as const)('the room "%s" gives way to the page that says why', async ([roomId, replies, type, words]) => {
  const app = await startApp(H5, { roomId }, { replies })
  await app.wait(1000)
  expect([app.route(), app.query(), app.text()]).toEqual([END, { type }, expect.stringContaining(words)])
})

test('two quick taps on the like button are one like, which the anchor hears', async () => {
  const app = await watch(102, { as: CLIENT })
  const anchor = await peer('102')
  for (const pause of [300, 100, 400]) {
    app.find('点赞').click()
    await app.wait(pause)
  }
  expect(anchor.heard.received.map(({ payload }) => payload)).toMatchObject([{ data: '{"type":"praise"}' }])
})

test('whose login is taken by another device watches on as a visitor, and nothing of theirs is left', async () => {
  const app = await watch(102, { as: CLIENT })
  await app.wait(1000)
  expect(app.text()).toContain('顾明川')
  storage.set('device_id', 'another')
  await peer('1')
  await app.wait(1000)
  expect([app.toast(), asksToSignIn(app), app.route(), app.all('iframe').length]).toEqual(['您的账号在其他设备登录', true, H5, 1])
  expect([app.text(), tabStorage.get('access_token')]).toEqual([expect.not.stringContaining('观看'), undefined])
})

test('only the own player page is listened to', async () => {
  const app = await watch(102)
  says({ type: 'disconnected' }, 'https://elsewhere.example')
  await app.wait()
  expect(app.text()).not.toContain('直播画面已中断')
  says({ type: 'disconnected' })
  await app.wait()
  expect(app.text()).toContain('直播画面已中断')
  await app.tap('重试')
  expect([phone.framed.length, app.text()]).toEqual([2, expect.not.stringContaining('直播画面已中断')])
})
