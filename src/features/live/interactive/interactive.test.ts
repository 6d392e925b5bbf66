import { complaints } from '@server/features/help/complaints'
import { dismiss, groupById } from '@server/messaging/groups'
import { decide } from '@server/reviews'
import { memberById, PIN } from '@server/world/account/members'
import { type Access, closeShow, roomOf } from '@server/world/live/lives'
import { daysAgo } from '@server/world/state'
import { type App, CLIENT, COUNSELLOR, NEWCOMER, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { anchorOnAir, GATES_OPEN, viewerOf } from '@test/live'
import { webRtc } from '@test/webRtc'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fileComplaint } from '@/features/help/complaints/api'
import { block } from '@/features/kit/people/api'
import { encode } from '@/features/live/group/protocol'
import { PlatformError } from '@/platform/basics'
import { events, ROOM_ENDED } from '@/platform/events'
import { im, ImCode } from '@/platform/im'
import { md5 } from '@/platform/md5'
import { pages } from '@/platform/pages'
import { settings } from '@/platform/settings'

const ROOM = '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom'
const WEB_PAGE = '/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom'
const ENDED = '/pages/live_broadcast/End-of-live/End-of-live'
const BELOW = '/pages/min/shield/shield'
const roomId = 'LiveRoom10000002'

/** In the show of the counsellor, member 2. */
async function viewer({ access, member_id = 2, ...o }: Start & { access?: Partial<Access>; member_id?: number } = {}) {
  const app = await startApp(BELOW, {}, { as: CLIENT, ...o })
  const anchor = await anchorOnAir(2)
  Object.assign(roomOf(2)!.access, access)
  await app.open(ROOM, { type: 2, roomId, member_id })
  await app.wait(GATES_OPEN)
  return { app, anchor }
}

async function setUp() {
  const app = await startApp(BELOW, {}, { as: COUNSELLOR })
  await app.open(ROOM, { type: 3, roomId, data: { title: '今晚聊聊', backcloth: '/cover.jpg', description: '欢迎' } })
  await app.wait(1000)
  return app
}

async function onAir() {
  const app = await setUp()
  await app.tap('开始视频直播')
  await app.wait(GATES_OPEN)
  return app
}

async function typeCode(app: App, digits: string) {
  await app.type('密码', digits)
  await app.tap('确定')
}

const pictures = (app: App) => app.all('video').length

test('the anchor goes on air, reports the figures, and ends the show only by the bar', async () => {
  const app = await onAir()
  expect(app.requests('setRoomBeginToShow').map(request => request.fields)).toMatchObject([
    { state: '1', type: '1', GroupId: roomId, title: '今晚聊聊', backcloth: '/cover.jpg', description: '欢迎' },
  ])
  const { stage } = await viewerOf(2, 201)
  await app.tap('点赞')
  await app.wait(4000)
  expect(stage.seatOf('2')).toMatchObject({ camera: true, sound: true })
  expect(app.requests('updateRoomData')[0]!.fields).toMatchObject({ visitors: '1', praisenum: '1' })
  expect(groupById(roomId).fields).toMatchObject({ LianmaiChecked: 'true', LiveRoomLikes: '1', personTime: '1' })

  await app.back()
  await app.tap('关闭直播')
  await app.tap('结束直播')
  expect([app.routes(), roomOf(2)!.show, stage.seats, webRtc.devices()]).toEqual([[BELOW], undefined, [], []])
  expect(app.requests('setRoomCloseToShow').map(request => request.fields)).toMatchObject([{ praise: '1', visitors: '0' }])
})

test.for([
  ['profile', '你没有权限'],
  ['begin', '请输入直播标题'],
])('after a refused %s the set-up is back, and the start can be tried again', async ([what, words]) => {
  const app = await setUp()
  if (what === 'profile') vi.spyOn(im.groups, 'update').mockRejectedValueOnce(new PlatformError(ImCode.noRight, ''))
  else app.reply('setRoomBeginToShow', { code: 0, msg: words })
  await app.tap('开始视频直播')
  expect([app.toast(), roomOf(2)!.show]).toEqual([words, undefined])
  await app.wait(1000)
  app.reply('setRoomBeginToShow', 'normal')
  await app.tap('开始视频直播')
  expect([app.toast(), roomOf(2)!.show?.kind]).toEqual(['开始直播', 'interactive'])
  expect((await viewerOf(2, 201)).stage.seatOf('2')).toMatchObject({ camera: true, sound: true })
})

test("a card or a code opens the room for a viewer, but never the anchor's camera", async () => {
  await startApp(BELOW, {}, { as: COUNSELLOR })
  expect([1, 3, 2].map(type => pages.go(`${ROOM}?type=${type}&roomId=${roomId}`))).toEqual([false, false, true])
})

