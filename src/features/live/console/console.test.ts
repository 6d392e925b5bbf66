import { tell } from '@server/messaging/accounts'
import { openConsultationRoom } from '@server/messaging/groups'
import { memberById } from '@server/world/account/members'
import { scheduledLive } from '@server/world/live/appointments'
import { letIn, roomByNumber, roomOf } from '@server/world/live/lives'
import { type Order, settle } from '@server/world/orders/orders'
import { orderTicket } from '@server/world/orders/seats'
import { daysAgo } from '@server/world/state'
import { ANCHOR, type App, CLIENT, startApp } from '@test/app'
import { ask } from '@test/asking'
import { atDesk, chooseLive, CONSOLE, CONSOLE_ROOM, ELSEWHERE, onAir, PLAIN_CONSOLE, signInAtDesk } from '@test/desk'
import { unheard } from '@test/network'
import { groupOf } from '@test/live'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { expect, test } from 'vitest'
import { currentMember } from '@/core/session'
import { encode, LinkMicRole } from '@/features/live/group/protocol'
import { WEB_VIEWER } from '@/features/live/room/hosts'
import { closeInteractiveShow } from '@/features/live/show/api'
import { PayType } from '@/features/money/payment/payTypes'
import { im } from '@/platform/im'
import { pages } from '@/platform/pages'
import { storage, tabStorage } from '@/platform/storage'
import { volumeBars } from './volumeBars'

const show = () => roomByNumber(CONSOLE_ROOM)!.show
const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)

test('nobody gets to the desk without a login and a chosen live; both last as long as the tab', async () => {
  const app = await startApp(CONSOLE)
  for (const [mobile, password, told] of [
    ['1', '', '手机号输入错误'],
    ['13800000003', ' ', '请输入密码'],
    ['13800000003', 'wrong', '手机号或密码错误'],
  ] as const) {
    await app.type('请输入手机号', mobile)
    await app.type('请输入密码', password)
    await app.tap('登录')
    expect(app.toast()).toBe(told)
  }
  await signInAtDesk(app)
  expect(sent(app, 'getAppointmentInfo')).toMatchObject([{ livetype: '2' }])
  await app.tap('立即开始直播')
  expect([app.toast(), app.text().includes('退出登录')]).toEqual(['请选择直播预约', false])
  await app.tap('关闭')
  expect([storage.get('access_token'), tabStorage.get('access_token')]).toEqual(['', undefined])
})

test('a console without a login of its own asks for one, and leaves the one that the app has', async () => {
  const app = await startApp(CONSOLE, {}, { as: CLIENT })
  expect([app.find('登录').tagName, currentMember()?.id, storage.get('ishasLogin'), im.userId]).toEqual(['BUTTON', 1, '1', '1'])
})

test('the console keeps its own messaging login, and hands it back', async () => {
  const app = await atDesk()
  expect([storage.get('ishasLogin'), app.text()]).toEqual(['2', expect.stringContaining('催眠师公开课')])
  pages.relaunch(ELSEWHERE)
  await app.wait()
  expect([storage.get('ishasLogin'), webRtc.devices()]).toEqual(['1', []])
})

test("a console that was closed with its tab leaves the app's chat usable", async () => {
  await startApp('/pages/min/index', {}, { as: ANCHOR, stored: { ishasLogin: '2' } })
  expect([storage.get('ishasLogin'), im.userId]).toEqual(['1', '3'])
})

test.for([
  [{ code: 0, msg: '直播间已被封禁' }, '直播间已被封禁'],
  ['offline', '网络连接失败'],
] as const)('when the begin is answered by %j, nothing goes out and the anchor reads why', async ([setRoomBeginToShow, why]) => {
  const app = await atDesk({ replies: { setRoomBeginToShow } })
  await app.type('请输入内容', '马上开始')
  for (const control of ['发送', '开始直播', '确定']) await app.tap(control)
  expect([app.toast(), show(), app.find('开始直播').tagName]).toEqual([why, undefined, 'BUTTON'])
  expect(app.text()).toContain('马上开始')
  const viewer = participant('1', 'live')
  letIn(Object.assign(roomByNumber(CONSOLE_ROOM)!, { show: { visits: new Map(), ticketHolders: new Set() } }), 1)
  await viewer.join(CONSOLE_ROOM, 'audience')
  await app.wait()
  expect([viewer.heard, webRtc.flows('video')]).toEqual([[], 0])
  roomByNumber(CONSOLE_ROOM)!.show = undefined
})

