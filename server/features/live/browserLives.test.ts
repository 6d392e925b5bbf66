/** Lives that an anchor runs from a browser, each in a room of its own. */
import { PayType } from '@/features/money/payment/payTypes'
import { letIn, roomByNumber } from '@server/world/live/lives'
import { orderTicket } from '@server/world/orders/seats'
import { type Order, settle } from '@server/world/orders/orders'
import { memberById } from '@server/world/account/members'
import { scheduledLive } from '@server/world/live/appointments'
import { daysAgo } from '@server/world/state'
import { showPart } from '@test/app'
import { ask } from '@test/asking'
import { group, peer } from '@test/peers'
import { participant } from '@test/talking'
import { expect, test } from 'vitest'
import { liveList } from '@/features/kit/liveEntry/api'
import { browserLiveState, enterInteractiveRoom } from '@/features/live/entry/api'
import { encode, LinkMicRole } from '@/features/live/group/protocol'
import { ownPreviews } from '@/features/live/previews/api'
import { pastLives, runningLive } from '@/features/live/roomNews/api'
import { beginOrScheduleShow, closeInteractiveShow, sendToRoom, slideFiles } from '@/features/live/show/api'
import { browserRoomLines, keepLine, muteRoom } from '@/features/live/talk/api'

const [ANCHOR, CLIENT, OTHER] = [3, 1, 2]
const FREE = { GroupId: '60010007', appointment_id: 9707 }
const PAID = { GroupId: '60010008', appointment_id: 9708 }

const begin = (live = FREE) => ask(ANCHOR, beginOrScheduleShow, { ...live, state: 1 })
const end = () => ask(ANCHOR, closeInteractiveShow, { roomnumber: FREE.GroupId })
const enter = (by: number, { appointment_id } = FREE) => ask(by, enterInteractiveRoom, { groupid: 0, appointment_id })

test("all that tells of a live follows its begin and its end, and leaves the anchor's phone room alone", async () => {
  await showPart(() => null)
  async function told() {
    const state = await ask(CLIENT, browserLiveState, { group_id: FREE.GroupId })
    const rows = (await ask(CLIENT, liveList, { type: 1 })).data ?? []
    const anchor = (await ask(CLIENT, runningLive, { member_id: ANCHOR })).data
    return [state.data, rows.some(({ groupid }) => groupid === FREE.GroupId), anchor?.is_live, anchor?.type]
  }
  expect(await told()).toEqual([2, false, 1, 2])
  const { record_id } = await begin()
  expect(await told()).toEqual([1, true, 2, 3])
  expect(await begin()).toMatchObject({ code: 3, record_id })
  // As if it had begun hours ago: only then it counts as having taken place.
  const { appointment } = scheduledLive(FREE.appointment_id)!
  appointment.at = roomByNumber(FREE.GroupId)!.show!.begunAt = daysAgo(0.1)
  await end()
  expect(await told()).toEqual([3, false, 1, 2])
  const past = (await ask(CLIENT, pastLives, { member_id: ANCHOR })).data ?? []
  expect(past[0]).toMatchObject({ log_id: record_id, title: '催眠师公开课' })
  expect(Number((await begin()).record_id)).toBeGreaterThan(Number(record_id))
})

test('the console hears of its own lives alone, a free one first', async () => {
  await showPart(() => null)
  const known = async (by: number) => (await ask(by, ownPreviews, { livetype: 2 })).data?.map(live => live.roomnumber)
  expect([await known(ANCHOR), await known(OTHER)]).toEqual([[FREE.GroupId, PAID.GroupId], []])
})

test('a paid live opens, with its slides, only to who has bought it', async () => {
  await showPart(() => null)
  await begin(PAID)
  const watch = async () => [(await enter(CLIENT, PAID)).code, (await ask(CLIENT, slideFiles, { ...PAID, status: 3 })).code]
  expect(await watch()).toEqual([66, 0])
  const { appointment: live } = scheduledLive(PAID.appointment_id)!
  // As if the anchor were sending: else no tickets are sold.
  live.show!.deserted = undefined
  settle(orderTicket({ live, anchorId: ANCHOR }, memberById(CLIENT)!) as Order, PayType.wechat)
  expect(await watch()).toEqual([1, 1])

  // It began days early and ends at once, so it is still to come.
  await ask(ANCHOR, closeInteractiveShow, { roomnumber: PAID.GroupId })
  expect((await ask(CLIENT, browserLiveState, { group_id: PAID.GroupId })).data).toBe(2)
  await begin(PAID)
  expect(await watch()).toEqual([1, 1])
})

test('a viewer sends only once the anchor has agreed', async () => {
  const app = await showPart(() => null)
  await begin()
  const anchor = await peer(String(ANCHOR))
  await anchor.groups.create({ groupID: FREE.GroupId, name: '公开课', live: true })
  const [host, guest] = [participant(String(ANCHOR), 'live'), participant(String(CLIENT), 'live')]
  letIn(roomByNumber(FREE.GroupId)!, CLIENT)
  await host.join(FREE.GroupId)
  await guest.join(FREE.GroupId, 'audience')
  guest.setRole('anchor')
  await app.wait()
  expect(host.heard).toEqual([])
  await anchor.send(anchor.custom(group(FREE.GroupId), encode.signal(LinkMicRole.accept, String(CLIENT))))
  guest.setRole('anchor')
  await app.wait()
  expect(host.heard).toEqual([`${CLIENT} entered`])
})

test('the history keeps each mute-all once, and only if it is so', async () => {
  await showPart(() => null)
  const anchor = await peer(String(ANCHOR))
  await anchor.groups.create({ groupID: FREE.GroupId, name: '公开课', live: true })
  const [on, off] = ['本群已开启群成员禁言', '本群已关闭群成员禁言']
  const report = (by: number, content: string) =>
    ask(by, keepLine, { mode: 1, GroupId: FREE.GroupId, member_id: by, msgid: '0', content, type_type: 'system' })
  await report(CLIENT, on)
  expect((await ask(CLIENT, muteRoom, { group_id: FREE.GroupId, MuteAllMember: 'On' })).code).toBe(0)
  await ask(ANCHOR, muteRoom, { group_id: FREE.GroupId, MuteAllMember: 'On' })
  for (const by of [ANCHOR, CLIENT, OTHER]) await report(by, on)
  await report(CLIENT, off)
  const { data } = await ask(CLIENT, browserRoomLines, { GroupId: FREE.GroupId, page: 1, num: 20 })
  expect(data?.map(({ content, type }) => [content, type])).toEqual([[on, 'system']])
})

test('the anchor alone puts slides and goods into the room, and nothing else', async () => {
  await showPart(() => null)
  const present = async (by: number, data: string) => (await ask(by, sendToRoom, { roomnumber: FREE.GroupId, data })).code
  const slide = encode.slide('nextppt', 0, 1)
  expect([await present(ANCHOR, slide), await present(CLIENT, slide), await present(ANCHOR, '{"type":"close"}')]).toEqual([
    1, 0, 0,
  ])
})
