/** Whoever pays for a talk gets it, or the money back, without anybody's tap: each kind is walked through its ends by time. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { confirmPending, rebook } from '@/features/counselling/booking/api'
import { grabOrder } from '@/features/calls/pendingOrders/api'
import { orderMinutes, orderRenewal, payMinutes, reportExit } from '@/features/calls/room/api'
import { openOrders, reduceTime } from '@/features/chat/orderTime/api'
import { DemandState } from '@/features/counselling/needs/api'
import { orderPrivilege, privilegeOrders } from '@/features/counselling/privileges/api'
import { PayType } from '@/features/money/payment/payTypes'
import { block as blockMember } from '@/features/kit/people/api'
import { addAfterSale } from '@/features/help/support/api'
import { closingQuestion, finishConsultation, finishPackage, orderLists } from '@/features/orders/records/api'
import { ask } from '@test/asking'
import { opensChat } from '@test/places'
import { catchUp } from '../../frame'
import { say, sayInGroup } from '../../messaging/chats'
import { decide } from '../../reviews'
import { block } from '../account/blocks'
import { memberById } from '../account/members'
import { concernTitle } from './counsellors'
import { bills } from '../money/wallet'
import { afterSales } from '../orders/afterSales'
import { inboxOf } from '../chat/notices'
import { createOrder, orderOf, settle } from '../orders/orders'
import { daysAgo, resetWorld } from '../state'
import { storeById } from '../stores/stores'
import {
  type Consultation,
  consultations,
  isUsable,
  paymentOf,
  placeConsultation,
  Status,
  type Terms,
  useUp,
} from './consultations'
import { accept, giveBack } from './consultationSteps'
import { type NeedOrder, newNeed, publishing, talkOn } from './needs'
import { habitsOf } from './openSettings'
import { pool } from './pool'
import { options } from './privileges'

const [CLIENT, COUNSELLOR] = [1, 2]
const PARTIES = [CLIENT, COUNSELLOR]
const PRICE = 10_000
const [MINUTE, HOUR, DAY] = [1 / 60, 1, 24]
/** A Saturday, at ten. */
const NOW = new Date(2026, 2, 7, 10).getTime()
const hoursLater = (hours: number) => vi.setSystemTime(NOW + hours * 3_600_000)

/** What orders have brought into both purses. */
function broughtBy(numbers: string[]) {
  const of = (id: number) => bills().filter(({ member, sn = '' }) => member === id && numbers.includes(sn))
  return PARTIES.map(id => of(id).reduce((sum, { direction, fen }) => sum + (direction === 'in' ? fen : -fen), 0))
}

/** What an order has brought both parties, together with its renewals. */
const gained = (order: Consultation) => broughtBy([order.sn, ...(paymentOf(order).joined ?? []).map(({ sn }) => sn)])

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOW })
  resetWorld()
  consultations().length = 0
  pool().splice(0, Infinity, pool()[2]!)
  memberById(CLIENT)!.coins = memberById(CLIENT)!.amount = 1_000_000
})
afterEach(() => void vi.useRealTimers())

const buy = (terms: Partial<Terms>) => () => {
  const order = placeConsultation({ clientId: CLIENT, listPrice: PRICE, ...terms })
  expect(settle(paymentOf(order), PayType.coins)).toMatchObject({ msg: '支付成功' })
  return order
}
const byHand = (terms: Partial<Terms>) => () => {
  habitsOf(COUNSELLOR).acceptsByHand = true
  return buy(terms)()
}
const AT_TWO = { serviceId: 1002, booking: { date: '2026-03-07', slots: ['14:00-15:00'] } }
const AT_TWO_ON_MONDAY = { serviceId: 1002, booking: { date: '2026-03-09', slots: ['14:00-15:00'] } }
const IN_THE_STUDIO = { ...AT_TWO, serviceId: 1003, place: 2 }
const LINK_MIC = { counsellorId: COUNSELLOR, title: '连麦解惑', seconds: 600 }

/** Paid with coins, and renewed with earnings. */
async function renewed() {
  const order = buy({ serviceId: 1001 })()
  const { sn } = await ask(CLIENT, orderRenewal, { sn: order.sn })
  settle(orderOf(memberById(CLIENT)!, sn!)!, PayType.earnings)
  return order
}

