import { beforeEach, expect, test } from 'vitest'
import { DemandState } from '@/features/counselling/needs/api'
import { addAfterSale, workOrderDetail, WorkOrderStatus } from '@/features/help/support/api'
import { withdrawals, WithdrawalState } from '@/features/money/earnings/api'
import { ask } from '@test/asking'
import { SeededNeed } from './features/counselling/needSeeds'
import { afterSales } from './world/orders/afterSales'
import server from './index'
import { decide } from './reviews'
import { memberById } from './world/account/members'
import { inboxOf } from './world/chat/notices'
import { finish } from './world/counselling/consultationSteps'
import { consultations, isUsable, Refund, Status } from './world/counselling/consultations'
import { needById } from './world/counselling/needs'
import { Sample } from './world/courses/courses'
import { owns } from './world/courses/studies'
import { bills } from './world/money/wallet'
import { orders } from './world/orders/orders'
import { Seeded } from './world/orders/seeds'
import { resetWorld } from './world/state'

beforeEach(resetWorld)

const [CLIENT, COUNSELLOR] = [1, 2]
const consultation = (id: number) => consultations().find(order => order.id === id)!

/** Gives the request's id. */
async function complain(kind: 1 | 2 | 12, order: number) {
  const about = { order_type: String(kind), order_id: String(order), reason_id: kind * 100 + 1 }
  const answer = await ask(CLIENT, addAfterSale, { ...about, content: '', thumb: '', audio: '', mobile: '' })
  expect(answer.code).toBe(1)
  return afterSales().at(-1)!.id
}

test('a passed after-sale request refunds what was paid, and takes the share back from who has it', async () => {
  const order = consultation(Seeded.threeMinutes)
  finish(order)
  const [client, seller] = [memberById(CLIENT)!, memberById(COUNSELLOR)!]
  const before = [client.coins, seller.amount]
  decide('afterSale', await complain(2, order.id))
  expect([client.coins - before[0]!, before[1]! - seller.amount]).toEqual([order.fen, Math.floor(order.fen * 0.8)])
  expect([order.status, order.refund]).toEqual([Status.refunded, Refund.none])
  expect([CLIENT, COUNSELLOR].map(id => inboxOf(id).notices[0]!.text)).toEqual([
    `“${order.title}”的售后申请已通过，¥${order.fen / 100}.00 已原路退回。`,
    expect.stringMatching(/^林晓购买了.*，售后已通过，费用已退还，您的收益退回/),
  ])
})

test('a refunded course is nobody’s any more', async () => {
  const course = [...orders().values()].find(order => order.sn === 'Q2026000104')!
  decide('afterSale', await complain(1, course.id))
  expect([course.status, owns(CLIENT, Sample.owned)]).toEqual(['refunded', false])
})

test('a work order gets the reviewer’s words', async () => {
  decide('workOrder', 3, '时间已补回')
  const { data } = await ask(CLIENT, workOrderDetail, { work_id: 3 })
  expect(data).toMatchObject({ status: WorkOrderStatus.processed, result_content: '时间已补回' })
  expect(inboxOf(CLIENT).notices[0]!.text).toBe('您的工单有了回复：时间已补回')
})

test('a rejected request lets its order go on', async () => {
  const order = consultation(Seeded.underReview)
  expect(isUsable(order)).toBe(false)
  decide('afterSale', 1, '通话记录完整')
  expect([isUsable(order), order.refund]).toEqual([true, Refund.refused])
  expect(inboxOf(CLIENT).notices[0]!.text).toBe(`“${order.title}”的售后申请未通过审核：通话记录完整`)
  expect(inboxOf(COUNSELLOR).notices[0]!.text).toBe(`“${order.title}”的售后申请未通过，订单照常进行。`)

  const need = needById(SeededNeed.inService)!
  decide('afterSale', await complain(12, need.id), '咨询师已按约联系')
  expect([need.detail.state, need.status]).toEqual([DemandState.inService, 'paid'])
})

test('a rejected withdrawal goes back where it came from, with a bill; a passed one is paid', async () => {
  const member = memberById(COUNSELLOR)!
  const before = member.amount
  expect(decide('withdrawal', 1, '账户姓名不一致')).toBe(true)
  expect([member.amount - before, bills()[0]]).toMatchObject([30_000, { title: '提现退回', direction: 'in', fen: 30_000 }])
  expect(decide('withdrawal', 1)).toBe(false)
  decide('withdrawal', 3)
  const { response_data } = await ask(COUNSELLOR, withdrawals, { page: 1, limit: 10, num: 10 })
  const states = response_data!.lists.map(({ id, status, remark }) => ({ id, status, remark }))
  expect(states).toMatchObject([
    { id: 1, status: WithdrawalState.refused, remark: '账户姓名不一致' },
    {},
    { status: WithdrawalState.paid },
    {},
    {},
    {},
  ])
})

test('the page shows no whole identity number, and asks for the reason of a rejection', async () => {
  const post = (form: object) =>
    server.fetch(new Request('http://local/local/review', { method: 'POST', body: new URLSearchParams({ ...form }) }))
  const read = async (form: object) => (await post(form)).text()
  expect(await read({})).toMatch(/110101\*{8}0025/)
  expect(await read({ kind: 'afterSale', id: 1, verdict: 'reject', reason: ' ' })).toContain('A rejection needs a reason.')
  expect(await read({ kind: 'afterSale', id: 1, verdict: 'pass' })).toContain('Passed.')
  expect(consultation(Seeded.underReview).status).toBe(Status.refunded)
})

test('what an applicant sends as a picture is opened only where it is one of the web', async () => {
  await complain(2, Seeded.threeMinutes)
  afterSales().at(-1)!.thumb = '/sample/face/1.svg,javascript:alert(1)'
  const page = await (await server.fetch(new Request('http://local/local/review'))).text()
  expect([page.includes('href="/sample/face/1.svg"'), page.includes('href="javascript:')]).toEqual([true, false])
})
