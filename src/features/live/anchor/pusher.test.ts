import { sayInGroup } from '@server/messaging/chats'
import { records } from '@server/messaging/records'
import { isStreamActive } from '@server/world/calls/meetings'
import { type Appointment, beginShow, letIn, roomByNumber, roomOf } from '@server/world/live/lives'
import { ANCHOR, type App, CLIENT, NOW, type Start, startApp } from '@test/app'
import { ask } from '@test/asking'
import { nothingScheduled } from '@test/livePages'
import { phone, picture } from '@test/phone'
import { pushing, watching } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { expect, onTestFinished, test } from 'vitest'
import { closePushedShow } from '@/features/live/show/api'
import { pages } from '@/platform/pages'

const BELOW = '/pages/min/index'
const PUSHER = '/pages/live_broadcast/livePusher/livePusher'
const ROOM = 'LiveRoom10000003'
const START = '开始视频直播'

async function setUp(query: object = {}, o: Start = {}) {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: nothingScheduled, ...o })
  await app.open(PUSHER, { type: 2, roomId: ROOM, flowNumber: 'f3', definition: 4, ...query })
  await app.wait(300)
  // A page that goes ends its show, for which it needs the server.
  onTestFinished(() => (pages.switchTab(BELOW), app.wait()))
  return app
}

async function goLive(app: App) {
  await app.tap(START)
  await app.wait(1100)
  return app
}

const tiles = (app: App) => app.all('.setup .tiles button').map(tile => tile.textContent.trim())
const chosen = (app: App) => app.all('[role=radio][aria-checked=true]').map(tile => tile.textContent.trim())
const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)

test.each([
  [{}, '翻转 镜像 美化 商品 介绍 收费 分享 预告 密码'],
  [{ roomtype: 7, roomtypegroup: 1 }, '翻转 镜像 美化 商品 介绍 分享 预告 主题'],
])('opened with %o, the set-up offers its tiles over the camera, and neither listens nor sends', async (query, names) => {
  const app = await setUp(query)
  expect([tiles(app).join(' '), app.all('video').length, isStreamActive(ROOM)]).toEqual([names, 1, false])
  expect(webRtc.devices()).toEqual(['video'])
  await app.back()
  expect(app.route()).toBe(PUSHER)
  await app.tap('退出')
  expect([app.route(), webRtc.devices(), webRtc.effects()]).toEqual([BELOW, [], []])
})

test('a show goes on air with its title and cover, and ends only on the second word', async () => {
  const app = await setUp({}, {})
  await app.type('请输入直播间标题', ' ')
  await app.tap(START)
  expect(app.toast()).toBe('请输入直播标题')
  await app.type('请输入直播间标题', '一二三四五六七八九十')
  expect(app.toast()).toBe('标题不能超过10位')
  phone.willChoose(picture())
  await app.tap('更换封面')
  await app.wait(1100)
  await goLive(app)
  expect(sent(app, 'getLiveAddress')).toMatchObject([{ type: '2', roomnumber: ROOM, flowNumber: 'f3' }])
  expect(sent(app, 'roomEdit')).toMatchObject([{ roomtitle: '一二三四五六七八九十', roombg: expect.stringContaining('/files/') }])
  expect([isStreamActive(ROOM), roomOf(3)!.show?.kind, tiles(app)]).toEqual([true, 'pushed', []])

  await app.tap('退出')
  await app.tap('等等他们')
  expect(isStreamActive(ROOM)).toBe(true)
  await app.tap('退出')
  await app.tap('结束直播')
  expect([app.route(), roomOf(3)!.show, isStreamActive(ROOM)]).toEqual([BELOW, undefined, false])
  const asked = app.requests('/Lives/LiveRecord/end_to_show').length
  await app.wait(30_000)
  expect([webRtc.devices(), webRtc.effects(), app.requests('end_to_show').length]).toEqual([[], [], asked])
})

test.each([
  ['收费', '请输入用户支付的金额', '12', '密码', '请先取消付费', { is_charge: '2', roomprice: '12', password: '' }],
  ['密码', '请输入密码', '246810', '收费', '请先取消密码', { is_charge: '1', roomprice: '', password: '246810' }],
])('a show with %s set cannot have the other as well, nor does it leave it to the next', async (...given) => {
  const [tile, field, digits, other, told, settings] = given
  const app = await setUp()
  await app.tap(tile)
  await app.type(field, digits)
  await app.tap('完成设置')
  await app.tap(other)
  expect([app.toast(), app.text().includes('完成设置')]).toEqual([told, false])
  await goLive(app)
  expect(sent(app, 'roomEdit')).toMatchObject([settings])

  app.mood('offline')
  app.cutSockets()
  await app.wait(9000)
  app.mood('normal')
  await app.wait(130_000)
  expect(roomOf(3)!.show).toBeUndefined()
  await goLive(app)
  expect(roomOf(3)).toMatchObject({ show: { kind: 'pushed' }, access: { coins: 0, password: '' } })
})