async function privileged() {
  options().push({ ...options()[0]!, id: 1000, counsellorId: COUNSELLOR })
  const { data } = await ask(CLIENT, orderPrivilege, { noble_id: 1000 })
  settle(orderOf(memberById(CLIENT)!, data!.sn)!, PayType.coins)
  return consultations()[0]!
}

/** Grabbed by the counsellor, who accepts by hand, and confirmed by the client. */
async function fromThePool() {
  habitsOf(COUNSELLOR).acceptsByHand = true
  const order = Object.assign(pool()[0]!, { fen: PRICE })
  await ask(COUNSELLOR, grabOrder, { id: order.id })
  await ask(CLIENT, confirmPending, { id: order.id, str_date: AT_TWO.booking.date, detail: AT_TWO.booking.slots[0] })
  return order.consultation!
}

async function answeredInAGroup() {
  const order = Object.assign(pool()[0]!, { fen: PRICE, kind: 4 })
  await ask(COUNSELLOR, grabOrder, { id: order.id })
  sayInGroup(COUNSELLOR, order.groupID, '先别急着决定。')
  return order.consultation!
}

const claimed = ({ detail }: NeedOrder) =>
  Object.assign(detail, { state: DemandState.inService, counsellorId: COUNSELLOR, claimedAt: daysAgo(0) })

type Life = [hours: number, step: (order: Consultation) => unknown][]
const otherThan = (member: number) => (member === CLIENT ? COUNSELLOR : CLIENT)
const opens = (member: number) => () => opensChat(member, otherThan(member))
const comes = (member: number) => async () => {
  const leaves = await opens(member)()
  say(member, otherThan(member), '您好')
  catchUp()
  return leaves
}
const looksIn = async () => (await comes(COUNSELLOR)())()
const onlySaysSo = ({ sn }: Consultation) => ask(COUNSELLOR, reportExit, { sn })
const talk = (minutes: number) => (order: Consultation) => expect(useUp(order, minutes * 60)).toBe(minutes * 60)

/** Both write in the chat, on whatever order it offers. */
async function write() {
  const [leaves] = [await comes(CLIENT)(), await comes(COUNSELLOR)()]
  const { data } = await ask(CLIENT, openOrders, { to_member_id: COUNSELLOR })
  await ask(CLIENT, reduceTime, { sn: data![0]!.sn })
  return leaves
}
const greet = async () => (await write())()

