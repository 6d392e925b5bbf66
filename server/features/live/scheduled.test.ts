import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import * as entry from '@/features/live/entry/api'
import { giveRoomCoupon, makeLiveFree } from '@/features/live/operations/api'
import { block, unblock } from '@/features/kit/people/api'
import { cancelInteractiveShow, cancelPushedShow } from '@/features/live/previews/api'
import * as products from '@/features/live/products/api'
import { pastLives, PlaybackAccess } from '@/features/live/roomNews/api'
import * as api from '@/features/live/scheduled/api'
import * as show from '@/features/live/show/api'
import { claimTicket } from '@/features/live/tickets/api'
import { PayType } from '@/features/money/payment/payTypes'
import { handout } from '@server/samples/media'
import { BLOCKED_BY_YOURSELF } from '@server/world/account/blocks'
import { memberById, PIN } from '@server/world/account/members'
import { expectAnchor } from '@server/world/calls/meetings'
import { keepFile } from '@server/world/files'
import { inboxOf } from '@server/world/chat/notices'
import { setAccess } from '@server/world/live/admission'
import { scheduledLive } from '@server/world/live/appointments'
import { isLetIn, liveProducts, roomByNumber, roomOf, roomOfLive } from '@server/world/live/lives'
import { vouchersOf } from '@server/world/live/vouchers'
import { orderOf, orders, settle } from '@server/world/orders/orders'
import { holdsTicket } from '@server/world/orders/seats'
import { daysAgo, resetWorld, SEEDS_FROM } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, ANCHOR, STRANGER] = [1, 3, 4]
const [PUSHED, INTERACTIVE, MEETING, BROWSER, PAID_BROWSER] = [104, 105, 106, 107, 108].map(nth => SEEDS_FROM.live + nth) as [
  number,
  number,
  number,
  number,
  number,
]
const GroupId = 'LiveRoom10000003'
const live = (id = PUSHED) => scheduledLive(id)!.appointment

beforeEach(resetWorld)

const buy = async (to: typeof products.orderClass, live_id: number) => {
  const { response_data } = await ask(CLIENT, to, { live_id, appointment_id: live_id })
  settle(orderOf(memberById(CLIENT)!, response_data!.sn)!, PayType.coins)
}

test("only the anchor makes pictures of a PDF's pages, and their show has them", async () => {
  const bytes = new Uint8Array(handout(1)).buffer
  const filepath = keepFile('slides.pdf', bytes)
  const attempts = [await ask(CLIENT, api.setCourseware, { filepath, appointment_id: PUSHED })]
  attempts.push(await ask(ANCHOR, api.setCourseware, { filepath: '/etc/passwd', appointment_id: PUSHED }))
  expect(attempts.map(({ code }) => code)).toEqual([0, 0])
  expect((await ask(ANCHOR, api.setCourseware, { filepath, appointment_id: PUSHED })).code).toBe(1)
  expect(live().courseware).toEqual([expect.stringMatching(/^\/files\/.*\.png$/)])

  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  expect((await ask(CLIENT, entry.enterPushedRoom, { GroupId })).imagelist).toEqual(live().courseware)
})

test('what a phone announces names no price until it begins, and then the fee that its anchor has set', async () => {
  live().price = undefined
  const terms = async () => {
    const { data } = await ask(CLIENT, products.scheduledLiveDetail, { appointment_id: PUSHED })
    return [data!.free_type, data!.price]
  }
  const before = await terms()
  setAccess(roomOf(ANCHOR)!, { coins: 5, password: '', groups: [] })
  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  expect([before, await terms()]).toEqual([
    [2, 0],
    [2, 500],
  ])
  await buy(products.orderScheduledLive, PUSHED)
  expect(holdsTicket(memberById(CLIENT)!, live())).toBe(true)
})

test('a ticket out of somebody else’s pack takes the place of the price, and of no password', async () => {
  live().price = 0
  await ask(STRANGER, claimTicket, { from_member_id: CLIENT, tid: SEEDS_FROM.live + 204, appointment_id: PUSHED })
  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  const enters = async (terms: object) => {
    setAccess(roomOf(ANCHOR)!, { coins: 0, password: '', groups: [], ...terms })
    return (await ask(STRANGER, entry.enterPushedRoom, { GroupId })).ErrorCode
  }
  expect([await enters({ password: '135790' }), await enters({ coins: 5 })]).toEqual([3, 0])
  expect(await enters({ password: '135790' }), 'to whoever is inside').toBe(3)
})