test('sound goes out exactly while the live runs and the microphone is on', async () => {
  const app = await atDesk()
  const viewer = participant('1', 'live')
  await app.tap('麦克风')
  expect(app.toast()).toBe('静音成功')
  await app.tap('开始直播')
  await app.tap('确定')
  letIn(roomByNumber(CONSOLE_ROOM)!, 1)
  await viewer.join(CONSOLE_ROOM, 'audience')
  await app.wait()
  const heard = () => [webRtc.flows('audio'), webRtc.flows('video')]
  expect([viewer.heard, heard()]).toEqual([['3 entered'], [0, 1]])

  await app.type('麦克风音量 80', '30')
  await app.tap('刷新')
  await app.tap('设置')
  await app.tap('可以看到')
  await app.tap('可以看到')
  await app.tap('检测完成')
  expect(heard()).toEqual([0, 1])
  await app.tap('麦克风')
  await app.tap('摄像头')
  expect([app.toast(), heard()]).toEqual(['摄像头已关闭', [1, 0]])
})

test('a live goes on without the camera, which can be taken again', async () => {
  const app = await onAir()
  phone.permissions.camera = 'refused'
  webRtc.take('video')
  await app.wait()
  expect([webRtc.devices(), app.text().includes('请检查是否打开摄像头权限')]).toEqual([['audio'], false])
  phone.permissions.camera = 'granted'
  await app.tap('重试')
  expect(webRtc.devices()).toEqual(['audio', 'video'])
})

test('the room is left only once the server has ended the live, which can then begin anew', async () => {
  const app = await onAir({ replies: { setRoomCloseToShow: 'refused' } })
  const first = show()!.id
  await app.tap('关闭直播')
  await app.tap('确定')
  expect([app.toast(), show()?.id, webRtc.devices().length]).toEqual(['服务繁忙', first, 2])
  app.reply('setRoomCloseToShow', 'normal')
  await app.tap('确定')
  expect([show(), webRtc.devices(), app.find('退出登录').tagName]).toEqual([undefined, [], 'BUTTON'])
  await app.type('请输入内容', '还有人在吗？')
  for (const control of ['设置', '全体禁言', '发送']) {
    await app.wait(3000)
    await app.tap(control)
    expect(app.toast()).toBe('直播已结束')
  }
  expect(sent(app, 'getServices')).toEqual([])
  await app.tap('重新开播')
  await app.wait(1500)
  await app.tap('关闭')
  await app.tap('开始直播')
  await app.tap('确定')
  expect(show()!.id).toBeGreaterThan(first)
})

test('a live whose end was not answered is over here too', async () => {
  const app = await onAir()
  app.reply('setRoomCloseToShow', unheard(closeInteractiveShow))
  await app.tap('关闭直播')
  await app.tap('确定')
  expect([show(), webRtc.devices(), app.find('退出登录').tagName]).toEqual([undefined, [], 'BUTTON'])
})

test('an anchor whose line goes while they end the live is not shown on air', async () => {
  const app = await onAir()
  app.mood('offline')
  app.reply('setRoomCloseToShow', () => new Promise((_, fail) => setTimeout(fail, 12_000, new TypeError('fetch failed'))))
  await app.tap('关闭直播')
  await app.tap('确定')
  app.cutSockets()
  await app.wait(13_000)
  expect([webRtc.flows('video'), app.text()]).toEqual([0, expect.stringContaining('直播还在进行')])
})

test('a live that its anchor ends on their phone is over here, and not yet to begin', async () => {
  const app = await onAir()
  await ask(3, closeInteractiveShow, { roomnumber: CONSOLE_ROOM, visitors: 0 })
  await app.wait(100)
  expect([app.toast(), app.find('重新开播').tagName, webRtc.devices()]).toEqual(['直播已结束', 'BUTTON', []])
})

test('who leaves the console while live comes back to the same show', async () => {
  const app = await onAir()
  const { id } = show()!
  pages.relaunch(CONSOLE)
  await app.wait(1500)
  expect([webRtc.devices(), show()?.id]).toEqual([['video'], id])
  expect(app.text()).toMatch(/直播还在进行.*后自动结束/)
  await app.tap('继续直播')
  await app.wait(130_000)
  expect([app.text().includes('关闭直播'), show()?.id]).toEqual([true, id])
})

test('another tab that takes the live over frees the devices here, and it can be taken back', async () => {
  const app = await onAir()
  const { id } = show()!
  const other = participant('3', 'live')
  await other.join(CONSOLE_ROOM)
  await app.wait(700)
  expect([app.toast(), webRtc.devices(), show()?.id]).toEqual(['你在别的地方已登录', ['audio'], id])
  expect(app.text()).toContain('继续后由这个页面播出')
  await app.tap('继续直播')
  expect([other.heard, app.text().includes('关闭直播'), show()?.id]).toEqual([['kickedOut'], true, id])
})

