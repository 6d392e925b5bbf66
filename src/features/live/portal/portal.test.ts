import { records } from '@server/messaging/records'
import { isFromBrowser } from '@server/world/live/appointments'
import { beginShow, roomOf } from '@server/world/live/lives'
import { daysAgo } from '@server/world/state'
import { ANCHOR, CLIENT, NO_IDENTITY, startApp, type Start } from '@test/app'
import { expect, test } from 'vitest'
import { events, ROOM_ENDED } from '@/platform/events'
import { routeText } from '@/platform/routes'
import type { LiveStartOption } from './api'

const HOME = '/pages/live_broadcast/index/index'
const OWN = 'LiveRoom10000003'

const titles = (app: Awaited<ReturnType<typeof startApp>>) => app.all('article .title').map(title => title.textContent)

async function begin(option: Partial<LiveStartOption>, o: Start = {}) {
  const room = { roomnumber: OWN, definition: 4, flowNumber: 'f3', roombg: '/c.svg', authentication: 1 }
  const data = { ...room, rukou: [{ name: '开始', roomtype: 7, roomtypegroup: 2, ...option }] }
  const app = await startApp(HOME, {}, { as: ANCHOR, replies: { getRoomInfo: { code: 1, data } }, ...o })
  await app.tap('开播')
  await app.tap('确定')
  return { app, opened: app.routes()[1] && routeText(app.route()!, app.query()) }
}

test.for<[Partial<LiveStartOption>, RegExp?, string?]>([
  [{ value: '1', livetype: '1' }, /livePusher\?roomId=LiveRoom10000003&definition=4&flowNumber=f3&backcloth=%2Fc\.svg$/, '收费'],
  [{ value: 101, livetype: 1 }, /livePusher\?.*flowNumber=f3&roomtype=7&roomtypegroup=2&backcloth/, '主题'],
  [{ value: 0, livetype: 2 }, /trtcLiveRoom\?type=3&roomId=LiveRoom10000003&data=[^&]+$/, '视频连麦直播'],
  [
    { value: 102, livetype: 2 },
    /trtcLiveRoom\?type=3&roomId=LiveRoom10000003&data=[^&]+&roomtype=7&roomtypegroup=2$/,
    '视频连麦直播',
  ],
  [{ value: 5, livetype: 2 }],
])('a start of the kind %j', async ([option, route, shown = '']) => {
  const { app, opened } = await begin(option)
  if (!route) return expect([opened, app.toast()]).toEqual([undefined, '暂不支持该直播方式'])
  await app.wait(1000)
  expect([opened, app.text()]).toEqual([expect.stringMatching(route), expect.stringContaining(shown)])
})

test.for([
  ['pushed', 'livePusher?roomId=LiveRoom10000003&definition=4&flowNumber=flow10000003'],
  ['interactive', 'trtcLiveRoom?type=3&roomId=LiveRoom10000003&data='],
] as const)('a %s show that runs leads back to itself, and ends only on the second word', async ([kind, route]) => {
  const app = await startApp(HOME, {}, { as: ANCHOR, world: () => beginShow(roomOf(3)!, kind) })
  const first = roomOf(3)!.show
  await app.tap('开播')
  await app.tap('结束直播')
  await app.tap('取消')
  expect([roomOf(3)!.show, app.routes()]).toEqual([first, [HOME]])
  await app.wait(1100)
  await app.tap('开播')
  await app.tap('继续直播')
  await app.wait(1000)
  expect(routeText(app.route()!, app.query())).toContain(route)
  expect(app.text()).toMatch(/直播还在进行.*01分59秒.*继续直播/)
  await app.tap('退出')
  await app.wait(1100)
  await app.tap('开播')
  await app.tap('结束直播')
  await app.tap('确定')
  expect([roomOf(3)!.show, app.toast()]).toEqual([undefined, '直播已结束'])
  // By the end of the group the viewers of a pushed show hear that it is over.
  expect(records().groups.has(OWN)).toBe(kind === 'interactive')
  expect(titles(app)).not.toContain('周三晚的催眠放松课')
})

test('where the server names only the room and its record, a pushed show can be ended', async () => {
  const live = { title: '晚安', type: 2, is_live: 2, groupid: OWN, roomnumber: OWN }
  const getRoomInfo = { code: 20, msg: '您有一场直播尚未结束', roomnumber: OWN, record_id: 77 }
  const replies = { getMemberLiveStatus: { code: 1, data: live }, getRoomInfo, normalCloseLive: {} }
  const app = await startApp(HOME, {}, { as: ANCHOR, replies })
  await app.tap('开播')
  expect(app.text()).not.toContain('继续直播')
  await app.tap('结束直播')
  await app.tap('确定')
  expect([app.toast(), app.requests('normalCloseLive')]).toMatchObject([
    '直播已结束',
    [{ fields: { GroupId: OWN, record_id: '77' } }],
  ])
})

