/**
 * What guards money, stock and somebody else's records, where no screen leads into the refusal: asked by a stranger, for too
 * much, and twice. Each stands beside the same request as it is granted.
 */
import { beforeEach, expect, test } from 'vitest'
import { main, type Outcome } from '@/core/endpoints'
import { createAppraisalOrder } from '@/features/assessments/testOrders/api'
import { deleteCase } from '@/features/content/cases/api'
import { deleteArticleComment } from '@/features/content/comments/api'
import { changeShelf, OfferKind, ShelfStep } from '@/features/counselling/offers/api'
import { archiveInfo } from '@/features/counselling/visitors/api'
import { cancelEnrolment } from '@/features/courses/enrolled/api'
import { addAfterSale } from '@/features/help/support/api'
import { applyForWriteOff } from '@/features/kit/notices/api'
import { spendTicket } from '@/features/money/admissions/api'
import { orderLook, rechargeOrder, storeReceipt } from '@/features/money/payment/api'
import { PayType } from '@/features/money/payment/payTypes'
import { claimVoucher } from '@/features/money/vouchers/api'
import { returnCarDeposit } from '@/features/money/wallet/api'
import { removeFromStore } from '@/features/orders/storeOrders/api'
import { SignKind, signDay } from '@/features/points/dailySignIn/api'
import { confirmReceipt, ExchangeState } from '@/features/points/mall/api'
import { reviewProof } from '@/features/promotion/materials/api'
import { invitees } from '@/features/promotion/referrals/api'
import { commissionOrder, storeCounsellors } from '@/features/stores/affiliation/api'
import { md5 } from '@/platform/md5'
import server from '@server/index'
import { memberById, PIN } from '@server/world/account/members'
import { cases } from '@server/world/content/articles'
import { pieceComments } from '@server/world/content/comments'
import { consultations, Status } from '@server/world/counselling/consultations'
import { enrolmentsOf } from '@server/world/courses/enrolments'
import { orders, settle } from '@server/world/orders/orders'
import { Seeded } from '@server/world/orders/seeds'
import { exchanges } from '@server/world/points/exchanges'
import { WAITING_PROOF } from '@server/world/promotion/materials'
import { resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER, VISITED] = [1, 2, 3, 4, 201]
type Asking = () => Promise<Outcome>

beforeEach(resetWorld)

const holds = ({ code = 1, error_code = 0 }: Outcome) => Number(code) > 0 && Number(error_code) === 0

test.for<[what: string, by: (member: number) => Promise<Outcome>, owner: number, stranger: number]>([
  ['whether an order is paid', by => ask(by, orderLook, { sn: enrolmentsOf(memberById(CLIENT)!)[0]!.sn }), CLIENT, COUNSELLOR],
  ["a store's applicants", by => ask(by, storeCounsellors, { store_id: 1, status: 1, page: 1 }), ANCHOR, COUNSELLOR],
  ["a store's commission", by => ask(by, commissionOrder, { store_id: 1, to_member_id: 111, amount: 100 }), ANCHOR, CLIENT],
  ["a store's order", by => ask(by, removeFromStore, { type: 2, ids: storeOrder(), status: 3 }), ANCHOR, COUNSELLOR],
  ['an archive', by => ask(by, archiveInfo, { member_id: VISITED }), VISITED, CLIENT],
  ['whom a member has brought', by => ask(by, invitees, { from_member_id: CLIENT }), CLIENT, NEWCOMER],
  [
    'a comment',
    by => ask(by, deleteArticleComment, { id: pieceComments().find(({ authorId }) => authorId === COUNSELLOR)?.id }),
    COUNSELLOR,
    CLIENT,
  ],
  ['a case', by => ask(by, deleteCase, { id: cases()[0]!.id }), cases()[0]!.authorId, NEWCOMER],
  [
    'a service on the shelf',
    by => ask(by, changeShelf, { mode: OfferKind.service, types: ShelfStep.takeOff, object_id: 1002 }),
    COUNSELLOR,
    ANCHOR,
  ],
  ['an enrolment', by => ask(by, cancelEnrolment, { order_id: enrolmentsOf(memberById(CLIENT)!)[0]!.id }), CLIENT, COUNSELLOR],
])('%s is for whom it concerns', async ([, by, owner, stranger]) => {
  expect(holds(await by(stranger))).toBe(false)
  expect(holds(await by(owner))).toBe(true)
})

