import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import * as entry from '@/features/live/entry/api'
import * as records from '@/features/live/records/api'
import * as api from '@/features/live/roomNews/api'
import { ownPushedRoom } from '@/features/live/portal/api'
import * as show from '@/features/live/show/api'
import { beginShow, type Access, closeShow, endedShows, isLetIn, letIn, roomOf } from '@server/world/live/lives'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, ANCHOR, STRANGER] = [1, 3, 4]
const [FREE, LOCKED, PAID, HIDDEN] = [21, 22, 23, 24]

beforeEach(resetWorld)

const videos = async (memberId: number, item_id: unknown, password = '') =>
  (await ask(memberId, api.playbackVideos, { item_id: item_id as number, password })).data?.length ?? 0

test.for([
  [CLIENT, FREE, '', 2],
  [CLIENT, 521, '', 2],
  [CLIENT, LOCKED, '', 0],
  [CLIENT, LOCKED, '000000', 0],
  [CLIENT, LOCKED, '246810', 1],
  [CLIENT, PAID, '', 0],
  [CLIENT, HIDDEN, '', 0],
  [ANCHOR, LOCKED, '', 1],
  [ANCHOR, HIDDEN, '', 1],
] as const)('member %i gets of %i with "%s" %i videos', async ([member, item, password, count]) => {
  expect(await videos(member, item, password)).toBe(count)
})

test('only the anchor changes a past show and reads who was there; others learn how many', async () => {
  const attempts = await Promise.all([
    ask(CLIENT, api.setPlaybackAccess, { log_id: FREE, type: 3, price: '5' }),
    ask(CLIENT, api.setPlaybackStatus, { log_id: FREE, status: 2 }),
    ask(CLIENT, records.showWinners, { record_id: FREE }),
  ])
  expect(attempts.map(({ code }) => code)).toEqual([0, 0, 0])
  expect(await ask(CLIENT, records.showVisitors, { item_id: 521 })).not.toHaveProperty('data')
  expect(await ask(CLIENT, records.showSignIns, { record_id: FREE })).toMatchObject({ ErrorCode: 0, count: 6, data: [] })
  expect((await ask(ANCHOR, records.showSignIns, { record_id: FREE })).data).toHaveLength(6)
})

test.for<[Partial<Access>, string, number, number]>([
  [{}, '', 1, 1],
  [{ password: '123456' }, '', 0, 0],
  [{ password: '123456' }, '123456', 1, 1],
  [{ coins: 10 }, '', 1, 0],
  [{ groups: ['2'] }, '', 0, 0],
])('the recording of a show with %j asks what the show asked', async ([access, password, viewer, stranger]) => {
  const room = roomOf(ANCHOR)!
  Object.assign(room.access, access)
  beginShow(room, 'pushed')
  Object.assign(letIn(room, CLIENT), access.coins && { paid: true, fen: 1000 })
  closeShow(room)
  const { id } = endedShows()[0]!
  expect([await videos(CLIENT, id, password), await videos(STRANGER, id, password)]).toEqual([viewer, stranger])
})

test('who has paid for a recording keeps it, whatever its anchor sets later', async () => {
  const [past] = endedShows().filter(({ id }) => id === PAID)
  past!.visits.set(CLIENT, { id: 1, cameAt: 0, paid: true })
  const row = async (asker: number) =>
    (await ask(asker, api.pastLives, { member_id: ANCHOR })).data?.find(one => one.log_id === PAID)
  const stays = async () => [await videos(CLIENT, PAID), (await row(CLIENT))?.is_buy, await videos(STRANGER, PAID)]
  await ask(ANCHOR, api.setPlaybackAccess, { log_id: PAID, type: 2, password: '135790' })
  expect(await stays()).toEqual([1, 1, 0])
  await ask(ANCHOR, api.setPlaybackStatus, { log_id: PAID, status: 2 })
  expect([...(await stays()), await row(STRANGER)]).toEqual([1, 1, 0, undefined])
})

test('who left early is not said to have stayed until the end', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-07T20:00') })
  onTestFinished(() => void vi.useRealTimers())
  const room = roomOf(ANCHOR)!
  beginShow(room, 'pushed')
  for (const viewer of [CLIENT, STRANGER]) letIn(room, viewer)
  vi.setSystemTime(new Date('2026-03-07T20:10'))
  await ask(CLIENT, entry.leavePushedRoom, { roomnumber: room.number })
  vi.setSystemTime(new Date('2026-03-07T21:00'))
  closeShow(room)
  const { data } = await ask(ANCHOR, records.showVisitors, { item_id: endedShows()[0]!.recording!.id })
  expect(data?.map(({ leavetime }) => leavetime)).toEqual([expect.stringContaining('20:10'), expect.stringContaining('21:00')])
})

test('a show that nobody sends any more is resumed: its viewers have paid', async () => {
  const room = roomOf(ANCHOR)!
  await ask(ANCHOR, show.beginPushedShow, { GroupId: room.number })
  expect((await ask(ANCHOR, ownPushedRoom, { is_type: 1 })).data?.flowNumber).toBe('flow10000003')
  expect((await ask(CLIENT, entry.enterPushedRoom, { GroupId: room.number })).ErrorCode).toBe(0)
  expect(await ask(102, ownPushedRoom, { is_type: 1 })).toMatchObject({ code: 20, record_id: 102 })
})

test.for([
  ['', 10, true],
  ['20', 20, false],
] as const)('a show that goes on with the price "%s" costs %i', async ([price, costs, letsIn]) => {
  const room = roomOf(ANCHOR)!
  const begin = (price: string) =>
    ask(ANCHOR, show.beginOrScheduleShow, { state: 1, GroupId: room.number, title: '今晚聊聊', cipher: '', identify: '', price })
  await begin('10')
  letIn(room, CLIENT)
  await begin(price)
  expect([room.access.coins, isLetIn(room, CLIENT)]).toEqual([costs, letsIn])
})