const MINUTES = 60
const HOURS = 60 * MINUTES
const announced = (id: number, title: string, inSeconds: number): Appointment => ({
  id,
  title,
  kind: 'pushed',
  at: NOW / 1000 + inSeconds,
  roomtype: 0,
  roomtypegroup: 0,
})

test.for([
  ['at its hour', [announced(7, '早课', 5 * MINUTES)], '', [], '7', '早课'],
  ['a day early', [announced(7, '早课', 26 * HOURS)], '随便聊聊', ['都不是', '早课'], '0', '随便聊聊'],
  ['of two', [announced(7, '早课', 5 * MINUTES), announced(8, '晚课', 9 * HOURS)], '', ['早课', '晚课', '都不是'], '7', '早课'],
] as const)('which announced live it is, %s', async ([, appointments, typed, offered, begun, title]) => {
  const app = await setUp({}, { world: () => (roomOf(3)!.appointments = [...appointments]) })
  if (typed) await app.type('请输入直播间标题', typed)
  await goLive(app)
  expect(app.all('[role=radio]').map(({ textContent }) => textContent.split('预约时间')[0]!.trim())).toEqual(offered)
  if (offered.length) {
    await app.tap('取消')
    expect(isStreamActive(ROOM)).toBe(false)
    await goLive(app)
    await app.tap('确定')
    await app.wait(1100)
  }
  expect(sent(app, 'begin_to_show')).toMatchObject([{ appointment_id: begun }])
  expect(roomOf(3)!.show!.title).toBe(title)
})

test('a free live costs nothing, also where a paid one was chosen first and could not begin', async () => {
  const world = () => {
    roomOf(3)!.appointments = [{ ...announced(7, '早课', 5 * MINUTES), price: 2900 }, announced(8, '晚课', 9 * HOURS)]
    phone.permissions.microphone = 'refused'
  }
  const app = await goLive(await setUp({}, { world }))
  await app.tap('确定')
  await app.wait(1100)
  phone.permissions.microphone = 'granted'
  await app.tap('重试')
  await goLive(app)
  app.all('[role=radio]')[1]!.click()
  await app.tap('确定')
  await app.wait(1100)
  const { show, access } = roomOf(3)!
  expect([show!.title, access.coins]).toEqual(['晚课', 0])
})

test('an introduction that is written before messaging answers stays', async () => {
  const app = await startApp(BELOW, {}, { as: ANCHOR, world: nothingScheduled, replies: { '': 'normal' } })
  app.mood('offline')
  app.cutSockets()
  await app.open(PUSHER, { type: 2, roomId: ROOM, flowNumber: 'f3', definition: 4 })
  await app.wait(300)
  onTestFinished(() => (pages.switchTab(BELOW), app.wait()))
  await app.tap('介绍')
  await app.type('输入直播间介绍...', '今晚说说睡眠')
  await app.tap('保存并修改')
  app.mood('normal')
  await app.wait(10_000)
  await goLive(app)
  expect(sent(app, 'roomEdit')).toMatchObject([{ roomnotice: '今晚说说睡眠' }])
})

test('what the anchor writes while the line is slow stays', async () => {
  const late = () => new Promise<object>(answer => setTimeout(answer, 3000, { code: 1 }))
  const app = await setUp({}, { replies: { getMemberLiveStatus: late } })
  await app.tap('介绍')
  await app.type('输入直播间介绍...', '今晚说说睡眠')
  await app.tap('保存并修改')
  await app.wait(3000)
  app.reply('getMemberLiveStatus', 'normal')
  await goLive(app)
  expect(sent(app, 'roomEdit')).toMatchObject([{ roomnotice: '今晚说说睡眠' }])
})

test.each([
  ['camera', '需要摄像头权限'],
  ['microphone', '需要麦克风权限'],
] as const)('with the %s refused no show begins, until it is allowed', async (device, told) => {
  const world = () => (nothingScheduled(), (phone.permissions[device] = 'refused'))
  const app = await setUp({}, { world })
  await goLive(app)
  expect([app.toast(), app.text().includes(told), isStreamActive(ROOM), roomOf(3)!.show]).toEqual([told, true, false, undefined])
  phone.permissions[device] = 'granted'
  await app.tap('重试')
  expect(app.text()).not.toContain(told)
  await goLive(app)
  expect(isStreamActive(ROOM)).toBe(true)
})

test.each<[string, object, Start, string]>([
  ['no stream number', { flowNumber: undefined }, {}, '直播地址无效'],
  ['a refused address', {}, { replies: { getLiveAddress: { code: 0, msg: '推流已关闭' } } }, '推流已关闭'],
])('with %s the start says why and goes back', async (_, query, o, told) => {
  const app = await goLive(await setUp(query, o))
  expect([app.toast(), app.route(), webRtc.devices(), roomOf(3)!.show]).toEqual([told, BELOW, [], undefined])
})

