import { roomOf } from '@server/world/live/lives'
import { COUNSELLOR, showPart } from '@test/app'
import { groupOf } from '@test/live'
import { expect, test, vi } from 'vitest'
import { type AnchorHost, INTERACTIVE_ANCHOR, PUSHER } from '@/features/live/room/hosts'
import { Audience } from '@/features/live/talk/audience'
import { Likes } from '@/features/live/talk/likes'
import { PlatformError } from '@/platform/basics'
import { ImCode } from '@/platform/im'
import { Show, type ShowSetup } from './show'

async function counsellorsShow(host: AnchorHost, setup: ShowSetup = {}) {
  const app = await showPart(() => null, { as: COUNSELLOR })
  const group = await groupOf(2, 2, host)
  const transmitter = { isReady: async () => true, send: async () => {}, stopSending: vi.fn() }
  const parts = {
    transmitter,
    likes: new Likes(group, 'anchor', host.likes),
    audience: new Audience(group, 'anchor', host.audience),
  }
  const show = new Show(group, host.show, parts, { title: '今晚聊聊', cover: '/cover.jpg', ...setup })
  return { app, group, show, transmitter }
}

test.for([
  [{}, '1'],
  [{ price: '0' }, '1'],
  [{ price: '12' }, '2'],
  [{ price: '12', password: '123456' }, '3'],
  [{ price: '12', identity: '1,2' }, '4'],
  [{ password: '123456', identity: '1' }, '5'],
] as const)('an interactive show with %j begins with the access type %s', async ([setup, type]) => {
  const { app, show } = await counsellorsShow(INTERACTIVE_ANCHOR, setup)
  await show.goLive()
  expect(app.requests('setRoomBeginToShow').map(({ fields }) => fields.type)).toEqual([type])
})

test('a begin right after a scheduling is sent', async () => {
  const { app, group, show } = await counsellorsShow(INTERACTIVE_ANCHOR)
  expect(await show.schedule({ time: '2026-03-07 10:30', title: '马上见' })).toBe(true)
  expect(app.toast()).toBe('开始前5分钟会提醒你')
  await show.start()
  expect(roomOf(2)!.show).toMatchObject({ id: group.broadcast.recordId, title: '马上见' })
})

test('after a refused profile nothing is sent any more', async () => {
  const { app, group, show, transmitter } = await counsellorsShow(PUSHER)
  vi.spyOn(group, 'open').mockRejectedValueOnce(new PlatformError(ImCode.noRight, ''))
  await show.goLive()
  expect([show.state, app.toast(), transmitter.stopSending.mock.calls.length]).toEqual(['setup', '你没有权限', 1])
})

test('a pushed show is not begun before the server has answered its settings', async () => {
  const { app, show } = await counsellorsShow(PUSHER, { password: '123456' })
  let answer!: (reply: object) => void
  app.reply('roomEdit', () => new Promise(done => (answer = done)))
  void show.goLive()
  await app.wait(3000)
  expect(app.requests('begin_to_show')).toEqual([])
  answer({ code: 1 })
  await app.wait()
  expect(app.requests('begin_to_show')).toHaveLength(1)
})

test.for([
  ['roomEdit', 'refused', { password: '123456' }, 'setup'],
  ['roomEdit', 'offline', { price: '10' }, 'setup'],
  ['roomEdit', 'refused', {}, 'live'],
  ['begin_to_show', 'refused', {}, 'setup'],
  ['begin_to_show', 'offline', {}, 'setup'],
] as const)('when %s is %s, a show with %j is at "%s"', async ([path, reply, setup, state]) => {
  const { app, group, show, transmitter } = await counsellorsShow(PUSHER, setup)
  app.reply(path, reply)
  void show.goLive()
  await app.wait(1100)
  expect(app.toast()).not.toBe('开始直播')
  await app.wait(8000)
  const counts = vi.spyOn(group, 'write')
  await app.wait(4000)
  const signs = [roomOf(2)!.show, !transmitter.stopSending.mock.calls.length, counts.mock.calls.length]
  const isReported = app.requests('end_to_show').length > 0
  expect([show.state, signs.map(Boolean), isReported]).toEqual([state, Array(3).fill(state === 'live'), state === 'live'])
})

test('the counts are written while the show is on air: neither without a line, nor once its page has gone', async () => {
  const { app, group, show } = await counsellorsShow(PUSHER)
  void show.goLive()
  await app.wait(2000)
  const write = vi.spyOn(group, 'write')
  const writes = async () => (write.mockClear(), await app.wait(8000), write.mock.calls.length > 0)
  const written = [await writes()]
  show.interrupted()
  written.push(await writes())
  void show.start()
  await app.wait(2000)
  written.push(await writes())
  app.mood('offline')
  void show.findRunning()
  group.leave()
  written.push(await writes())
  const asked = app.requests('getMemberLiveStatus').length
  await app.wait(8000)
  expect([written, app.requests('getMemberLiveStatus').length]).toEqual([[true, false, true, false], asked])
})