const storeOrder = () => consultations().find(order => order.storeId === 1 && order.status === Status.finished)!.id

async function topUp(fen: number) {
  const { response_data } = await ask(CLIENT, rechargeOrder, { amount: fen, amount_giving: 0 })
  return response_data!.sn
}

/** The store has sold six coins. */
async function withReceipt(fen: number) {
  const body = new URLSearchParams({ product: '101', username: await topUp(fen) })
  const sold = await server.fetch(new Request('http://local/local/pay/store', { method: 'POST', body }))
  return ask(CLIENT, storeReceipt, { info: await sold.text() })
}

async function topUpBy(pay_type: number) {
  const pay = main<{ sn: string; pay_type: number; pay_password: string }>('/amount/amount_pay')
  return ask(CLIENT, pay, { sn: await topUp(600), pay_type, pay_password: md5(PIN) })
}

async function attend(...names: string[]) {
  let answer: Outcome = {}
  for (const name of names) answer = await ask(NEWCOMER, spendTicket, { evu_id: 4, class_id: 1, name, mobile: '13900000000' })
  return answer
}

test.for<[what: string, enough: Asking, tooMuch: Asking, told: string]>([
  ['coins that the store has sold', () => withReceipt(600), () => withReceipt(3000), '购买凭证无效'],
  ['coins for coins', () => topUpBy(PayType.wechat), () => topUpBy(PayType.coins), '充值不能使用余额支付'],
  ['tickets', () => attend('小林', '小周'), () => attend('小林', '小周', '小吴'), '门票已用完'],
  ['vouchers', () => ask(CLIENT, claimVoucher, { id: 41 }), () => ask(CLIENT, claimVoucher, { id: 42 }), '该代金券已领完'],
])('no more %s than there are', async ([, enough, tooMuch, told]) => {
  expect(await tooMuch()).toMatchObject({ code: 0, msg: told })
  resetWorld()
  expect(holds(await enough())).toBe(true)
})

const TODAY = () => new Date().toLocaleDateString('sv')
const shipped = () => exchanges().find(({ status, waybill }) => status !== ExchangeState.waiting && waybill)!.id

async function buyTest() {
  const answer = await ask(CLIENT, createAppraisalOrder, { appraisal_id: 8 })
  const order = orders().get(answer.response_data?.sn ?? '')
  if (order) settle(order, PayType.wechat)
  return answer
}

const complaint = {
  order_id: String(Seeded.anHour),
  order_type: '2',
  reason_id: 201,
  content: '没有开始',
  thumb: '',
  audio: '',
  mobile: '',
}

test.for<[what: string, asking: Asking, told: string]>([
  ['a deposit goes back', () => ask(ANCHOR, returnCarDeposit, undefined), '没有可退还的押金'],
  ['an enrolment is paid back', () => ask(CLIENT, cancelEnrolment, { order_id: 7200 }), '该报课已不能取消'],
  ['a day is signed', () => ask(NEWCOMER, signDay, { type: SignKind.today, time: TODAY() }), '这一天已经签到过了'],
  ['goods are received', () => ask(CLIENT, confirmReceipt, { order_id: shipped() }), '该商品尚未发货或已确认收货'],
  ['sessions are written off', () => ask(CLIENT, applyForWriteOff, { case_id: 1, times: 1 }), '已有核销申请等待处理'],
  ['a proof is judged', () => ask(COUNSELLOR, reviewProof, { id: WAITING_PROOF, status: 1 }), '该提交已审核'],
  ['a refund is asked for', () => ask(CLIENT, addAfterSale, complaint), '该订单已申请售后，请耐心等待处理'],
  ['a test is bought', buyTest, '您已购买该测评'],
])('%s once', async ([, asking, told]) => {
  expect(holds(await asking())).toBe(true)
  expect(Object.values(await asking())).toContain(told)
})
