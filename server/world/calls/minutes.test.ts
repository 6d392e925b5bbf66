import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialLog } from '@/core/api'
import { reduceTime } from '@/features/chat/orderTime/api'
import { PayType } from '@/features/money/payment/payTypes'
import { ask } from '@test/asking'
import { entersMeeting, opensChat } from '@test/places'
import { memberById } from '../account/members'
import { type Consultation, paymentOf, placeConsultation } from '../counselling/consultations'
import { giveBack } from '../counselling/consultationLife'
import { settle } from '../orders/orders'
import { resetWorld } from '../state'
import { roomOf } from './rooms'

const [CLIENT, COUNSELLOR, SELLER] = [1, 2, 3]

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 7, 10) })
  resetWorld()
  memberById(CLIENT)!.coins = 1_000_000
})
afterEach(() => void vi.useRealTimers())

function bought() {
  const order = placeConsultation({ clientId: CLIENT, serviceId: 1001, seconds: 3600, referrerId: SELLER })
  settle(paymentOf(order), PayType.coins)
  return order
}

/** Both claim hours in each report. */
const byCall = (sn: string) => ask(COUNSELLOR, dialLog, { sn, is_jietong: 1, timelen: 36_000 })
const byChat = (sn: string) => ask(CLIENT, reduceTime, { sn, hour_second: 36_000 })

test.for<[string, (id: number, order: Consultation) => unknown, (sn: string) => unknown]>([
  ['a call', id => entersMeeting(id, `call:${CLIENT}:${COUNSELLOR}:7`), byCall],
  ['its room', (id, order) => entersMeeting(id, String(roomOf(order))), byCall],
  ['the chat', id => opensChat(id, id === CLIENT ? COUNSELLOR : CLIENT), byChat],
])('in %s the minutes of an order pass while its two parties are together', async ([, comes, report]) => {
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
