import { beforeEach, expect, test } from 'vitest'
import * as entry from '@/features/live/entry/api'
import * as records from '@/features/live/records/api'
import * as api from '@/features/live/roomNews/api'
import { getRoomInfo } from '@/features/live/portal/api'
import * as show from '@/features/live/show/api'
import { beginShow, type Access, closeShow, endedShows, isLetIn, letIn, roomOf } from '@server/world/live/lives'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, ANCHOR, STRANGER] = [1, 3, 4]
const [FREE, LOCKED, PAID, HIDDEN] = [21, 22, 23, 24]

beforeEach(resetWorld)

const videos = async (memberId: number, item_id: unknown, password = '') =>
  (await ask(memberId, api.getQnliveRecordPlayback, { item_id: item_id as number, password })).data?.length ?? 0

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
    ask(CLIENT, api.editPlayback, { log_id: FREE, type: 3, price: '5' }),
    ask(CLIENT, api.getHistoryRecordStatus, { log_id: FREE, status: 2 }),
    ask(CLIENT, records.getRecordWinList, { record_id: FREE }),
  ])
  expect(attempts.map(({ code }) => code)).toEqual([0, 0, 0])
  expect(await ask(CLIENT, records.getQnliveVisitorList, { item_id: 521 })).not.toHaveProperty('data')
  expect(await ask(CLIENT, records.userSignInList, { record_id: FREE })).toMatchObject({ ErrorCode: 0, count: 6, data: [] })
  expect((await ask(ANCHOR, records.userSignInList, { record_id: FREE })).data).toHaveLength(6)
})

test.for<[Partial<Access>, string, number, number]>([
  [{}, '', 1, 1],
  [{ password: '123456' }, '', 0, 0],
  [{ password: '123456' }, '123456', 1, 1],
  [{ price: 10 }, '', 1, 0],
  [{ groups: ['2'] }, '', 0, 0],
])('the recording of a show with %j asks what the show asked', async ([access, password, viewer, stranger]) => {
  const room = roomOf(ANCHOR)!
  Object.assign(room.access, access)
  beginShow(room, 'pushed')
  Object.assign(letIn(room, CLIENT), access.price && { paid: true, fen: 1000 })
  closeShow(room)
  const { id } = endedShows()[0]!
  expect([await videos(CLIENT, id, password), await videos(STRANGER, id, password)]).toEqual([viewer, stranger])
})

test('a show that nobody sends any more is resumed: its viewers have paid', async () => {
  const room = roomOf(ANCHOR)!
  await ask(ANCHOR, show.beginToShow, { GroupId: room.number })
  expect((await ask(ANCHOR, getRoomInfo, { is_type: 1 })).data?.flowNumber).toBe('flow10000003')
  expect((await ask(CLIENT, entry.inRoom, { GroupId: room.number })).ErrorCode).toBe(0)
  expect(await ask(102, getRoomInfo, { is_type: 1 })).toMatchObject({ code: 20, record_id: 102 })
})

test.for([
  ['', 10, true],
  ['20', 20, false],
] as const)('a show that goes on with the price "%s" costs %i', async ([price, costs, letsIn]) => {
  const room = roomOf(ANCHOR)!
  const begin = (price: string) =>
    ask(ANCHOR, show.setRoomBeginToShow, { state: 1, GroupId: room.number, title: '今晚聊聊', cipher: '', identify: '', price })
  await begin('10')
  letIn(room, CLIENT)
  await begin(price)
  expect([room.access.price, isLetIn(room, CLIENT)]).toEqual([costs, letsIn])
})