test('a room that belongs to somebody else ends the login', async () => {
  const app = await startApp(CONSOLE, {}, { world: () => openConsultationRoom(CONSOLE_ROOM, '别人的', () => false) })
  await signInAtDesk(app)
  await chooseLive(app)
  expect([app.find('登录').tagName, storage.get('access_token')]).toEqual(['BUTTON', ''])
})

test('a login elsewhere takes the anchor off the air, who comes back to the same live', async () => {
  const app = await onAir()
  const { id } = show()!
  tell('3', () => ({ news: 'kickedOut' }))
  await app.wait()
  expect([app.toast(), webRtc.devices(), storage.get('access_token')]).toEqual(['您的账号在其他设备登录', [], ''])
  await signInAtDesk(app)
  await chooseLive(app)
  await app.tap('继续直播')
  expect([app.text().includes('关闭直播'), show()?.id]).toEqual([true, id])
})

test('a live whose anchor came back too late is offered again, and lets in who has paid', async () => {
  const app = await onAir()
  const live = scheduledLive(roomByNumber(CONSOLE_ROOM)!.liveId)!.appointment
  show()!.begunAt = live.at = daysAgo(0.1)
  settle(orderTicket({ live, anchorId: 3 }, memberById(1)!, 990) as Order, PayType.wechat)
  pages.relaunch(ELSEWHERE)
  await app.wait(130_000)
  expect(show()).toBeUndefined()
  await app.open(CONSOLE)
  await app.wait(1500)
  await app.tap('关闭')
  await app.tap('开始直播')
  await app.tap('确定')
  expect(show()!.ticketHolders).toEqual(new Set([1]))
})

test('after a failed line the console goes on with the live, as soon as the server is heard', async () => {
  const app = await onAir()
  const { id } = show()!
  app.mood('offline')
  app.cutSockets()
  await app.wait(20_000)
  expect(app.text()).toMatch(/直播还在进行.*等您继续直播/s)
  app.mood('normal')
  await app.wait(15_000)
  expect(app.text()).toContain('后自动结束')
  await app.tap('继续直播')
  expect([app.text().includes('关闭直播'), show()?.id]).toEqual([true, id])
})

test('who applies while the anchor comes back to the console still waits there', async () => {
  const app = await onAir()
  pages.relaunch(CONSOLE)
  await app.wait(3000)
  const room = roomByNumber(CONSOLE_ROOM)!
  const group = await groupOf(201, 3, WEB_VIEWER, room)
  letIn(room, 201)
  await group.join()
  group.tell(encode.signal(LinkMicRole.apply, group.myId))
  await app.wait(1500)
  const waiting = () => app.all('[role=tab] .badge').map(badge => badge.textContent)
  expect(waiting()).toEqual(['1'])
  await app.tap('继续直播')
  expect(waiting()).toEqual(['1'])
})

test('who has announced lives only for the phone reads so', async () => {
  const world = () => void (roomOf(3)!.appointments = roomOf(3)!.appointments.filter(({ roomNumber }) => !roomNumber))
  const app = await startApp(CONSOLE, {}, { world })
  await signInAtDesk(app)
  expect(app.text()).toContain('您预告的直播只能在手机上开播')
})

test('the earlier console goes on air too, and ends for good', async () => {
  const app = await atDesk({}, PLAIN_CONSOLE)
  await app.tap('音频')
  expect(app.text() + app.all('.popup').map(box => box.textContent)).toContain('本地播放')
  await app.tap('最小化')
  await app.tap('开始直播')
  await app.tap('确定')
  await app.tap('关闭直播')
  await app.tap('确定')
  expect([show(), (app.find('已结束') as HTMLButtonElement).disabled]).toEqual([undefined, true])
})

test('the earlier console says that its room was there before', async () => {
  const app = await atDesk({}, PLAIN_CONSOLE)
  expect(app.toast()).not.toBe('已使用')
  pages.relaunch(PLAIN_CONSOLE)
  await app.wait(1000)
  expect(app.toast()).toBe('已使用')
})

test.for([
  [0, 4, 26],
  [67, 14, 48],
  [100, 14, 48],
] as const)('a volume of %i turns %i bars green, %i px high', ([volume, count, height]) => {
  const green = volumeBars(volume).filter(({ colour }) => colour.startsWith('hsl'))
  expect([green.length, Math.round(green[0]!.height)]).toEqual([count, height])
})