test.for([
  [CLIENT, '未认证', HOME],
  [NO_IDENTITY, undefined, '/pages/face/face'],
  [undefined, '未登录', '/pages/login/new_login/login'],
] as const)('%s may not begin a show', async ([as, toast, route]) => {
  const app = await startApp(HOME, {}, { as })
  await app.tap('开播')
  expect(app.toast()).toBe(toast)
  if (as === NO_IDENTITY) await app.tap('确定')
  await app.wait(600)
  expect(app.route()).toBe(route)
})

test('cards take turns between the columns', async () => {
  const rows = Array.from({ length: 11 }, (_, index) => ({ title: String(index + 1), jumptype: 1 }))
  const getLivelist = ({ page = '' }) => ({ code: 1, count: 11, data: page === '1' ? rows.slice(0, 10) : rows.slice(10) })
  const app = await startApp(HOME, {}, { replies: { getLivelist } })
  await app.scrollToEnd()
  expect(titles(app).join()).toBe('1,3,5,7,9,11,2,4,6,8,10')
})

test("a room that isn't on air has the card of its next live, which leads to its news", async () => {
  const app = await startApp(HOME, {}, { as: CLIENT })
  await app.scrollToEnd()
  const seen = titles(app)
  expect([seen.filter(title => title === '睡前十五分钟').length, seen.includes('周三晚的催眠放松课')]).toEqual([1, false])
  await app.tap('睡前十五分钟')
  expect([app.route(), app.query()?.roomId]).toEqual(['/pages/live_broadcast/LiveNews/LiveNews', OWN])
})

test('a live that its anchor runs from a browser, in a room of its own, keeps its card and its price', async () => {
  const world = () => void roomOf(3)!.appointments.splice(0, 4)
  const app = await startApp(HOME, {}, { as: CLIENT, world })
  await app.scrollToEnd()
  expect(app.text()).toMatch(/深度放松工作坊[^房]*¥9.90[^房]*房间号：60010008/)
})

test('a live from a browser that comes first leaves the room the card of its next one on the phone', async () => {
  const world = () => void (roomOf(3)!.appointments.find(isFromBrowser)!.at = daysAgo(-0.01))
  const app = await startApp(HOME, {}, { as: CLIENT, world })
  await app.scrollToEnd()
  await app.tap('睡前十五分钟')
  expect([app.route(), app.query()?.roomId]).toEqual(['/pages/live_broadcast/LiveNews/LiveNews', OWN])
})

test('cards follow what viewers hear in the rooms', async () => {
  const app = await startApp(HOME, {}, { as: CLIENT })
  events.emit('room_update', { roomId: 'LiveRoom10000102', online_in: 57 })
  events.emit('room_update', { roomId: 'LiveRoom10000103', online_in: ROOM_ENDED })
  await app.wait()
  expect([app.text().includes('在线人数 57'), titles(app).includes('好好说话练习课')]).toEqual([true, false])
})

test('the cards are read again when the page is back', async () => {
  const app = await startApp(HOME, {}, { as: CLIENT })
  await app.open('/pages/min/setting/index')
  beginShow(roomOf(2)!, 'interactive')
  await app.back()
  expect(titles(app)).toContain('把心里的话说完')
})

test('a search asks for its words, and a pull-down forgets them', async () => {
  const app = await startApp(HOME, {}, { as: CLIENT })
  await app.type('搜索直播...', '失眠')
  await app.tap('搜索')
  expect(titles(app)).toEqual(['失眠答疑专场'])
  await app.pullDown()
  expect([titles(app).length > 1, (app.find('搜索直播...') as HTMLInputElement).value]).toEqual([true, ''])
})

test('a pinned live stands first for that member only', async () => {
  const app = await startApp(HOME, {}, { as: CLIENT })
  const press = async () => {
    app.find('失眠答疑专场').dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }))
    await app.wait(600)
  }
  const before = titles(app)
  await press()
  await app.tap('置顶直播')
  expect([app.toast(), titles(app), app.all('[aria-label=已置顶]').length]).toEqual(['操作成功', before, 1])
  await app.pullDown()
  expect(titles(app)[0]).toBe('失眠答疑专场')
  await press()
  await app.tap('取消置顶')
  await app.pullDown()
  expect(titles(app)).toEqual(before)
})