const [BACK, PAID, STAYS_BACK] = [
  [0, 0],
  [-PRICE, 8000],
  [PRICE, 0],
]
test.for<[string, () => Consultation | Promise<Consultation>, Life, open: number, over: number, number[]]>([
  ['an instant talk, never begun', buy({ serviceId: 1001 }), [], 30 * DAY, 31 * DAY, BACK],
  ['an instant talk, begun', buy({ serviceId: 1001 }), [[1, talk(1)]], 30 * DAY, 31 * DAY, PAID],
  ['an instant talk, used up', buy({ ...LINK_MIC, serviceId: 1001 }), [[1, talk(10)]], HOUR + 9 * MINUTE, 2, PAID],
  ['an instant talk that nobody accepts', byHand({ serviceId: 1001 }), [], 29 * MINUTE, 31 * MINUTE, BACK],
  ['an hour that nobody accepts', byHand(AT_TWO), [], 4 - MINUTE, 4 + MINUTE, BACK],
  ['an hour to which nobody comes', buy(AT_TWO), [], 5 - MINUTE, 5 + MINUTE, BACK],
  ['an hour to which only the client comes', buy(AT_TWO), [[4, comes(CLIENT)]], 5 - MINUTE, 5 + MINUTE, BACK],
  ['an hour that only the client misses', buy(AT_TWO), [[4, comes(COUNSELLOR)]], 5 - MINUTE, 5 + MINUTE, PAID],
  [
    'an hour to which the counsellor comes late',
    buy(AT_TWO),
    [[4 + 10 * MINUTE, comes(COUNSELLOR)]],
    5 - MINUTE,
    5 + MINUTE,
    BACK,
  ],
  [
    'an hour for which the client only opens the chat',
    buy(AT_TWO),
    [
      [4, comes(COUNSELLOR)],
      [4 + MINUTE, opens(CLIENT)],
    ],
    5 - MINUTE,
    5 + MINUTE,
    PAID,
  ],
  [
    'an hour, bought while it runs, that only the client misses',
    () => (hoursLater(4.5), buy(AT_TWO)()),
    [[4.5 + 9 * MINUTE, comes(COUNSELLOR)]],
    5 - MINUTE,
    5 + MINUTE,
    PAID,
  ],
  ['an hour, looked into long before', buy(AT_TWO), [[1, looksIn]], 5 - MINUTE, 5 + MINUTE, BACK],
  ['an hour to which a counsellor only claims to come', buy(AT_TWO), [[4, onlySaysSo]], 5 - MINUTE, 5 + MINUTE, BACK],
  ['an hour in writing', buy(AT_TWO), [[4, write]], 5 - MINUTE, 14.1, PAID],
  [
    'an hour that begins late',
    buy(AT_TWO),
    [
      [4.5, talk(30)],
      [6, talk(10)],
    ],
    13.9,
    14.1,
    PAID,
  ],
  ['an hour in whose last second the two meet', buy(AT_TWO), [[5 - MINUTE / 60, greet]], 13.9, 14.1, BACK],
  ['a visit', buy(IN_THE_STUDIO), [], 13.9, 14.1, PAID],
  ['a package, never begun', buy({ packageId: 2001 }), [], 365 * DAY, 366 * DAY, BACK],
  ['a package, begun', buy({ packageId: 2001 }), [[DAY, talk(60)]], 365 * DAY, 366 * DAY, PAID],
  ['linked minutes, never used', buy(LINK_MIC), [], 30 * DAY, 31 * DAY, BACK],
  ['linked minutes, used in part', buy(LINK_MIC), [[1, talk(1)]], 30 * DAY, 31 * DAY, PAID],
  ['an order from the pool', fromThePool, [], 5 - MINUTE, 5 + MINUTE, STAYS_BACK],
  ['an order from the pool, answered in a group', answeredInAGroup, [], 30 * DAY, 31 * DAY, [0, 8000]],
  ['a renewed talk, never begun', renewed, [], 30 * DAY, 31 * DAY, BACK],
  // The price of a privilege is for the counsellor's company, so none of it goes back.
  ['the minutes of a privilege', privileged, [], 30 * DAY - MINUTE, 30 * DAY + MINUTE, [-9900, 7920]],
  ['a privilege, all talked', privileged, [[1, order => useUp(order, order.seconds)]], 29 * DAY, 31 * DAY, [-9900, 7920]],
  ['a free talk', buy({ serviceId: 1001, listPrice: 0 }), [[1, talk(1)]], 30 * DAY, 31 * DAY, [0, 0]],
])('%s', async ([, begin, life, open, over, expected]) => {
  const order = await begin()
  for (const [hours, step] of life) {
    hoursLater(hours)
    catchUp()
    await step(order)
  }
  const held = gained(order)
  hoursLater(open)
  catchUp()
  expect([isUsable(order) || order.status === 5 || !order.secondsLeft, gained(order)]).toEqual([true, held])
  for (const id of PARTIES) inboxOf(id).notices = []
  hoursLater(over)
  catchUp()
  catchUp()
  expect([isUsable(order), gained(order)]).toEqual([false, expected])
  expect(PARTIES.map(id => inboxOf(id).notices.filter(({ text }) => text.includes(order.title)).length)).toEqual([1, 1])
})