test('a live that an operator makes free while it runs sends off nobody with a given ticket', async () => {
  live().price = 0
  await ask(STRANGER, claimTicket, { from_member_id: CLIENT, tid: SEEDS_FROM.live + 204, appointment_id: PUSHED })
  live().price = 500
  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  expect((await ask(STRANGER, entry.enterPushedRoom, { GroupId })).ErrorCode).toBe(0)
  const before = [roomOf(ANCHOR)!.access.coins, isLetIn(roomOf(ANCHOR)!, STRANGER)]
  await ask(ANCHOR, makeLiveFree, { id: String(PUSHED), type: '2' })
  expect([before, roomOf(ANCHOR)!.access.coins, isLetIn(roomOf(ANCHOR)!, STRANGER)]).toEqual([[5, true], 0, true])
})

test.for([
  ['the anchor', ANCHOR, CLIENT, '该直播仅对指定群体开放'],
  ['the viewer', CLIENT, ANCHOR, BLOCKED_BY_YOURSELF],
])("past a block by %s a live's own page says what is so, and stays open to who has bought it", async ([, one, other, told]) => {
  await ask(one as number, block, { to_member_id: other as number })
  const page = () => ask(CLIENT, products.scheduledLiveDetail, { appointment_id: PAID_BROWSER })
  expect((await page()).msg).toBe(told)
  await ask(one as number, unblock, { to_member_id: other as number })
  await buy(products.orderScheduledLive, PAID_BROWSER)
  await ask(one as number, block, { to_member_id: other as number })
  expect((await page()).data?.is_buy).toBe(1)
})

test('the phone takes the documents of a live from a browser for one, which only its anchor reads', async () => {
  const pages = async (member: number) => {
    const { data } = await ask(member, api.scheduledLives, { member_id: ANCHOR })
    return data!.find(({ log_id }) => log_id === BROWSER)!.imagelist.length
  }
  expect([await pages(CLIENT), await pages(ANCHOR)]).toEqual([0, 5])
  const filepath = keepFile('slides.pdf', new Uint8Array(handout(1)).buffer)
  await ask(ANCHOR, api.setCourseware, { filepath, appointment_id: BROWSER })
  expect(await pages(ANCHOR)).toBe(1)
  await ask(ANCHOR, api.setCourseware, { filepath: '', appointment_id: BROWSER })
  expect(await pages(ANCHOR)).toBe(0)
})

test('of several interactive lives the one that was chosen is reserved', async () => {
  const room = roomOf(ANCHOR)!
  const later = { ...live(INTERACTIVE), id: 1, at: live(INTERACTIVE).at + 60 }
  room.appointments.push(later)
  await ask(CLIENT, api.reserveInteractiveLive, { groupid: GroupId, log_id: later.id })
  expect([live(INTERACTIVE).bookedBy, later.bookedBy]).toMatchObject([undefined, [{ memberId: CLIENT }]])
  await ask(CLIENT, api.reserveInteractiveLive, { groupid: GroupId })
  expect(live(INTERACTIVE).bookedBy).toHaveLength(1)
})

test('whoever has reserved or bought a live hears once that it begins', async () => {
  live().price = 990
  await buy(products.orderScheduledLive, PUSHED)
  live().bookedBy = [CLIENT, STRANGER].map(memberId => ({ id: memberId, memberId, calendarId: '' }))
  const before = inboxOf(CLIENT).notices.length
  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  expect(inboxOf(CLIENT).notices.length).toBe(before + 1)
  expect(inboxOf(CLIENT).notices[0]!.text).not.toContain('购买')
  const [notice] = inboxOf(STRANGER).notices
  expect(notice).toMatchObject({ title: '直播开始', page: expect.stringContaining(`open_id=${PUSHED}`) })
  expect(notice!.text).toContain('票价¥9.90')
})