test('an anchor whose group is gone is told, and the show ends', async () => {
  const app = await onAir()
  dismiss('2', roomId)
  await app.tap('观众连麦')
  await app.wait(300)
  expect([app.toast(), app.routes(), roomOf(2)!.show, webRtc.devices()]).toEqual(['直播已结束', [BELOW], undefined, []])
})

test('after a lost line the page leads back to the show, where who watches can still talk', async () => {
  const app = await onAir()
  const { group, guest } = await viewerOf(2, 201)
  const { show } = roomOf(2)!
  await group.say('听得到')
  await app.wait(GATES_OPEN)
  guest.apply()
  for (const control of ['更多', '镜像', '更多', '静音']) await app.tap(control)
  await app.tap('关闭直播')
  app.mood('offline')
  app.cutSockets()
  await app.wait(9000)
  expect([app.all('[role=dialog]'), app.text()]).toEqual([[], expect.stringMatching(/直播还在进行.*继续直播/)])
  for (let nth = 1; nth <= 11; nth++) show!.lines.push({ id: `missed ${nth}`, memberId: 201, text: `第${nth}句。`, at: 0 })
  app.mood('normal')
  await app.wait(12_000)
  expect([app.text(), await group.say('还在吗')]).toEqual([expect.stringContaining('后自动结束'), expect.any(String)])
  await app.tap('继续直播')
  await app.wait(130_000)
  expect([app.text().includes('关闭直播'), roomOf(2)!.show]).toEqual([true, show])
  expect(app.all('footer .badge'), 'an application of long ago').toEqual([])
  // The latest page of what was said, in its order.
  expect(app.text().match(/听得到|还在吗|第\d+句/g)?.[0]).toBe('第2句')
  group.tell(encode.gift(1, 1))
  await app.wait()
  expect(app.all('.banner')).toHaveLength(1)
  await app.tap('更多')
  expect(['镜像', '静音'].map(name => app.find(name).getAttribute('aria-pressed'))).toEqual(['true', 'true'])
})

test.for([{ price: 990 }, { password: '654321' }])(
  'a live for some alone goes on after a lost line with %j, and its anchor reads that viewers may link',
  async terms => {
    const app = await setUp()
    const [at, kinds] = [daysAgo(-0.01), { roomtype: 0, roomtypegroup: 0 }]
    roomOf(2)!.appointments.push({ id: 1, kind: 'interactive', title: '督导之夜', at, groups: ['2'], ...kinds, ...terms })
    await app.tap('开始视频直播')
    await app.wait(GATES_OPEN)
    const { access } = roomOf(2)!
    for (const control of ['观众连麦', '设置', '观众连麦功能']) await app.tap(control)
    app.mood('offline')
    app.cutSockets()
    await app.wait(9000)
    app.mood('normal')
    await app.wait(12_000)
    await app.tap('继续直播')
    await app.wait(4000)
    await app.tap('观众连麦')
    expect(roomOf(2)!.access).toEqual(access)
    expect([groupById(roomId).fields.LianmaiChecked, app.text()]).toEqual(['true', expect.stringContaining('暂无观众')])
  },
)

test('where only sound and picture are lost, the show waits for its anchor, too, and ends as one that was cut off', async () => {
  const app = await onAir()
  const { group } = await viewerOf(2, 201)
  const { show } = roomOf(2)!
  await app.tap('点赞')
  const { rtcSocket } = settings
  settings.rtcSocket = '/nowhere'
  onTestFinished(() => void (settings.rtcSocket = rtcSocket))
  app.cutSockets()
  await app.wait(9000)
  expect([app.toast(), app.text(), roomOf(2)!.show]).toEqual(['当前无法连接网络', expect.stringContaining('直播还在进行'), show])
  expect(await group.say('还在吗')).toEqual(expect.any(String))
  await app.wait(121_000)
  expect([roomOf(2)!.show, show!.cutOff, app.text()]).toEqual([undefined, true, expect.stringContaining('直播已结束。再次开播')])
  await app.tap('确定')

  // The next one doesn't begin with its likes.
  settings.rtcSocket = rtcSocket
  await app.tap('开始视频直播')
  await app.wait(4000)
  expect([roomOf(2)!.show?.kind, groupById(roomId).fields.LiveRoomLikes]).toEqual(['interactive', '0'])
})

