/** Who hears of a step, in which words, and where their notice leads. That nobody is forgotten, every page test checks by itself. */
import { beforeEach, expect, test } from 'vitest'
import { cancelPending, grabOrder, refusePending } from '@/features/calls/pendingOrders/api'
import { waitingOrders } from '@/features/chat/noticeCounts/api'
import { acceptInstantOrder } from '@/features/counselling/immediateCall/api'
import { orderRemind } from '@/features/counselling/ordering/api'
import { addCourseComment } from '@/features/courses/comments/api'
import { enrolInClass } from '@/features/courses/enrolment/api'
import { remindOtherParty } from '@/features/kit/roomEntry/api'
import { PayType } from '@/features/money/payment/payTypes'
import { cancelOrder } from '@/features/orders/records/api'
import { accountOf } from '@server/messaging/accounts'
import { block } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { inboxOf } from '@server/world/chat/notices'
import { consultations, isUsable, paymentOf, placeConsultation, Status } from '@server/world/counselling/consultations'
import { habitsOf } from '@server/world/counselling/openSettings'
import { pool } from '@server/world/counselling/pool'
import { courseById, Sample } from '@server/world/courses/courses'
import { SampleClass } from '@server/world/courses/offlineCourses'
import { orders, refund, settle } from '@server/world/orders/orders'
import { Seeded } from '@server/world/orders/seeds'
import { payShare, paySeller, shareOf } from '@server/world/orders/shares'
import { cycle, daysAgo, resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEIGHBOUR] = [1, 2, 3, 201]
beforeEach(() => {
  resetWorld()
  memberById(CLIENT)!.coins = 1_000_000
})

const heard = (id: number) => inboxOf(id).notices.filter(notice => notice.id > 10_000)
const newsOf = (id: number) => heard(id).map(({ text, page }) => [text, page])

function bought(terms: object = {}) {
  habitsOf(COUNSELLOR).acceptsByHand = true
  const order = placeConsultation({ clientId: CLIENT, serviceId: 1001, ...terms })
  settle(paymentOf(order), PayType.coins)
  return order
}

test('a paid consultation reaches its counsellor without the help of the buyer’s phone, and once', async () => {
  const { sn } = bought()
  await ask(CLIENT, orderRemind, { type: 1, sn })
  expect(newsOf(COUNSELLOR)).toEqual([[expect.stringMatching(/^林晓发起了即刻咨询“/), '/pages/min/order/saleOrder']])
  expect(newsOf(CLIENT)).toEqual([])
})

test('a counsellor who comes back learns once that a client waits in the room', async () => {
  const { sn } = consultations().find(order => order.clientId === CLIENT && order.counsellorId === COUNSELLOR && isUsable(order))!
  const reminders = [await ask(CLIENT, remindOtherParty, { sn }), await ask(CLIENT, remindOtherParty, { sn })]
  expect(reminders.map(({ code }) => code)).toEqual([2, 2])
  expect(newsOf(COUNSELLOR)).toEqual([['林晓在咨询室等您', expect.stringContaining(`sn=${sn}`)]])
})

test('a client who waits hears whether the counsellor is online, but not past a block', async () => {
  const { sn } = consultations().find(order => order.clientId === CLIENT && order.counsellorId === COUNSELLOR && isUsable(order))!
  accountOf(String(COUNSELLOR)).lines.add({ send() {}, close() {} })
  const answer = async () => (await ask(CLIENT, remindOtherParty, { sn })).code
  expect([await answer(), (block(COUNSELLOR, CLIENT), await answer())]).toEqual([1, 2])
})

test('each side hears what the other does with it, and not what they do themselves', async () => {
  const [accepted, cancelled] = [bought(), bought()]
  inboxOf(COUNSELLOR).notices = []
  await ask(COUNSELLOR, acceptInstantOrder, { sn: accepted.sn })
  expect([newsOf(COUNSELLOR), newsOf(CLIENT)]).toEqual([
    [],
    [[expect.stringContaining('已被咨询师确认'), '/pages/min/order/index']],
  ])
  inboxOf(CLIENT).notices = []
  await ask(CLIENT, cancelOrder, { order_id: cancelled.id })
  expect([newsOf(COUNSELLOR), newsOf(CLIENT)]).toEqual([[[expect.stringContaining('已取消并退款'), expect.anything()]], []])
})

