/**
 * Refusals that no screen leads to, but that guard money, stock and other people's records: a stranger asks, or somebody asks
 * for too much, or twice. Each is tested beside the same request as it is granted.
 */
import { beforeEach, expect, test } from 'vitest'
import { grantCoupons } from '@/core/api'
import { main, type Numeric, type Outcome } from '@/core/endpoints'
import { createAppraisalOrder } from '@/features/assessments/testOrders/api'
import { takeGivenCoupon } from '@/features/chat/groups/api'
import { deleteCase } from '@/features/content/cases/api'
import { deleteArticleComment } from '@/features/content/comments/api'
import { publishWork } from '@/features/content/writing/api'
import { changeShelf, OfferKind, ShelfStep } from '@/features/counselling/offers/api'
import { archiveInfo } from '@/features/counselling/visitors/api'
import { cancelEnrolment } from '@/features/courses/enrolled/api'
import { claimFree } from '@/features/courses/purchase/api'
import { recoverPassword, switchAccount } from '@/features/account/credentials/api'
import { startFaceCheck } from '@/features/account/signIn/api'
import { addAfterSale } from '@/features/help/support/api'
import { createActivityOrder } from '@/features/home/banners/api'
import { AGREE, applyForWriteOff, decideWriteOff } from '@/features/kit/notices/api'
import { writeCard } from '@/features/kit/sending/cards'
import { shareTaskPoints } from '@/features/kit/sharing/api'
import { spendTicket } from '@/features/money/admissions/api'
import { claimCoupon } from '@/features/money/coupons/api'
import { returnDeposit } from '@/features/money/deposits/api'
import { cardSms, orderLook, rechargeOrder, storeReceipt } from '@/features/money/payment/api'
import { PayType } from '@/features/money/payment/payTypes'
import { claimVoucher } from '@/features/money/vouchers/api'
import { returnCarDeposit } from '@/features/money/wallet/api'
import { refundBooking } from '@/features/orders/buyers/api'
import { removeFromStore } from '@/features/orders/storeOrders/api'
import { SignKind, signDay } from '@/features/points/dailySignIn/api'
import { confirmReceipt, ExchangeState } from '@/features/points/mall/api'
import { advertKinds } from '@/features/promotion/adverts/api'
import { giveCoupon, giveGrade } from '@/features/promotion/gifts/api'
import { reviewProof } from '@/features/promotion/materials/api'
import { INVITEES_EXPORT, invitees } from '@/features/promotion/referrals/api'
import { commissionOrder, storeCounsellors } from '@/features/stores/affiliation/api'
import { reviseStore } from '@/features/stores/management/api'
import { addressOf } from '@/platform/http'
import { md5 } from '@/platform/md5'
import { readJson } from '@/platform/routes'
import server from '@server/index'
import { writeOffRequests } from '@server/features/orders/writeOff'
import { sayInGroup } from '@server/messaging/chats'
import { memberById, PIN, SMS_CODE, tokenOf } from '@server/world/account/members'
import { cases, works } from '@server/world/content/articles'
import { pieceComments } from '@server/world/content/comments'
import { consultations, Status, useUp } from '@server/world/counselling/consultations'
import { finishNeed, needsClaimedBy } from '@server/world/counselling/needs'
import { Sample } from '@server/world/courses/courses'
import { enrolmentsOf } from '@server/world/courses/enrolments'
import { countInvitee } from '@server/world/courses/studies'
import { placeIn } from '@server/world/kit/regions'
import { cardsOf } from '@server/world/money/wallet'
import { orders, settle } from '@server/world/orders/orders'
import { Seeded } from '@server/world/orders/seeds'
import { exchanges } from '@server/world/points/exchanges'
import { giftStocks } from '@server/world/promotion/gifts'
import { WAITING_PROOF } from '@server/world/promotion/materials'
import { daysAgo, resetWorld } from '@server/world/state'
import { ask } from '@test/asking'

const [CLIENT, COUNSELLOR, ANCHOR, NEWCOMER, NEIGHBOUR] = [1, 2, 3, 4, 201]
type Asking = () => Promise<Outcome>

beforeEach(resetWorld)

const holds = ({ code = 1, error_code = 0 }: Outcome) => Number(code) > 0 && Number(error_code) === 0

const WORK = { title: '海浪', info: '听一会儿', thumb1: '/a.mp4', thumb2: '/a.png' }

/** Exports the client's invitees. Gives the refusal, or nothing where the file itself comes. */
async function inviteesOf(by: number) {
  const body = new URLSearchParams({ member_id: String(CLIENT), access_token: tokenOf(memberById(by)!) })
  const address = `http://local${addressOf('main', INVITEES_EXPORT)}`
  const answer = await (await server.fetch(new Request(address, { method: 'POST', body }))).text()
  return readJson<Outcome>(answer) ?? {}
}

