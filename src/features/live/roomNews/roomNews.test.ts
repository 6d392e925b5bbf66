import { beginShow, closeShow, roomOf } from '@server/world/live/lives'
import { ANCHOR, CLIENT, startApp } from '@test/app'
import { anchorOnAir, GATES_OPEN } from '@test/live'
import { typePin } from '@test/paying'
import { expect, test } from 'vitest'
import { routeText } from '@/platform/routes'
import { stack } from '@/platform/stack'

const NEWS = '/pages/live_broadcast/LiveNews/LiveNews'
const PLAYBACK = '/pages/live_broadcast/LiveNews/playback'
const ROOM = { roomId: 'LiveRoom10000003', member_id: 3 }
const [FREE, BY_PASSWORD, PAID] = [0, 1, 2]

test.for([
  [
    1,
    {},
    { anchor: 2, number: 'LiveRoom10000002' },
    '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom?type=2&roomId=LiveRoom10000002&member_id=2',
    '苏静宜',
  ],
  [
    '2',
    { from_member_id: 9 },
    { anchor: 102, number: 'LiveRoom10000102' },
    '/pages/live_broadcast/livePlayer/livePlayer?roomId=LiveRoom10000102&is_live=0&member_id=102&from_member_id=9',
    '顾明川',
  ],
  [
    3,
    {},
    { anchor: 3, number: '60010007' },
    '/pages/live_broadcast/pc_livePlayer/app_beginshow?roomId=60010007&member_id=0&appointment_id=9707&HostID=3&share_id=0&from_member_id=3',
    '陈知远',
  ],
  [1, { is_live: 9 }, { anchor: 2, number: 'LiveRoom10000002' }, undefined, ''],
] as const)('an anchor on air by way %s, for a page opened with %j', async ([type, more, { anchor, number }, route, shown]) => {
  const data = { type, is_live: 2, groupid: number, roomnumber: number, appointment_id: 9707, user_id: anchor }
  const replies = { getMemberLiveStatus: { code: 1, data }, is_Sponsor: { code: 2 } }
  const app = await startApp(NEWS, { roomId: number, member_id: anchor, ...more }, { as: CLIENT, replies })
  if (anchor === 2) await anchorOnAir(2)
  await app.tap('点击进入直播间')
  if (!route) return expect([app.toast(), app.routes()]).toEqual(['你已在直播间', [NEWS]])
  await app.wait(GATES_OPEN)
  expect([routeText(app.route()!, app.query()), app.text()]).toEqual([route, expect.stringContaining(shown)])
})

test('a password opens the recording, and stands in no address', async () => {
  const app = await startApp(NEWS, ROOM, { as: CLIENT })
  await app.tap('查看回放', BY_PASSWORD)
  await app.type('密码', '24681')
  await app.tap('确定')
  expect([app.toast(), app.route()]).toEqual(['请输入观看密码', NEWS])
  await app.type('密码', '000000')
  await app.tap('确定')
  expect(app.text()).toContain('观看密码错误')
  await app.back()
  await app.tap('查看回放', BY_PASSWORD)
  await app.type('密码', '246810')
  await app.tap('确定')
  await app.tap('直播回放 1')
  expect(stack.map(({ query }) => JSON.stringify(query)).join()).not.toMatch(/246810|video/)
  expect(app.all('video')[0]?.getAttribute('src')).toMatch(/^\/sample\/video/)
})

test('a paid recording opens once it is bought', async () => {
  const app = await startApp(NEWS, ROOM, { as: CLIENT })
  await app.tap('查看回放', PAID)
  await app.tap('Quarni币支付')
  await app.tap('立即付款')
  await typePin(app)
  expect([app.toast(), app.text().includes('已支付')]).toEqual(['支付成功', true])
  await app.tap('查看回放', PAID)
  await app.tap('直播回放 1')
  await app.back()
  await app.back()
  expect(app.requests('addOrder')).toHaveLength(1)
})

test('a recording that is not for the member says so', async () => {
  const row = { log_id: 1, title: '内部会议', is_playback: 1, is_look: 0, playback_type: 1 }
  const app = await startApp(NEWS, ROOM, { as: CLIENT, replies: { getHistoryRecord: { code: 1, count: 1, data: [row] } } })
  await app.tap('查看回放')
  expect([app.toast(), app.route()]).toEqual(['您没有权限观看回放', NEWS])
})

test.for([
  ['设置密码', '请输入密码', '', 1],
  ['设置密码', '请输入密码', '135790', 2],
  ['设置价格', '请输入价格', '0', 1],
  ['设置价格', '请输入价格', '9.9', 3],
] as const)('%s with "%s" "%s" sends access %i', async ([button, field, typed, type]) => {
  const app = await startApp(NEWS, ROOM, { as: ANCHOR })
  await app.tap(button, FREE)
  await app.type(field, typed)
  await app.tap('确定')
  expect(app.requests('editPlayback')).toMatchObject([
    { fields: { type: String(type), price: typed, password: typed, log_id: '21' } },
  ])
  expect(app.toast()).toBe('设置成功')
})

test('a paid recording becomes free for everybody only after a question', async () => {
  const app = await startApp(NEWS, ROOM, { as: ANCHOR })
  const clear = async () => {
    await app.tap('设置密码', PAID)
    await app.tap('确定')
  }
  await clear()
  await app.tap('取消')
  expect([app.requests('editPlayback'), app.text()]).toEqual([[], expect.stringContaining('9.90')])
  await clear()
  await app.tap('确定')
  expect([app.toast(), app.text().includes('9.90')]).toEqual(['设置成功', false])
})

test('the way into the room is there while its anchor is on air', async () => {
  const app = await startApp(NEWS, ROOM, { as: CLIENT })
  const offered = async () => {
    await app.pullDown()
    return app.text().includes('点击进入直播间')
  }
  expect(await offered()).toBe(false)
  beginShow(roomOf(3)!, 'pushed')
  expect(await offered()).toBe(true)
  closeShow(roomOf(3)!)
  expect(await offered()).toBe(false)
})

test('a visit to a recording is begun and ended', async () => {
  const app = await startApp(PLAYBACK, { id: 521, type: 2, roomtype: 0 }, { as: CLIENT })
  await app.tap('直播回放 2')
  await app.back()
  const [begun] = app.requests('addQnliveVplayback')
  expect([begun?.fields.item_id, app.requests('editQnliveVplayback').length]).toEqual(['521', 1])
  expect(Number(app.requests('editQnliveVplayback')[0]?.fields.id)).toBeGreaterThan(10_000)
})