test.for<[string, (need: NeedOrder) => unknown, open: number, over: number, number[]]>([
  ['that nobody claims', () => {}, 7 * DAY, 7 * DAY + MINUTE, BACK],
  ['whose counsellor never called', claimed, 30 * DAY, 31 * DAY, BACK],
  [
    'that its counsellor has left half way',
    need => (claimed(need), talkOn(need, 1800), block(COUNSELLOR, CLIENT)),
    9 * MINUTE,
    11 * MINUTE,
    [-PRICE / 2, 4000],
  ],
  ['that was used in part', need => (claimed(need), talkOn(need, 60)), 30 * DAY, 31 * DAY, PAID],
  ['that was used up', need => (claimed(need), talkOn(need, 3600)), 9 * MINUTE, 11 * MINUTE, PAID],
])('a need %s', ([, begin, open, over, expected]) => {
  const wish = { moods: [], topicIds: [11], content: '', grade: 1, seconds: 3600 }
  const need = createOrder(publishing, memberById(CLIENT)!, { title: '发布需求', fen: PRICE, detail: newNeed(wish) })
  settle(need, PayType.coins)
  begin(need)
  hoursLater(open)
  catchUp()
  expect(broughtBy([need.sn])).toEqual([-PRICE, 0])
  hoursLater(over)
  catchUp()
  expect(broughtBy([need.sn])).toEqual(expected)
  expect(inboxOf(CLIENT).notices[0]!.text).toContain(`“${concernTitle(11)}”`)
})

const halfATalk = () => (order => (talk(5)(order), order))(buy(LINK_MIC)())
test.for<[string, () => Consultation | Promise<Consultation>, by: number, minutes: number, number[]]>([
  ['not accepted', byHand({ serviceId: 1001 }), COUNSELLOR, 11, BACK],
  ['not begun', buy({ serviceId: 1001 }), COUNSELLOR, 11, BACK],
  ['half used', halfATalk, COUNSELLOR, 11, [-PRICE / 2, 4000]],
  ['half used, by mistake', halfATalk, COUNSELLOR, 9, [-PRICE, 0]],
  ['half used, by its client', halfATalk, CLIENT, 11, [-PRICE, 0]],
  ['of a past visit', buy(IN_THE_STUDIO), COUNSELLOR, 5.5 * 60, [-PRICE, 0]],
  ['of a privilege', privileged, COUNSELLOR, 15 * DAY * 60, [-4950, 3960]],
])('a block ends an order %s', async ([, begin, by, minutes, expected]) => {
  const order = await begin()
  if (minutes > 60) hoursLater(minutes / 60 - 0.5)
  block(by, by === CLIENT ? COUNSELLOR : CLIENT)
  hoursLater(minutes / 60)
  catchUp()
  catchUp()
  expect(gained(order).map(fen => Math.round(fen / 10) * 10)).toEqual(expected)
  // Only a refunded order gives its coupon back.
  expect(order.status === Status.refunded).toBe(expected === BACK)
})

test('a renewed talk that its counsellor leaves gives each purse its part, and a later refund the rest', async () => {
  const client = memberById(CLIENT)!
  const before = [client.coins, client.amount]
  const order = await renewed()
  useUp(order, order.seconds / 4)
  const { fen } = order
  expect(await ask(COUNSELLOR, blockMember, { to_member_id: CLIENT })).toMatchObject({
    msg: expect.stringContaining('退还未使用的费用'),
  })
  expect((await ask(CLIENT, closingQuestion, { order_id: order.id })).data).toContain('未使用部分的 ¥525.00 将原路退回')
  await ask(CLIENT, finishConsultation, { id: order.id })
  expect([order.status, order.fen]).toEqual([Status.finished, fen / 4])
  giveBack(order)
  expect([client.coins, client.amount]).toEqual(before)
  expect(gained(order)).toEqual(BACK)
})

test('an answer in a group counts, though nobody has asked the server anything since', async () => {
  const order = await answeredInAGroup()
  hoursLater(31 * DAY)
  catchUp()
  expect(gained(order)).toEqual([0, 8000])
})

test('nothing ends while the platform looks into it', async () => {
  const order = buy(AT_TWO)()
  await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '201', content: '咨询师没有来' })
  block(COUNSELLOR, CLIENT)
  hoursLater(10 * DAY)
  catchUp()
  expect((await ask(CLIENT, closingQuestion, { order_id: order.id })).msg).toBe('退款审核中')
  await ask(CLIENT, finishConsultation, { id: order.id })
  expect(gained(order)).toEqual([-PRICE, 0])
  decide('afterSale', afterSales().at(-1)!.id, '照常进行')
  catchUp()
  expect(gained(order)).toEqual(BACK)
})