test("nobody starts a show in another's room", async () => {
  await goLive(await setUp({}, { as: CLIENT }))
  expect([isStreamActive(ROOM), roomOf(3)!.show]).toEqual([false, undefined])
})

test('the push pauses while the app is at the back; when the line is lost, the show and its viewers wait', async () => {
  const app = await goLive(await setUp())
  letIn(roomByNumber(ROOM)!, 1)
  await watching(ROOM, 1)
  const flows = () => [webRtc.flows('video'), webRtc.flows('audio')]
  await app.hide()
  expect(flows()).toEqual([0, 0])
  await app.hide(false)
  expect(flows()).toEqual([1, 1])

  app.mood('offline')
  app.cutSockets()
  await app.wait(500)
  expect(app.toast()).toBe('请检查网络连接是否正常')
  await app.wait(8000)
  expect([app.text(), isStreamActive(ROOM), app.busy()]).toEqual([expect.stringMatching(/直播还在进行.*继续直播/), false, false])
  app.mood('normal')
  await app.wait(12_000)
  const { show } = roomOf(3)!
  expect([show?.kind, records().groups.has(ROOM)]).toEqual(['pushed', true])
  await app.tap('继续直播')
  await app.wait(130_000)
  expect([roomOf(3)!.show, isStreamActive(ROOM)]).toEqual([show, true])
})

test('before the show the camera is on only while the own picture is seen', async () => {
  const app = await setUp()
  await app.hide()
  expect(webRtc.devices()).toEqual([])
  await app.hide(false)
  expect(webRtc.devices()).toEqual(['video'])
})

test('a page whose show has been closed elsewhere says so, and goes', async () => {
  const app = await goLive(await setUp())
  await ask(3, closePushedShow, { GroupId: ROOM })
  await app.wait(100)
  expect([app.toast(), app.route(), webRtc.devices()]).toEqual(['直播已结束', BELOW, []])
})

test('"继续直播" begins no other live once that one is over; one that runs goes on with what was said', async () => {
  const run = () => beginShow(roomOf(3)!, 'pushed')
  const app = await setUp({}, { world: () => (nothingScheduled(), run()) })
  expect(app.text()).toContain('直播还在进行')
  // A running show keeps its terms: the tiles that set them are missing.
  expect(tiles(app).join(' ')).toBe('翻转 镜像 美化 商品 分享 预告')
  await ask(3, closePushedShow, { GroupId: ROOM })
  await app.tap('继续直播')
  const title = app.find('请输入直播间标题') as HTMLInputElement
  expect([app.text(), roomOf(3)!.show, title.value]).toEqual([
    expect.stringContaining('直播已结束。再次开播是新的一场'),
    undefined,
    '陈知远正在直播',
  ])
  await app.tap('确定')
  await app.wait(1100)
  const show = run()
  show.lines.push({ id: 'first', memberId: 1, text: '老师晚上好', at: show.begunAt })
  await app.tap(START)
  sayInGroup('1', ROOM, '您回来了')
  await app.wait(1100)
  expect([roomOf(3)!.show, app.text()]).toEqual([show, expect.stringMatching(/老师晚上好.*您回来了/)])
  expect(sent(app, 'roomEdit')).toEqual([])
})

test('a page whose push another tab has taken over goes, and leaves the show to it', async () => {
  const app = await goLive(await setUp())
  await pushing(ROOM, 3)
  await app.wait(1000)
  expect([app.toast(), app.route(), isStreamActive(ROOM), roomOf(3)!.show?.kind]).toEqual([
    '你在别的地方已登录',
    BELOW,
    true,
    'pushed',
  ])
})

test('the beauty sheet marks what is in effect, keeps it, and opens on its first tab', async () => {
  const app = await setUp()
  await app.tap('美化')
  expect([chosen(app), app.all('output').map(level => level.textContent)]).toEqual([['光滑'], ['9', '9', '6']])
  for (const level of ['美颜级别：', '美白级别：', '红润级别：']) await app.type(level, '0')
  expect(webRtc.effects()).toEqual(['video'])
  await app.tap('清晰度增强')
  expect(webRtc.effects()).toEqual([])

  await app.tap('磨皮')
  await app.tap('滤镜')
  await app.tap('蓝调')
  expect([chosen(app), webRtc.effects()]).toEqual([['蓝调'], ['video']])
  await app.type('滤镜浓度：', '0')
  await app.tap('音效')
  await app.tap('大叔')
  expect([chosen(app), webRtc.effects()]).toEqual([['无', '大叔'], []])

  await app.tapMask()
  await goLive(app)
  await app.tap('美化')
  expect([chosen(app), webRtc.effects()]).toEqual([['磨皮'], ['audio']])
})