test('a show that the platform takes down ends for its anchor too', async () => {
  const app = await onAir()
  const about = { type: 4, object_id: roomOf(2)!.show!.id }
  await ask(1, fileComplaint, { ...about, title: '造谣传谣', info: '一直在造谣', thumb: '' })
  decide('complaint', complaints()[0]!.id)
  await app.wait(300)
  expect([app.toast(), app.routes(), webRtc.devices()]).toEqual(['直播已结束', [BELOW], []])
})

test('the anchor sees applicants as a badge, and mutes and sends off a guest from the seat', async () => {
  const app = await onAir()
  const { guest } = await viewerOf(2, 201)
  const name = memberById(201)!.nickname
  await app.wait(GATES_OPEN)
  guest.apply()
  await app.wait()
  expect(app.all('footer .badge').map(badge => badge.textContent)).toEqual(['1'])

  await app.tap('观众连麦')
  await app.tap('接受')
  await app.tap(name)
  await app.tap('静音')
  expect([app.toast(), guest.mutedByAnchor, app.all('footer .badge')]).toEqual(['静音成功', true, []])
  await app.tap(name)
  await app.tap('断开连线')
  expect([guest.state, app.all('.guests button')]).toEqual(['idle', []])
})

test('a viewer watches, becomes a guest, and leaves with one exit record and no device open', async () => {
  const { app, anchor } = await viewer()
  for (const text of ['连麦', '确定']) await app.tap(text)
  anchor.host.accept('1')
  await app.wait()
  expect([app.toast(), pictures(app)]).toEqual(['主播已接受', 2])

  await app.tap(memberById(1)!.nickname)
  await app.tap('关闭摄像头')
  expect(anchor.stage.guests).toMatchObject([{ userId: '1', camera: false, sound: true }])

  await app.back()
  expect([app.routes(), app.requests('exitRoomUserRecord').length, anchor.stage.guests]).toEqual([[BELOW], 1, []])
  expect(webRtc.devices()).toHaveLength(2)
})

test('a guest whose page is covered is off the air, and comes back as a viewer', async () => {
  const { app, anchor } = await viewer()
  for (const text of ['连麦', '确定']) await app.tap(text)
  anchor.host.accept('1')
  await app.wait()
  await app.hide()
  expect([anchor.stage.guests, webRtc.devices().length]).toEqual([[], 2])
  await app.hide(false)
  expect([app.all('.guests button'), pictures(app)]).toEqual([[], 1])
})

test("the grid stays when the anchor's picture returns, and a cell's sound button is for this viewer alone", async () => {
  const { app, anchor } = await viewer()
  const other = await anchorOnAir(3)
  anchor.coHosting.invite(other.asCandidate)
  await app.wait()
  expect(app.text()).not.toContain('连线聊天')
  other.coHosting.accept()
  await app.wait()
  for (const off of [true, false]) {
    anchor.stage.media.mute('camera', off)
    await app.wait()
    expect([app.all('.cell').length, pictures(app)]).toEqual([2, off ? 1 : 2])
  }
  await app.tap(memberById(3)!.nickname)
  expect([app.all('[aria-label=已静音]').length, anchor.stage.isSilenced('3')]).toEqual([1, false])

  other.coHosting.end()
  await app.wait()
  expect([app.all('.cell').length, pictures(app)]).toEqual([1, 1])
})

test('when the anchor leaves, the end page takes the place of the room, and no list shows it as live', async () => {
  const { app, anchor } = await viewer()
  const told = vi.fn()
  onTestFinished(events.on('room_update', told))
  await app.tap('连麦')
  expect(app.text()).toContain('确定申请连麦吗')
  closeShow(roomOf(2)!)
  anchor.group.leave({ dismiss: true })
  await app.wait()
  expect([app.routes(), app.requests('exitRoomUserRecord')]).toEqual([[BELOW, ENDED], []])
  expect(told).toHaveBeenCalledExactlyOnceWith({ roomId, online_in: ROOM_ENDED })
  expect(app.text()).toContain(memberById(2)!.nickname)
  expect(app.text()).not.toContain('连麦')
})

test.for([
  [false, ENDED, 0],
  [true, ROOM, 1],
] as const)('whom the anchor blocks watches no more, unless they have paid: %s', async ([paid, route, seen]) => {
  const { app } = await viewer()
  roomOf(2)!.show!.visits.get(1)!.paid = paid
  await ask(2, block, { to_member_id: 1 })
  await app.wait()
  expect([app.route(), pictures(app)]).toEqual([route, seen])
})

test.for(['normal', 'offline'] as const)('who misses the anchor for a moment stays, also while the server is %s', async reply => {
  const { app, anchor } = await viewer()
  app.reply('getMemberLiveInfo', reply)
  anchor.stage.stepDown()
  await app.wait(7000)
  expect([app.route(), app.text().includes('主播暂时离开，马上回来')]).toEqual([ROOM, true])
  await anchor.stage.enter('anchor')
  await app.wait()
  expect([pictures(app), app.text().includes('主播暂时离开')]).toEqual([1, false])
})