test.for([
  ['of that morning is refused before its hour, to which the counsellor then never comes', 0, 3, BACK],
  ['of that morning, which kept both from its hour, is refused', 0, 6, PAID],
  ['of the first minutes, which kept both from the rest, is refused', 4 + MINUTE, 6, PAID],
  ['about a counsellor who is late is refused', 4.25, 6, BACK],
  ['that is refused as the hour begins leaves it to a counsellor who never comes', 3.9, 4 + MINUTE, BACK],
] as const)('a complaint %s', async ([, filedAfter, decidedAfter, expected]) => {
  const order = buy(AT_TWO)()
  hoursLater(filedAfter)
  await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '201', content: '临时有事来不了' })
  hoursLater(Math.min(decidedAfter, 4.5))
  await comes(CLIENT)()
  hoursLater(decidedAfter)
  decide('afterSale', afterSales().at(-1)!.id, '照常进行')
  hoursLater(6)
  catchUp()
  expect(gained(order)).toEqual(expected)
  expect(inboxOf(CLIENT).notices.filter(({ text }) => text.includes('没有出席'))).toEqual([])
})

test('a complaint while the counsellor is there is no way out of the hour', async () => {
  const order = buy(AT_TWO)()
  hoursLater(4)
  await comes(COUNSELLOR)()
  hoursLater(4 + 5 * MINUTE)
  await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '201', content: '咨询师没有来' })
  hoursLater(4.5)
  decide('afterSale', afterSales().at(-1)!.id, '照常进行')
  hoursLater(6)
  catchUp()
  expect(gained(order)).toEqual(PAID)
})

test('who has waited in vain for a counsellor that only wrote beforehand gets the money back, also after a refused complaint', async () => {
  const order = buy(AT_TWO)()
  hoursLater(4 - 10 * MINUTE)
  await comes(COUNSELLOR)()
  hoursLater(4)
  await comes(CLIENT)()
  hoursLater(4 + 20 * MINUTE)
  await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '201', content: '咨询师没有来' })
  hoursLater(6)
  decide('afterSale', afterSales().at(-1)!.id, '照常进行')
  catchUp()
  expect(gained(order)).toEqual(BACK)
})

test('a complaint that took the place of calling an hour off in time costs nothing, though the counsellor has written', async () => {
  const order = buy(AT_TWO_ON_MONDAY)()
  await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '201', content: '临时有事来不了' })
  hoursLater(52)
  await comes(COUNSELLOR)()
  hoursLater(54)
  decide('afterSale', afterSales().at(-1)!.id, '照常进行')
  catchUp()
  expect(gained(order)).toEqual(BACK)
})

test('an hour that its client moves needs another yes of a counsellor who accepts by hand', async () => {
  const order = byHand(AT_TWO_ON_MONDAY)()
  accept(order)
  expect(order.status).toBe(Status.paid)
  await ask(CLIENT, rebook, { order_id: order.id, id: 0, str_date: '2026-03-07', detail: '14:00-15:00' })
  expect([order.status, order.booking!.date]).toEqual([Status.waiting, '2026-03-07'])
  hoursLater(4 + MINUTE)
  catchUp()
  expect(gained(order)).toEqual(BACK)
})

test('minutes that nobody could use while the platform looked into them last on after its first refusal', async () => {
  const order = buy(AT_TWO)()
  async function complainInVain(until: number) {
    await ask(CLIENT, addAfterSale, { order_id: String(order.id), order_type: '2', reason_id: '203', content: '通话中断' })
    hoursLater(until)
    decide('afterSale', afterSales().at(-1)!.id, '照常进行')
    catchUp()
  }
  hoursLater(4.5)
  useUp(order, 1200)
  await complainInVain(DAY)
  expect([isUsable(order), order.secondsLeft]).toEqual([true, 2400])
  await complainInVain(2.5 * DAY)
  hoursLater(3 * DAY)
  catchUp()
  expect(gained(order)).toEqual(PAID)
})