test('whoever has bought a scheduled show enters it free, and it stays out of the next offers', async () => {
  live().price = 990
  await buy(products.orderScheduledLive, PUSHED)
  const offered = async () => (await ask(ANCHOR, show.appointmentsToBegin, { livetype: 1, roomnumber: GroupId })).data!.length
  expect(await offered()).toBe(1)
  await ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id: PUSHED })
  const codes = [CLIENT, STRANGER].map(async member => (await ask(member, entry.enterPushedRoom, { GroupId })).ErrorCode)
  expect([await Promise.all(codes), await offered()]).toEqual([[entry.LiveEntryCode.granted, entry.LiveEntryCode.pay], 0])
  // Without a ticket, entering costs the announced price.
  const { record_id } = (await ask(STRANGER, entry.enterPushedRoom, { GroupId })).GroupInfo!
  const { sn } = (await ask(STRANGER, entry.orderPushedViewing, { record_id })).GroupInfo!
  expect(orders().get(sn!)!.fen).toBe(990)
  const offer = async (member: number) =>
    (await ask(member, products.scheduledLiveDetail, { appointment_id: PUSHED })).data?.is_buy
  expect([await offer(CLIENT), await offer(STRANGER)]).toEqual([1, 2])

  // Over before the buyer came: it is sold no more, and its recording is theirs.
  live().at = roomOf(ANCHOR)!.show!.begunAt = daysAgo(0.1)
  await ask(ANCHOR, show.closePushedShow, { GroupId })
  const [past] = (await ask(CLIENT, pastLives, { member_id: ANCHOR })).data!
  expect([await offer(CLIENT), await offer(STRANGER), past!.playback_type, past!.is_buy]).toEqual([1, 0, PlaybackAccess.paid, 1])
})

describe('a ticketed live over two days', () => {
  const HOUR = 3_600_000
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: new Date('2026-03-07T12:00:00') })
    resetWorld()
    Object.assign(memberById(STRANGER)!, { coins: 10_000, pinDigest: memberById(CLIENT)!.pinDigest })
    Object.assign(live(), { price: 990, at: (Date.now() + 20 * HOUR) / 1000 })
  })
  afterEach(() => void vi.useRealTimers())

  const begin = (appointment_id: number) => ask(ANCHOR, show.beginPushedShow, { GroupId, appointment_id })
  const end = () => ask(ANCHOR, show.closePushedShow, { GroupId })
  const enter = async (member: number) => (await ask(member, entry.enterPushedRoom, { GroupId })).ErrorCode
  async function payAtDoor(member: number) {
    const { record_id } = (await ask(member, entry.enterPushedRoom, { GroupId })).GroupInfo!
    const { sn } = (await ask(member, entry.orderPushedViewing, { record_id })).GroupInfo!
    return (await ask(member, entry.payPushedViewing, { sn, pay_password: PIN })).ErrorCode
  }

  test.for([
    ['is held at its time', true, 9010],
    ['never is', false, 10_000],
  ] as const)('that begins early, is ended and then %s', async ([, isHeld, left]) => {
    const announced = live()
    await buy(products.orderScheduledLive, PUSHED)
    await begin(PUSHED)
    expect([await payAtDoor(STRANGER), await enter(STRANGER)]).toEqual([0, 0])
    await end()
    // Another live in the same room doesn't use up the tickets.
    await begin(0)
    vi.advanceTimersByTime(HOUR)
    await end()
    vi.advanceTimersByTime(19 * HOUR)
    if (isHeld) {
      await begin(PUSHED)
      expect([await enter(CLIENT), await enter(STRANGER)]).toEqual([0, 0])
      vi.advanceTimersByTime(HOUR)
      await end()
    }
    vi.advanceTimersByTime(25 * HOUR)
    const { data } = await ask(CLIENT, products.scheduledLiveDetail, { appointment_id: PUSHED })
    const tickets = [CLIENT, STRANGER].map(id => holdsTicket(memberById(id), announced))
    expect([tickets, memberById(STRANGER)!.coins, data?.free_type]).toEqual([[isHeld, isHeld], left, isHeld ? 0 : undefined])
  })

  test('whose anchor was cut off is offered to them again, at its price', async () => {
    await buy(products.orderScheduledLive, PUSHED)
    vi.advanceTimersByTime(20 * HOUR)
    await begin(PUSHED)
    vi.advanceTimersByTime(HOUR / 2)
    expectAnchor(roomOf(ANCHOR)!)
    vi.advanceTimersByTime(120_000)
    const [offered] = (await ask(ANCHOR, show.appointmentsToBegin, { livetype: 1, roomnumber: GroupId })).data!
    expect([roomOf(ANCHOR)!.show, offered?.appointment_id]).toEqual([undefined, PUSHED])
    await begin(PUSHED)
    expect([await enter(CLIENT), await enter(STRANGER)]).toEqual([0, entry.LiveEntryCode.pay])
    // It resumes only to end: the half hour before counts as having taken place.
    await end()
    vi.advanceTimersByTime(25 * HOUR)
    await enter(CLIENT)
    expect(holdsTicket(memberById(CLIENT), live())).toBe(true)
  })
})