test('a viewer who comes back to a room that is gone reads that it is over', async () => {
  const { app, anchor } = await viewer()
  await app.hide()
  dismiss('2', anchor.group.id)
  await app.hide(false)
  await app.wait(800)
  expect([app.toast(), app.routes(), app.requests('goHoure').length]).toEqual(['直播已结束', [BELOW, ENDED], 2])
})

test.for([2, 3])('an anchor who follows a link to their own show as member %i does not put it off the air', async member_id => {
  const { app, anchor } = await viewer({ as: COUNSELLOR, member_id })
  expect(app.text()).toContain('不能观看自己的直播')
  await app.back()
  expect([anchor.stage.state, groupById(roomId).members.has('2')]).toEqual(['inside', true])
})

test('there is no picture before the right password', async () => {
  const { app } = await viewer({ access: { password: '654321' } })
  await typeCode(app, '000000')
  expect([app.toast(), webRtc.pairs()]).toEqual(['观看密码错误', 0])
  await typeCode(app, '654321')
  expect([app.all('[role=dialog]'), pictures(app)]).toEqual([[], 1])
})

test('a paid room gives picture and bar for its price, once', async () => {
  const { app } = await viewer({ access: { coins: 10 } })
  const { coins } = memberById(1)!
  expect([webRtc.pairs(), app.all('[aria-label=连麦]')]).toEqual([0, []])
  // Somebody looks at their coins first.
  await app.open(BELOW)
  await app.back()
  await app.tap('立即支付')
  await typeCode(app, '000000')
  expect(webRtc.pairs()).toBe(0)
  await typeCode(app, PIN)
  expect(app.requests('payTrtcLive')[1]!.fields.pay_password).toBe(md5(PIN))
  await app.wait(500)
  expect([app.toast(), pictures(app), app.all('[aria-label=连麦]').length]).toEqual(['支付成功', 1, 1])
  expect(coins - memberById(1)!.coins).toBe(1000)
  const exits = app.requests('exitRoomUserRecord').length
  await app.back()
  expect(app.requests('exitRoomUserRecord')).toHaveLength(exits + 1)
})

test('who stands at the door while a show begins at another price reads it before the PIN', async () => {
  const { app } = await viewer({ access: { coins: 10 } })
  roomOf(2)!.access.coins = 30
  await app.tap('立即支付')
  await app.wait()
  expect([app.toast(), app.text()]).toEqual([
    '价格已更新，请再次确认',
    expect.stringMatching(/支付30Quarni币(?!.*请输入支付密码)/),
  ])
  await app.tap('立即支付')
  expect(app.text()).toContain('请输入支付密码')
})

test('who has no PIN is shown the way to one, and never asked for it', async () => {
  const { app } = await viewer({ as: NEWCOMER, access: { coins: 10 } })
  await app.tap('立即支付')
  expect(app.text()).not.toContain('请输入支付密码')
  await app.tap('确定')
  expect([app.route(), app.query()]).toEqual(['/pages/min/set/payPassword', {}])
})

test.for([
  [{ code: 5, msg: '你不能进入' }, '你不能进入', []],
  [{ code: 0, msg: '直播已关闭' }, '错误：直播已关闭', [[{ roomId, online_in: 369369 }]]],
] as const)('the entry answer %j leads back', async ([inToRoomUserRecord, words, updates]) => {
  const app = await startApp(BELOW, {}, { as: CLIENT, replies: { inToRoomUserRecord } })
  await anchorOnAir(2)
  const told = vi.fn()
  onTestFinished(events.on('room_update', told))
  await app.open(ROOM, { type: 2, roomId, member_id: 2 })
  await app.wait(600)
  expect([app.toast(), app.routes(), told.mock.calls, webRtc.pairs()]).toEqual([words, [BELOW], updates, 0])
})

test('the web page shows a visitor the running show, inside WeChat with the way into the app', async () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  onTestFinished(() => agent.mockRestore())
  const app = await startApp(WEB_PAGE, { member_id: 2 })
  expect([app.routes(), app.query()]).toEqual([[ENDED], { type: '3' }])

  await anchorOnAir(2)
  await app.open(WEB_PAGE, { member_id: 2 })
  expect(app.text()).toContain('直播标题：把心里的话说完')
  expect(app.all('#launch-btn')[0]!.getAttribute('extinfo')).toBe(`#${ROOM}?type=2&roomId=${roomId}&member_id=2`)
})
