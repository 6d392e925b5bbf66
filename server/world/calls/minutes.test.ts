import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialLog } from '@/core/api'
import { reduceTime } from '@/features/chat/orderTime/api'
import { PayType } from '@/features/money/payment/payTypes'
import { ask } from '@test/asking'
import { entersMeeting, opensChat } from '@test/places'
import { catchUp } from '../../frame'
import { say } from '../../messaging/chats'
import { join, leaveRooms } from '../../messaging/groups'
import { memberById } from '../account/members'
import { ServicePlace } from '../counselling/calendar'
import { type Consultation, paymentOf, placeConsultation, Status, type Terms, Use, useUp } from '../counselling/consultations'
import { giveBack } from '../counselling/consultationSteps'
import { isStoodUp } from '../counselling/lifetimes'
import { settle } from '../orders/orders'
import { resetWorld } from '../state'
import { openRoomFor } from './rooms'

const [CLIENT, COUNSELLOR, SELLER] = [1, 2, 3]

function begin() {
  vi.setSystemTime(new Date(2026, 2, 7, 10))
  resetWorld()
  memberById(CLIENT)!.coins = 1_000_000
}
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  begin()
})
afterEach(() => void vi.useRealTimers())

function bought(terms: Partial<Terms> = {}) {
  const order = placeConsultation({ clientId: CLIENT, serviceId: 1001, seconds: 3600, referrerId: SELLER, ...terms })
  settle(paymentOf(order), PayType.coins)
  return order
}

/** Reports as the two apps send them, but with far more time than has passed. */
const byCall = (sn: string) => ask(COUNSELLOR, dialLog, { sn, is_jietong: 1, timelen: 36_000 })
const byChat = (sn: string) => ask(CLIENT, reduceTime, { sn, hour_second: 36_000 })
const otherThan = (id: number) => (id === CLIENT ? COUNSELLOR : CLIENT)

type Place = [string, (id: number, order: Consultation) => unknown, (sn: string) => unknown]
const PLACES: Place[] = [
  ['a call', id => entersMeeting(id, `call:${CLIENT}:${COUNSELLOR}:7`), byCall],
  [
    'its room',
    (id, order) => {
      const room = String(openRoomFor(order))
      join(String(id), room)
      return entersMeeting(id, room)
    },
    byCall,
  ],
  [
    'the chat',
    async id => {
      const leaves = await opensChat(id, otherThan(id))
      say(id, otherThan(id), '您好')
      return leaves
    },
    byChat,
  ],
]

test.for(PLACES)('in %s the minutes of an order pass while its two parties are together', async ([, comes, report]) => {
  const [refunded, order] = [bought(), bought()]
  giveBack(refunded)
  const enters = async (id: number) => (await comes(id, order)) as () => unknown
  const spentIn = async (minutes: number, reported = order) => {
    const before = order.secondsLeft
    await report(reported.sn)
    vi.setSystemTime(Date.now() + minutes * 60_000)
    await report(reported.sn)
    return (before - order.secondsLeft) / 60
  }
  await enters(CLIENT)
  await enters(SELLER)
  expect(await spentIn(10), 'with a seller').toBe(0)
  const leaves = await enters(COUNSELLOR)
  expect(await spentIn(5), 'together').toBe(5)
  await leaves()
  expect(await spentIn(10), 'one has lost the line').toBe(0)
  await enters(COUNSELLOR)
  expect(await spentIn(5), 'together again').toBe(5)
  expect(await spentIn(5, refunded), 'an order that is over is reported').toBe(5)
})

test.for(PLACES)('a booked hour in %s is kept by whoever comes to it', async ([, comes, report]) => {
  const booking = { date: '2026-03-07', slots: ['14:00-15:00'] }
  async function outcome(...there: number[]) {
    begin()
    const order = bought({ serviceId: 1002, booking })
    vi.setSystemTime(new Date(2026, 2, 7, 13, 55))
    const ways = []
    for (const id of there) ways.push((await comes(id, order)) as () => unknown)
    vi.setSystemTime(new Date(2026, 2, 7, 14, 5))
    await report(order.sn)
    vi.setSystemTime(new Date(2026, 2, 7, 14, 35))
    for (const leaves of ways) await leaves()
    vi.setSystemTime(new Date(2026, 2, 8))
    catchUp()
    return [order.status, order.secondsLeft / 60]
  }
  expect(await outcome(CLIENT), 'the counsellor never came').toEqual([Status.refunded, 60])
  expect(await outcome(COUNSELLOR), 'the client never came').toEqual([Status.finished, 60])
  expect(await outcome(CLIENT, COUNSELLOR), 'both came').toEqual([Status.finished, 30])
})

test.for([
  ['who still talk about the hour before have come to the next one', '15:15', false],
  ['who part a moment after the hour before have not', '15:00:05', true],
  ['who talk until the room of the hour before closes by itself have not', '15:02:05', true],
  ['who have left by then have not, though they talked until just before', '14:50', true],
] as const)('%s', ([, leaveAt, isMissed]) => {
  const [first, second] = ['14:00-15:00', '15:00-16:00'].map(slot =>
    bought({ serviceId: 1002, booking: { date: '2026-03-07', slots: [slot] } }),
  ) as [Consultation, Consultation]
  vi.setSystemTime(new Date(2026, 2, 7, 14, 20))
  for (const id of [CLIENT, COUNSELLOR]) join(String(id), String(openRoomFor(first)))
  useUp(first, 60)
  for (const time of ['14:50', '15:00:05', '15:01:30', '15:02:05', '15:05', '15:15']) {
    vi.setSystemTime(new Date(`2026-03-07 ${time}`))
    catchUp()
    if (time === leaveAt) for (const id of [CLIENT, COUNSELLOR]) leaveRooms(String(id))
  }
  expect(isStoodUp(second, second.booking!)).toBe(isMissed)
})

test.for<[string, Partial<Terms>]>([
  ['a visit', { serviceId: 1003, place: ServicePlace.offline }],
  ['an hour that is still to come', { serviceId: 1002 }],
])('a call about %s takes none of its time', async ([, terms]) => {
  const order = bought({ ...terms, booking: { date: '2026-03-07', slots: ['15:00-16:00'] } })
  for (const id of [CLIENT, COUNSELLOR]) entersMeeting(id, `call:${CLIENT}:${COUNSELLOR}:7`)
  await byCall(order.sn)
  vi.setSystemTime(new Date(2026, 2, 7, 10, 5))
  await byCall(order.sn)
  expect([order.status, order.use, order.secondsLeft / 60]).toEqual([Status.paid, Use.unused, 60])
})