test.for([
  ['more than a day ahead', 28 - MINUTE, 0, /¥100\.00 将原路退回/, BACK],
  ['agreed to a moment later', 28 - MINUTE, 2 * MINUTE, /将原路退回/, BACK],
  ['less than a day ahead', 28 + 11 * MINUTE, 0, /费用不予退还/, PAID],
  [
    'before its counsellor is late',
    52 + 9 * MINUTE,
    0,
    /费用不予退还。预约开始后，如果等了10分钟咨询师仍未到，再来结束可全额退款/,
    PAID,
  ],
  ['because its counsellor is late', 52 + 10 * MINUTE, 0, /将原路退回/, BACK],
] as const)('a booking that its client ends %s', async ([reason, hours, thinks, question, expected]) => {
  const order = buy({ ...AT_TWO_ON_MONDAY, storeId: 1 })()
  hoursLater(hours)
  expect((await ask(CLIENT, closingQuestion, { order_id: order.id })).data).toMatch(question)
  hoursLater(hours + thinks)
  await ask(CLIENT, finishConsultation, { id: order.id })
  expect(gained(order)).toEqual(expected)
  const isBlamed = (id: number) => inboxOf(id).notices.some(({ text }) => text.includes('您没有按时到场'))
  expect([COUNSELLOR, storeById(1)!.ownerId].map(isBlamed)).toEqual([reason.startsWith('because'), false])
})

test.for([
  ['an instant talk', buy({ serviceId: 1001 }), (id: number) => ask(CLIENT, finishConsultation, { id })],
  ['a package', buy({ packageId: 2001 }), (id: number) => ask(CLIENT, finishPackage, { order_id: id })],
] as const)('%s that was never begun comes back when its client ends it', async ([, begin, end]) => {
  const order = begin()
  expect((await ask(CLIENT, closingQuestion, { order_id: order.id })).data).toMatch(/¥100\.00 将原路退回/)
  await end(order.id)
  expect(gained(order)).toEqual(BACK)
})

test('after a refund the seller reads what was taken back, and owes no record', async () => {
  const order = buy({ serviceId: 1001 })()
  useUp(order, 60)
  await ask(CLIENT, finishConsultation, { id: order.id })
  giveBack(order)
  const { data } = await ask(COUNSELLOR, orderLists.seller.all, { page: 1, num: 10, keyword: order.sn })
  expect(data).toMatchObject([{ order_status: 4, taken_back: 8000, case_record: 1 }])
  expect(gained(order)).toEqual(BACK)
})

test('nobody is late for an hour that is bought while it runs, until its client has waited', async () => {
  hoursLater(4.5)
  const order = buy(AT_TWO)()
  const question = async () => (await ask(CLIENT, closingQuestion, { order_id: order.id })).data
  expect(await question()).toContain('费用不予退还')
  hoursLater(4.5 + 10 * MINUTE)
  expect(await question()).toContain('将原路退回')
})

test('who has seen the counsellor only before the hour reads that waiting brings the money back', async () => {
  const order = buy(AT_TWO)()
  hoursLater(4 - 5 * MINUTE)
  await looksIn()
  hoursLater(4 + 20 * MINUTE)
  await comes(CLIENT)()
  expect((await ask(CLIENT, closingQuestion, { order_id: order.id })).data).toContain('仍未见面，费用会全额退回')
  hoursLater(5 + MINUTE)
  catchUp()
  expect(gained(order)).toEqual(BACK)
})

test('a chat that is opened before its hour offers that, and counts only from its beginning', async () => {
  const order = buy(AT_TWO)()
  for (const id of PARTIES) await comes(id)()
  const offered = async () => (await ask(CLIENT, openOrders, { to_member_id: COUNSELLOR })).data!.map(({ sn }) => sn)
  const report = () => ask(CLIENT, reduceTime, { sn: order.sn })
  hoursLater(3.5)
  expect(await offered()).toEqual([])
  hoursLater(4 - 5 * MINUTE)
  expect([await offered(), await report()]).toEqual([
    [order.sn],
    expect.objectContaining({ pause: expect.stringContaining('没到') }),
  ])
  hoursLater(4)
  await report()
  hoursLater(4 + 5 * MINUTE)
  expect((await report()).hour_second).toBe(3300)
})

