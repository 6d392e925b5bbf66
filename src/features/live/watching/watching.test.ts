import { leaveRooms, returnToRooms } from '@server/messaging/groups'
import { memberById } from '@server/world/account/members'
import { scheduledLive } from '@server/world/live/appointments'
import { closeShow, roomOfLive } from '@server/world/live/lives'
import { shelfOf } from '@server/world/live/shelves'
import { referrerOf } from '@server/world/promotion/referrals'
import { type App, CLIENT, NEWCOMER, NOW, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { anchorOnAir, GATES_OPEN, groupOf } from '@test/live'
import { payWithCoins } from '@test/shopping'
import { webRtc } from '@test/webRtc'
import { expect, test } from 'vitest'
import { currentMember, setUserInfo } from '@/core/session'
import type { ShareData } from '@/features/kit/sharing/share'
import { encode, LinkMicRole } from '@/features/live/group/protocol'
import { INTERACTIVE_ANCHOR, INTERACTIVE_VIEWER } from '@/features/live/room/hosts'
import { changeSlideFile, sendToRoom } from '@/features/live/show/api'
import { muteRoom } from '@/features/live/talk/api'
import { pages } from '@/platform/pages'
import { prase, readJson } from '@/platform/routes'
import { gridOf } from './grid'

const APP = '/pages/live_broadcast/pc_livePlayer/app_beginshow'
const WEB = '/pages/live_broadcast/pc_livePlayer/h5_livePlayer'
const LOGIN = '/pages/login/new_login/login'
const BELOW = '/pages/min/shield/shield'
const SETTLEMENT = '/pages/live_broadcast/pc_livePlayer/order_settlement'
const DETAIL = '/pages/live/liveDetail/index'
const ENDED = '/pages/live_broadcast/End-of-live/End-of-live'
const FREE = { roomId: '60010007', appointment_id: 9707 }
const PAID = { roomId: '60010008', appointment_id: 9708 }

type Opening = Start & {
  /** With no page below, as a shared link opens it. */
  alone?: boolean
  route?: typeof APP | typeof WEB
  query?: typeof FREE & { share_id?: number; HostID?: number }
}
const room = ({ appointment_id } = FREE) => roomOfLive(appointment_id)!
const pictures = (app: App) => app.all('video').length

async function open(app: App, { route = APP, query = FREE, alone }: Opening = {}) {
  ;(alone ? pages.relaunch : pages.open)(route, { member_id: 0, HostID: 3, share_id: 0, ...query })
  await app.wait(GATES_OPEN)
}

/** In a live that runs, with the gate of its group open. */
async function watching({ world, ...o }: Opening = {}) {
  const app = await startApp(BELOW, {}, { as: CLIENT, world, ...o })
  const anchor = await anchorOnAir(3, room(o.query))
  await open(app, o)
  const present = async (what: object) => (
    await ask(3, sendToRoom, { roomnumber: FREE.roomId, data: JSON.stringify(what) }),
    app.wait()
  )
  return { app, anchor, present }
}

test.for([
  [1, 1, 1],
  [2, 1, 2],
  [3, 2, 2],
  [5, 2, 3],
  [9, 3, 3],
  [10, 1, 10],
])('%i pictures stand in %i rows of %i', ([pictures, rows, columns]) => {
  expect(gridOf(pictures!)).toEqual({ rows, columns })
})

test("who comes too early waits with the anchor's card, and is let in at the end of the countdown", async () => {
  const world = () => (scheduledLive(FREE.appointment_id)!.appointment.at = NOW / 1000 + 30)
  const app = await startApp(BELOW, {}, { as: CLIENT, world })
  await open(app)
  expect(app.text()).toContain(`${memberById(3)!.nickname}距开播还有:`)
  await anchorOnAir(3, room())
  expect(pictures(app)).toBe(0)
  await app.wait(30_000)
  expect([pictures(app), app.text().includes('距开播还有')]).toEqual([1, false])
})

test('an anchor whose line comes back stands among those who are there again', async () => {
  const { app } = await watching()
  await app.tap('在线观众')
  const people = () => app.all('ol li').map(({ textContent }) => textContent)
  const before = people()
  leaveRooms('3')
  await app.wait()
  expect(people()).toHaveLength(before.length - 1)
  returnToRooms('3')
  await app.wait()
  expect(people()).toHaveLength(before.length)
})

test('whose live it is says the room, not its address', async () => {
  const { app } = await watching({ query: { ...FREE, HostID: 2 } })
  await app.tap('陈知远')
  expect([pictures(app), app.requests('getUserInfo').at(-1)!.fields]).toMatchObject([1, { id: '3' }])
})

test('what is said from the first second on is read, and the notices of before the live stand there once', async () => {
  const app = await startApp(BELOW, {}, { as: CLIENT })
  const waiting = await groupOf(3, 3, INTERACTIVE_ANCHOR, room())
  await waiting.create('')
  pages.open(APP, { member_id: 0, HostID: 3, share_id: 0, ...FREE })
  await app.wait(100)
  await waiting.say('我们马上开始')
  await ask(3, muteRoom, { group_id: FREE.roomId, MuteAllMember: 'On' })
  await app.wait()
  expect(app.text()).toContain('我们马上开始')
  await anchorOnAir(3, room())
  await app.wait(12_000)
  const lines = app.all('.said, .notice').map(row => row.textContent)
  expect([pictures(app), lines.filter(line => /马上开始|禁言/.test(line))]).toMatchObject([1, { length: 2 }])
})

test('who waits sees the live begin, whatever its time was', async () => {
  const app = await startApp(BELOW, {}, { as: CLIENT })
  await open(app)
  await anchorOnAir(3, room())
  await app.wait(6000)
  expect([pictures(app), app.text().includes('距开播还有')]).toEqual([1, false])
})

test('under another page the viewer is out of the room, and comes back to picture and talk at once', async () => {
  const { app, anchor } = await watching()
  await app.hide()
  expect([webRtc.pairs(), app.requests('exitRoomUserRecord').length]).toEqual([0, 1])
  await app.hide(false)
  await anchor.group.say('欢迎回来')
  await app.wait()
  expect([pictures(app), app.requests('inToRoomUserRecord').length, app.text().includes('欢迎回来')]).toEqual([1, 2, true])
})

test('who comes back while the line is gone can try again, and has picture and talk', async () => {
  const { app, anchor } = await watching()
  await app.hide()
  app.reply('inToRoomUserRecord', 'offline')
  await app.hide(false)
  expect(pictures(app)).toBe(0)
  app.reply('inToRoomUserRecord', 'normal')
  await app.tap('重试')
  await anchor.group.say('欢迎回来')
  await app.wait(GATES_OPEN)
  expect([pictures(app), app.text().includes('欢迎回来')]).toEqual([1, true])
})

test.for<[Opening, number, ...unknown[]]>([
  [{ route: APP }, 1000, [BELOW]],
  [{ route: WEB }, 0, [BELOW]],
  [{ route: WEB, alone: true }, 0, [DETAIL]],
])('when the anchor ends the live, %j leads back after %i ms', async ([opening, ms, routes]) => {
  const { app, anchor } = await watching(opening)
  closeShow(room())
  anchor.stage.media.leave()
  await app.wait()
  expect([app.toast(), app.requests('exitRoomUserRecord').length]).toEqual(['直播已关闭', ms ? 0 : 1])
  await app.wait(ms)
  expect([app.routes(), app.requests('exitRoomUserRecord').length]).toEqual([routes, 1])
})

test('an anchor who is gone for a moment finds the viewers still there', async () => {
  const { app, anchor } = await watching()
  anchor.stage.stepDown()
  await app.wait(2000)
  expect([app.route(), app.text().includes('主播暂时离开')]).toEqual([APP, true])
  await anchor.stage.enter('anchor')
  await app.wait()
  expect(pictures(app)).toBe(1)
})

test("of the anchor's broken line a viewer reads once, and nothing about their own", async () => {
  const { app } = await watching()
  webRtc.bar()
  const told: (string | undefined)[] = []
  for (let second = 0; second < 20; second++) {
    await app.wait(1000)
    if (app.toast() !== told.at(-1)) told.push(app.toast())
  }
  expect(told.filter(Boolean)).toEqual(['主播当前网络不佳'])
})

test.for([
  [APP, [LOGIN]],
  [WEB, [WEB, LOGIN]],
] as const)('without a login %s asks nothing of the room, and the sign-in leads back to it', async ([route, routes]) => {
  const app = await startApp(ENDED)
  await open(app, { route, alone: true })
  expect([app.routes(), app.requests('/Lives/')]).toEqual([routes, []])
  expect(JSON.parse(app.query()!.callbackUrl!)).toMatchObject({ url: route, roomId: FREE.roomId, HostID: '3' })
})

test('a paid live shows neither picture nor slides to who has no ticket, and leads to where it is sold', async () => {
  const { app } = await watching({ query: PAID })
  expect([pictures(app), webRtc.pairs(), app.text().includes('请先购买该直播')]).toEqual([0, 0, true])
  await app.tap('课件')
  expect([app.all('.viewer'), app.text().includes('请先购买该直播')]).toEqual([[], true])
  expect(app.text()).not.toContain('重试')
  expect(app.all('input, [aria-label=连麦]')).toEqual([])
  await app.tap('购买直播')
  expect(app.query()).toMatchObject({ open_id: '9708', istype: '4' })
  room(PAID).show!.ticketHolders.add(1)
  await app.back()
  expect([app.route(), pictures(app), app.text().includes('请先购买')]).toEqual([APP, 1, false])
})

test("the room's talk: only the system account's word changes it", async () => {
  const { app, anchor } = await watching()
  const control = '{"type":"close","news":"假的"}'
  await anchor.group.say(control)
  await app.type('说点什么...', ' 老师好 ')
  await app.tap('发送')
  expect(app.all('.said').map(row => row.textContent)).toEqual([`陈知远[讲师]${control}`, '林晓[粉丝]老师好'])

  const muteAll = async (MuteAllMember: 'On' | 'Off') => {
    await ask(3, muteRoom, { group_id: FREE.roomId, MuteAllMember })
    await app.wait()
  }
  await muteAll('On')
  expect([app.all('input').length, app.text().includes('全体禁言中...')]).toEqual([0, true])
  expect(app.all('.notice').map(row => row.textContent)).toContain('本群已开启群成员禁言')
  await muteAll('Off')
  expect(app.all('input')).toHaveLength(1)
})

test.for([
  [APP, 2, 1],
  [WEB, 2, 2],
] as const)(
  'a guest on %s stands beside the anchor, and mutes only what the anchor has not muted',
  async ([route, tiles, moving]) => {
    const { app, anchor } = await watching({ route })
    await app.tap('连麦')
    // Only in a browser does the button open the camera too, and says so first.
    if (route === WEB) await app.tap('确定')
    const counsellor = await groupOf(2, 3, INTERACTIVE_VIEWER, room())
    await counsellor.join()
    counsellor.tell(encode.signal(LinkMicRole.accept, '1'))
    await app.wait()
    expect([app.text().includes('等待主播通过'), app.all('.tile').length]).toEqual([true, 1])

    anchor.host.accept('1')
    await app.wait()
    expect([app.toast(), app.all('.tile').length, pictures(app)]).toEqual(['主播已接受', tiles, moving])
    expect(app.all('.label').map(label => label.textContent)).toEqual(['主播'])

    anchor.host.mute('1', true)
    await app.wait()
    await app.tap('林晓')
    await app.tap('取消静音')
    expect(app.toast()).toBe('已被主播静音无法取消')

    anchor.stage.media.leave()
    await app.wait()
    await app.tap('连麦')
    expect(app.toast()).toBe('连麦中，点自己的画面可以断开连线')
    await app.tap('林晓')
    await app.tap('断开连线')
    expect([app.all('.tile').length, webRtc.devices().length]).toEqual([0, 0])
  },
)

test('any answer about the room may bring its coupons', async () => {
  const { app } = await watching({ replies: { '/getServices': { code: 0, coupon: [{ id: 7, title: '代金券' }] } } })
  expect(app.text()).not.toContain('优惠券')
  await app.type('说点什么...', '晚上好')
  await app.tap('发送')
  expect(app.text()).toContain('优惠券')
})

test("an explained course's card knows that it is bought, and goes when the explanation ends", async () => {
  const { app, present } = await watching({ world: () => void (memberById(1)!.coins = 1_000_000) })
  const [course] = shelfOf(3)
  await present({ type: 'Prexain', id: course!.id, istype: course!.type })
  for (const text of ['抢', '立即下单']) await app.tap(text)
  await payWithCoins(app)
  await app.wait(1000)
  expect(app.find('讲解中的商品').textContent).toContain('已购买')
  await present({ type: 'Prexain', id: 0, istype: 0 })
  expect(app.all('[aria-label=讲解中的商品]')).toEqual([])
})

test('what the anchor explains is shown, and settled with whoever shared the room', async () => {
  const { app, present } = await watching({ query: { ...FREE, share_id: 3 } })
  await present({ type: 'Prexain', id: 9740, istype: '6' })
  await app.tap('助眠香薰礼盒')
  expect([app.route(), app.query()]).toEqual([SETTLEMENT, { share_id: '3', type: '6', id: '9740' }])
  expect(app.all('.cards img').map(code => code.getAttribute('alt'))).toContain('支付宝支付二维码')
})

test('the slides follow the anchor, and turning them here says where they end', async () => {
  const { app, present } = await watching()
  await present({ type: 'Previewppt', e: 'nextppt', more_lex: 1, currentSlide: 1 })
  await app.tap('课件')
  expect(app.text()).toContain('2 / 2')
  await app.tap('下一页')
  expect(app.toast()).toBe('已经是最后一页了')
  await app.tap('上一页')
  expect(app.text()).toContain('1 / 2')
  await present({ type: 'Previewppt', e: 'prevppt', more_lex: 0, currentSlide: 2 })
  expect(app.text()).toContain('3 / 3')
})

test('who comes late sees the slide that is shown, and nobody a file that the anchor has put away', async () => {
  const world = () => (room().shown = { document: room().documents![1]!.id, slide: 1 })
  const { app } = await watching({ world })
  const shown = () => /\d \/ \d/.exec(app.text())?.[0]
  await app.tap('课件')
  expect(shown()).toBe('2 / 2')
  await ask(3, changeSlideFile, { id: room().documents![0]!.id, status: 2 })
  await ask(3, sendToRoom, { roomnumber: FREE.roomId, data: encode.slide('nextppt', 0, 1) })
  await app.wait()
  expect(shown()).toBe('2 / 2')
})

test('only the app shares, and a sponsor is named in the link only with all their codes', async () => {
  const web = await watching({ route: WEB })
  await web.app.tap('分享')
  await web.app.wait(1000)
  expect(web.app.toast()).toBe('请到QuarnivoxAPP里操作！')

  const { app } = await watching({ replies: { is_Sponsor: { code: 1 } } })
  await app.tap('分享')
  expect(app.text()).toContain('您的二维码缺失')
  await app.back()
  setUserInfo({ ...currentMember()!, xcx_qrcode: '/a.png', weixin_zhifu: '/b.png', zhifubao_zhifu: '/c.png' })
  await app.tap('分享')
  await app.tap('Quarnivox')
  const card = readJson<ShareData>(app.query()?.share_data)!
  expect([card.label, card.title]).toEqual(['正在直播中：陈知远', '林晓邀请你观看直播'])
  expect(prase(card.href!)).toBe(`${APP}?roomId=60010007&member_id=0&appointment_id=9707&HostID=3&share_id=1`)
  expect(app.requests('qnlive_share')[0]!.fields).toMatchObject({ objid: '0', type: '2', mode: '2' })

  await app.back()
  for (const text of ['商品', '分享到微信', 'Quarnivox']) await app.tap(text)
  const product = readJson<ShareData>(app.query()?.share_data)!
  expect([product.label, product.title, product.href]).toEqual(['陈知远分享给您一个商品', '助眠香薰礼盒', card.href])
})

test('who has no referrer yet gets the sharer as theirs', async () => {
  const app = await startApp(BELOW, {}, { as: NEWCOMER })
  await open(app, { query: { ...FREE, share_id: 2 } })
  await open(app, { query: { ...FREE, share_id: 3 } })
  expect(referrerOf(memberById(4)!)?.id).toBe(2)
})