test('an order that its client gives back leads to the hall, one that they give up nowhere', async () => {
  await ask(COUNSELLOR, grabOrder, { id: 3 })
  await ask(CLIENT, refusePending, { id: 1 })
  await ask(CLIENT, cancelPending, { id: 3 })
  expect(newsOf(COUNSELLOR)).toEqual([
    [expect.stringMatching('^林晓取消了订单“'), ''],
    [expect.stringMatching('^林晓没有接受'), '/pages/min/Order_center/Order_center'],
  ])
})

test('both hear of what time alone has ended', async () => {
  pool().find(({ id }) => id === 1)!.takenAt = daysAgo(2)
  consultations().find(({ id }) => id === Seeded.linkMic)!.validUntil = 1
  await ask(NEIGHBOUR, waitingOrders, undefined)
  const [unconfirmed, unused] = [expect.stringContaining('未在24小时内'), expect.stringContaining('未使用')]
  expect(newsOf(CLIENT).map(([text]) => text)).toEqual(expect.arrayContaining([unconfirmed, unused]))
  expect(newsOf(COUNSELLOR).map(([text]) => text)).toEqual(expect.arrayContaining([unconfirmed, unused]))
})

test('who enrols somebody else is not the only one to know', async () => {
  const { nickname, mobile } = memberById(NEIGHBOUR)!
  const sent = { id: SampleClass.forStudents, minge_222: 0 as const, zixun_222: 2, name2: nickname, mobile2: mobile }
  const { orderno } = await ask(CLIENT, enrolInClass, sent)
  settle(orders().get(String(orderno))!, PayType.coins)
  expect(newsOf(ANCHOR)).toEqual([
    [expect.stringMatching(`为${nickname}报名了`), expect.stringContaining('/Organizer/student?id=')],
  ])
  expect(newsOf(NEIGHBOUR)).toEqual([[expect.stringMatching(/^林晓为您报名了/), expect.anything()]])
})

test('a course’s teacher hears of a comment, and of an answer whoever is answered', async () => {
  const { id: project_id, teacherId } = courseById(Sample.grouped)!
  await ask(NEIGHBOUR, addCourseComment, { project_id, content: '第一次听完整节' })
  expect(newsOf(teacherId)).toEqual([[expect.stringContaining('第一次听完整节'), expect.stringContaining('moreComment')]])
  await ask(teacherId, addCourseComment, { project_id, content: '谢谢', comment_pid: String(project_id * 100) })
  const answered = cycle(NEIGHBOUR_IDS, project_id)
  expect(newsOf(answered)).toEqual([[expect.stringContaining('谢谢'), expect.anything()]])
})

test('the shares of an order stay within what was paid, however many have brought its buyer', () => {
  const order = paymentOf(bought({ storeId: 1, shopId: ANCHOR, referrerId: 101 }))
  paySeller(order, memberById(COUNSELLOR)!, { title: '咨询收益' })
  const brought = (['store', 'shop', 'promoter'] as const).map(as => shareOf(order, as))
  payShare(order, 'shop', memberById(ANCHOR)!, brought[1]!, { title: '商城收益' })
  expect(new Set(brought).size).toBe(1)
  expect(brought[0]).toBeGreaterThan(0)
  expect(order.shares![0]!.fen + brought.reduce((sum, fen) => sum + fen)).toBeLessThanOrEqual(order.fen)
  const alone = paymentOf(bought({ storeId: 1 }))
  expect(shareOf(alone, 'store')).toBe(Math.floor(alone.fen / 10))
})

test.for([
  [10_000, 7920],
  [500, 500],
  [0, 0],
] as const)('of a refunded order, a seller who still has %i gives back %i', ([has, due]) => {
  const talk = Object.assign(bought({ listPrice: 9900 }), { status: Status.finished })
  const [order, seller] = [paymentOf(talk), memberById(COUNSELLOR)!]
  paySeller(order, seller, { title: '咨询收益' })
  seller.amount = has
  refund(order)
  expect(seller.amount).toBe(has - due)
})

test.for([
  [{ referrerId: ANCHOR }, 'promoter', true],
  [{ referrerId: COUNSELLOR }, 'promoter', false],
  [{ shopId: ANCHOR }, 'shop', true],
  [{ shopId: COUNSELLOR }, 'shop', false],
] as const)('of a counsellor’s own consultation, %o gives the %s a share: %s', ([through, as, earns]) => {
  const order = paymentOf(bought(through))
  expect(shareOf(order, as)).toBe(earns ? Math.floor(order.fen / 10) : 0)
})