test('an hour that is due is offered before what is left of the one before it, whichever was bought first', async () => {
  const [due, earlier] = ['15:00-16:00', '14:00-15:00'].map(slot =>
    buy({ ...AT_TWO, booking: { ...AT_TWO.booking, slots: [slot] } })(),
  )
  hoursLater(4.5)
  useUp(earlier!, 60)
  hoursLater(5)
  const offered = async () => (await ask(CLIENT, openOrders, { to_member_id: COUNSELLOR })).data!.map(({ sn }) => sn)
  expect(await offered()).toEqual([due!.sn, earlier!.sn])
  useUp(due!, 60)
  hoursLater(5.2)
  expect(await offered(), 'to who comes back').toEqual([due!.sn, earlier!.sn])
})

test.for([
  ['14:00-15:00', '15:00-16:00'],
  ['15:00-16:00', '14:00-15:00'],
])('the running hour before the next one: %j', async slots => {
  const bought = slots.map(slot => buy({ ...AT_TWO, booking: { ...AT_TWO.booking, slots: [slot] } })())
  const first = bought[slots.indexOf('14:00-15:00')]!
  hoursLater(4.5)
  useUp(first, 60)
  hoursLater(5 - 10 * MINUTE)
  const { data } = await ask(CLIENT, openOrders, { to_member_id: COUNSELLOR })
  expect(data!.map(({ sn }) => sn)[0]).toEqual(first.sn)
})

test('both read how much has lapsed of what was used in part', () => {
  useUp(buy({ serviceId: 1001, seconds: 3 * 3600 })(), 360)
  hoursLater(31 * DAY)
  catchUp()
  expect(PARTIES.map(id => inboxOf(id).notices.find(({ text }) => text.includes('失效'))?.text)).toEqual([
    '您的咨询“和焦虑好好相处”已到期，剩余的2小时54分钟已失效，可以去评价了。',
    '林晓的咨询“和焦虑好好相处”已到期，剩余的2小时54分钟已失效，收益已到账。',
  ])
})

test('a privilege ends with its order, and can be bought anew', async () => {
  const standing = async () => [
    (await ask(CLIENT, openOrders, { to_member_id: COUNSELLOR })).data!.map(({ type }) => type),
    (await ask(CLIENT, privilegeOrders, { page: 1, limit: 1 })).data![0]!.is_daoqi,
  ]
  const { id } = await privileged()
  expect(await standing()).toEqual([[4], 0])
  await ask(CLIENT, finishConsultation, { id })
  expect(await standing()).toEqual([[], 1])
  expect((await ask(CLIENT, orderPrivilege, { noble_id: 1000 })).data).toBeDefined()
})

test('an hour that has nearly passed can be accepted until its end', () => {
  hoursLater(45 * MINUTE)
  const order = byHand({ serviceId: 1002, booking: { date: '2026-03-07', slots: ['10:00-11:00'] } })()
  hoursLater(59 * MINUTE)
  catchUp()
  expect(order.status).toBe(Status.waiting)
  hoursLater(61 * MINUTE)
  catchUp()
  expect(order.status).toBe(Status.refunded)
})

test('only more minutes of a linked microphone are paid without a PIN', async () => {
  const consultation = buy({ serviceId: 1001 })()
  const { sn } = await ask(CLIENT, orderRenewal, { sn: consultation.sn })
  expect(await ask(CLIENT, payMinutes, { sn })).toMatchObject({ msg: '订单不存在' })
  const { response_data } = await ask(CLIENT, orderMinutes, { sn: buy(LINK_MIC)().sn, ready_second: 5 })
  expect(await ask(CLIENT, payMinutes, { sn: response_data!.sn })).toMatchObject({ msg: '支付成功' })
  expect(consultation.seconds).toBe(2100)
})

test('who renews on the last day has as long for it as after a new order', async () => {
  const order = buy({ serviceId: 1001 })()
  hoursLater(30 * DAY)
  useUp(order, 60)
  const { sn } = await ask(CLIENT, orderRenewal, { sn: order.sn })
  settle(orderOf(memberById(CLIENT)!, sn!)!, PayType.coins)
  hoursLater(59 * DAY)
  catchUp()
  expect(isUsable(order)).toBe(true)
})

test('a renewal of a running talk needs no new yes, and another talk does', async () => {
  const running = buy({ serviceId: 1001 })()
  useUp(running, 60)
  expect(byHand({ serviceId: 1001 })().status).toBe(Status.paid)
  hoursLater(1)
  expect(byHand({ serviceId: 1001 })().status).toBe(Status.waiting)
})