test.for<[what: string, by: (member: number) => Promise<Outcome>, owner: number, stranger: number]>([
  ['whether an order is paid', by => ask(by, orderLook, { sn: enrolmentsOf(memberById(CLIENT)!)[0]!.sn }), CLIENT, COUNSELLOR],
  ["a store's applicants", by => ask(by, storeCounsellors, { store_id: 1, status: 1, page: 1 }), ANCHOR, COUNSELLOR],
  ["a store's commission", by => ask(by, commissionOrder, { store_id: 1, to_member_id: 111, amount: 100 }), ANCHOR, CLIENT],
  ["a store's data", by => ask(by, reviseStore, { id: 1, name: '知远安睡馆' }), ANCHOR, COUNSELLOR],
  ["a store's order", by => ask(by, removeFromStore, { type: 2, ids: storeOrder(), status: 3 }), ANCHOR, COUNSELLOR],
  ['an archive', by => ask(by, archiveInfo, { member_id: NEIGHBOUR }), NEIGHBOUR, CLIENT],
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
  ['a work', by => ask(by, publishWork, { id: works()[0]!.id, ...WORK }), works()[0]!.authorId, NEWCOMER],
  ["the table of one's invitees", inviteesOf, CLIENT, COUNSELLOR],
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

/** Hands in a receipt of the app store for six coins, on an order of this amount. */
async function withReceipt(fen: number) {
  const body = new URLSearchParams({ product: '101', username: await topUp(fen) })
  const sold = await server.fetch(new Request('http://local/local/pay/store', { method: 'POST', body }))
  return ask(CLIENT, storeReceipt, { info: await sold.text() })
}

const pay = main<{ sn: string; pay_type: number; pay_password?: string; bank_id?: Numeric; sms_code?: string }>(
  '/amount/amount_pay',
)
const topUpBy = async (pay_type: number) => ask(CLIENT, pay, { sn: await topUp(600), pay_type, pay_password: md5(PIN) })

async function topUpByCard(sms_code: string) {
  const [sn, bank_id] = [await topUp(600), cardsOf(memberById(CLIENT)!)[0]!.id]
  await ask(CLIENT, cardSms, { sn, bank_id })
  return ask(CLIENT, pay, { sn, pay_type: PayType.card, bank_id, sms_code })
}

function claimCourse(friends: number) {
  for (let guest = 0; guest < friends; guest++) countInvitee(String(Sample.invited), String(CLIENT), 205 + guest)
  return ask(CLIENT, claimFree, { project_id: Sample.invited, from_id: 0 })
}

function verifyAs(id: number) {
  const { name, cardid } = memberById(id)!
  return ask(CLIENT, startFaceCheck, { name, cardid })
}

function giveAway(daysLeft: number) {
  const stock = giftStocks().find(({ owner, grade }) => owner === ANCHOR && grade)!
  stock.expires = daysAgo(-daysLeft)
  return ask(ANCHOR, giveGrade, { order_id: stock.id, member_id: NEWCOMER, type: 1 })
}

async function attend(...names: string[]) {
  let answer: Outcome = {}
  for (const name of names) answer = await ask(NEWCOMER, spendTicket, { evu_id: 4, class_id: 1, name, mobile: '13900000000' })
  return answer
}

function calledOff(secondsUsed: number) {
  const order = consultations().find(({ id }) => id === Seeded.booked)!
  useUp(order, secondsUsed)
  return ask(COUNSELLOR, refundBooking, { sn: order.sn })
}

/** The client offers a coupon in a group, and these members claim it one after the other. */
async function claim(...members: number[]) {
  const card = { title: '', pageUrl: '', imageUrl: '', couponId: 5, from_id: CLIENT }
  sayInGroup(CLIENT, 'circle-1', { type: 'TIMCustomElem', payload: writeCard('coupon', '', card) })
  await ask(CLIENT, takeGivenCoupon, { id: 5 })
  let answer: Outcome = {}
  for (const by of members) answer = await ask(by, claimCoupon, { id: 5, from_id: CLIENT })
  return answer
}

const writeOff = (times: number) => ask(CLIENT, applyForWriteOff, { case_id: 1, times })

/** Agrees to write off six sessions, after a call has spent this time of the same order. */
async function agreeToAll(secondsUsed: number) {
  await writeOff(6)
  const { id, of } = writeOffRequests().at(-1)!
  useUp(of.order, secondsUsed)
  return ask(COUNSELLOR, decideWriteOff, { case_id: id, type: AGREE, remark: '' })
}

/** Switches to an account that somebody else has linked, after its owner has set a new password if `isRecovered`. */
async function switchOver(isRecovered: boolean) {
  const { mobile } = memberById(NEIGHBOUR)!
  if (isRecovered) await ask(undefined, recoverPassword, { mobile, code: SMS_CODE, password: 'a12345678' })
  return ask(COUNSELLOR, switchAccount, { id: 1 })
}

function giveCouponTo(isGone: boolean) {
  memberById(NEIGHBOUR)!.gone = isGone
  return ask(CLIENT, giveCoupon, { id: 1, member_id: NEIGHBOUR })
}

/** Registers for an activity this many times, and pays each time. */
async function register(times: number) {
  const { province_id, city_id, area_id } = placeIn('北京')
  const sent = { active_id: 1, my_name: '林晓', my_mobile: '13800000001', province_id, city_id, area_id }
  const answers = []
  for (let nth = 0; nth < times; nth++) {
    const answer = await ask(CLIENT, createActivityOrder, sent)
    answers.push(answer)
    const order = orders().get(answer.response_data?.lists ?? '')
    if (order) settle(order, PayType.wechat)
  }
  return answers.at(-1)!
}

const deposit = (by: number) => () => {
  needsClaimedBy(memberById(by)!).forEach(need => finishNeed(need))
  return ask(by, returnDeposit, { type: 1, pay_password: PIN })
}

test.for<[what: string, granted: Asking, refused: Asking, told: string]>([
  ['as many coins as the store has sold', () => withReceipt(600), () => withReceipt(3000), '购买凭证无效'],
  ['coins, but not for coins', () => topUpBy(PayType.wechat), () => topUpBy(PayType.coins), '充值不能使用余额支付'],
  [
    'a payment by card with the code that the bank has sent',
    () => topUpByCard(SMS_CODE),
    () => topUpByCard('111111'),
    '短信验证码错误',
  ],
  ['a refund of what is unused', () => calledOff(0), () => calledOff(60), '订单已使用，不可退款'],
  [
    'the coupon that they are the first to claim',
    () => claim(COUNSELLOR),
    () => claim(COUNSELLOR, NEIGHBOUR),
    '该优惠券已被领取',
  ],
  ['as many sessions written off as are left', () => writeOff(6), () => writeOff(7), '剩余可核销次数不足'],
  ['agreement to as many as are still left', () => agreeToAll(0), () => agreeToAll(3600), '剩余可核销次数不足'],
  ['a place in an activity', () => register(1), () => register(2), '林晓已报名该活动'],
  ['a deposit that was paid', deposit(ANCHOR), deposit(CLIENT), '该款项当前不可退还'],
  ['a course for enough friends', () => claimCourse(1), () => claimCourse(0), '邀请人数还不够'],
  ['to a linked account until its password is recovered', () => switchOver(false), () => switchOver(true), '该账号不能切换'],
  ['rid of a coupon, but not to who is gone', () => giveCouponTo(false), () => giveCouponTo(true), '该用户不存在'],
  [
    'a list by a choice that it knows',
    () => ask(CLIENT, advertKinds, { area: 1 }),
    () => ask(CLIENT, advertKinds, { area: '__proto__' }),
    '不支持的内容：__proto__',
  ],
  ['verified anew, but as nobody else', () => verifyAs(CLIENT), () => verifyAs(COUNSELLOR), '姓名或身份证号与实名信息不一致'],
  ['a gift while it is valid', () => giveAway(1), () => giveAway(-1), '该礼物已过期'],
  ['as many tickets as there are', () => attend('小林', '小周'), () => attend('小林', '小周', '小吴'), '门票已用完'],
  [
    'as many vouchers as there are',
    () => ask(CLIENT, claimVoucher, { id: 41 }),
    () => ask(CLIENT, claimVoucher, { id: 42 }),
    '该代金券已领完',
  ],
])('one gets %s', async ([, granted, refused, told]) => {
  expect(Object.values(await refused())).toContain(told)
  resetWorld()
  expect(holds(await granted())).toBe(true)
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
  order_id: String(Seeded.unused),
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
  ['a share earns points', () => ask(NEWCOMER, shareTaskPoints, { type: 1 }), '今日分享任务已完成'],
  ['a coupon comes as a reward', () => ask(NEWCOMER, grantCoupons, { mode: 1, member_id: 0 }), '暂无可领取的优惠券'],
])('%s once', async ([, asking, told]) => {
  expect(holds(await asking())).toBe(true)
  expect(Object.values(await asking())).toContain(told)
})