test('a live from a browser that broke off can be called off, and past lives can still be read', async () => {
  const { roomNumber } = live(BROWSER)
  await ask(ANCHOR, show.beginOrScheduleShow, { state: 1, GroupId: roomNumber })
  await ask(ANCHOR, show.closeInteractiveShow, { roomnumber: roomNumber })
  expect((await ask(ANCHOR, cancelInteractiveShow, { appointment_id: BROWSER })).code).toBe(1)
  expect((await ask(CLIENT, pastLives, { member_id: ANCHOR })).data![0]!.title).toBe('催眠师公开课')
})

test('the buyers of a show that is called off get their money back', async () => {
  live().price = 990
  const before = memberById(CLIENT)!.coins
  await buy(products.orderScheduledLive, PUSHED)
  expect(memberById(CLIENT)!.coins).toBe(before - 990)
  const { response_data } = await ask(STRANGER, products.orderScheduledLive, { live_id: PUSHED })
  await ask(ANCHOR, cancelPushedShow, { appointment_id: PUSHED })
  expect(memberById(CLIENT)!.coins).toBe(before)
  expect(settle(orders().get(response_data!.sn)!, PayType.wechat)).toMatchObject({ text: '订单已取消' })
})

test.for([
  [CLIENT, '135790'],
  [ANCHOR, '135790'],
  [STRANGER, ''],
] as const)("member %i reads a meeting's password as '%s'", async ([member, cipher]) => {
  const { data } = await ask(member, api.sharedLive, { appointment_id: String(MEETING), live_status: '2' })
  expect(data?.cipher).toBe(cipher)
})

test("a running show's password is its anchor's alone", async () => {
  const running = { group_id: 'LiveRoom10000103', live_status: '1' }
  const read = async (member: number) => (await ask(member, api.sharedLive, running)).data?.cipher
  expect([await read(CLIENT), await read(103)]).toEqual(['', roomOf(103)!.access.password])
})

test('a live class plays only for whoever may watch', async () => {
  const plays = async (member: number, id: number) =>
    !!(await ask(member, products.liveClassDetail, { id })).response_data?.live_info.play_url
  const [offered, open, guests] = [1, 2, 3].map(nth => SEEDS_FROM.live + nth) as [number, number, number]
  const ids = [2, 3, offered, open, guests]
  const all = (member: number) => Promise.all(ids.map(id => plays(member, id)))
  expect([await all(CLIENT), await all(STRANGER)]).toEqual([
    [false, true, false, true, true],
    [false, true, false, true, false],
  ])
  expect((await ask(CLIENT, products.acceptOffer, {} as never)).code).toBe(0)
  await buy(products.orderClass, 2)
  expect(await plays(CLIENT, 2)).toBe(true)
})

test('only the operator makes a live free and gives a room coupons', async () => {
  const act = async (member: number) => [
    (await ask(member, makeLiveFree, { id: '2', type: '1' })).code,
    (await ask(member, giveRoomCoupon, { group_id: 'LiveRoom10000102', coupons_id: '13' })).code,
  ]
  const count = () => vouchersOf(roomByNumber('LiveRoom10000102')!).length
  const before = count()
  expect([await act(CLIENT), liveProducts()[1]!.price, count()]).toEqual([[0, 0], 1900, before])
  expect([await act(ANCHOR), liveProducts()[1]!.price, count()]).toEqual([[1, 1], 0, before + 1])
  await ask(ANCHOR, makeLiveFree, { id: String(PAID_BROWSER), type: '2' })
  expect([live(PAID_BROWSER).price, roomOfLive(PAID_BROWSER)!.access.coins]).toEqual([0, 0])
})
