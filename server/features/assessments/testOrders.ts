/** A test's page, its order, and the two ways to a locked report: invitations and payment. */
import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import { testInvitation } from '@/features/account/registration/api'
import * as api from '@/features/assessments/testOrders/api'
import { routeText } from '@/platform/routes'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { refreshScreensOf } from '@server/messaging/pushes'
import { examples } from '@server/routeList'
import { banner } from '@server/samples/addresses'
import { isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { type Evaluation, evaluationById } from '@server/world/assessments/evaluations'
import { isReading } from '@server/world/assessments/readings'
import {
  GUESTS_NEEDED,
  guestsOf,
  isUnlocked,
  latestSubmission,
  mayStillInvite,
  shareNote,
  testGuests,
  type TestGuest,
  testOf,
  WINDOW_DAYS,
  windowEnd,
} from '@server/world/assessments/submissions'
import { hasBought, isPaidFor, savingOf, testOrder } from '@server/world/assessments/testOrders'
import { couponOf, couponsOf, Def } from '@server/world/money/coupons'
import { tellParty } from '@server/world/chat/notices'
import { escaped } from '@server/world/help/documents'
import { createOrder, type Order } from '@server/world/orders/orders'
import { daysAgo, nextId, state } from '@server/world/state'
import { chargeOf } from './evaluations'
import { orderReading } from './readings'

examples({
  '/pages/Populardetails/index': { query: { id: 3 }, visitors: true },
  '/pages/result/index': { query: { id: 8 } },
})

export const NO_TEST = refuse('测评不存在或已下架')
const NOT_ANSWERED = refuse('请先完成测评')

const offerOf = (test: Evaluation): api.TestOffer => ({
  title: test.title,
  thumb: test.picture,
  detail_banner: banner(test.id, test.title),
  is_charge: chargeOf(test),
  price: String(test.price),
  original_price: test.formerPrice ?? 0,
})

const describe = ({ title, scale }: Evaluation) =>
  `<p><img src="${banner(7, title)}"></p><h3>量表说明</h3><p>${scale}</p><p>答案没有对错，结果仅供自我了解，不能代替诊断。</p>`

answer(api.evaluationDetail, ({ id }, member) => {
  const test = evaluationById(id)
  if (!test || test.legacy) return NO_TEST
  return {
    response_data: {
      ...offerOf(test),
      id: test.id,
      gauge_id: test.scale ? test.id : 0,
      content: test.scale ? escaped(describe(test)) : '',
      buy_type: test.sale === 'after' ? '2' : '1',
      is_pay: Number(!!member && isPaidFor(member.id, test.id)),
      count: test.questions.length,
      browse: test.timesTaken,
      theory: [banner(test.id + 3, '凭第一感觉作答', '答案没有对错'), banner(test.id + 6, '结果仅供参考', '它不能代替专业诊断')],
      iscoupons: 1,
    },
  }
})

forMembers(api.autoSelectCoupon, ({ appraisal_id }, member) => {
  const test = evaluationById(appraisal_id)
  if (!test) return NO_TEST
  const { price } = test
  const [best] = couponsOf(member)
    // A reading pass pays for any test, so its owner alone decides on which to spend it.
    .filter(coupon => coupon.definition !== Def.readingPass && savingOf(coupon, price))
    .sort((a, b) => savingOf(b, price) - savingOf(a, price))
  const total_price = (price - savingOf(best, price)) / 100
  return { data: { coupon_id: best?.id ?? 0, coupon_price: best?.definition.value ?? 0, total_price } }
})

export function orderTest(buyer: Member, test: Evaluation | undefined, couponId = '', sharerId = '') {
  if (!test) return NO_TEST
  if (!test.price) return refuse('该测评无需购买')
  if (isPaidFor(buyer.id, test.id)) return refuse('您已购买该测评')
  if (test.sale === 'after') {
    const submission = latestSubmission(buyer.id, test.id)
    if (!submission) return NOT_ANSWERED
    if (isUnlocked(submission)) return refuse('报告已解锁，无需支付')
  }
  const coupon = couponOf(buyer, couponId)
  const saving = savingOf(coupon, test.price)
  if (Number(couponId) && !saving) return refuse('该优惠券不能用于此测评')
  return createOrder(testOrder, buyer, {
    title: `购买测评：${test.title}`,
    fen: test.price - saving,
    listFen: test.price,
    detail: { testId: test.id, couponId: coupon?.id, sharer: memberById(sharerId)?.id },
  })
}

export const placed = (order: Order | Refusal) =>
  order instanceof Refusal ? order : { code: api.PLACED, response_data: { sn: order.sn, price: order.fen } }

forMembers(api.createAppraisalOrder, (fields, member) => {
  const { appraisal_id, coupon_id, from_id } = fields
  return placed(
    isReading(appraisal_id) ? orderReading(member, fields) : orderTest(member, evaluationById(appraisal_id), coupon_id, from_id),
  )
})

/** How often a member's invitation to a test was looked at. */
const views = state(() => new Map([['1 8', 3]]))

answer(api.logInvitationView, ({ appraisal_id, member_id }, viewer) => {
  const [inviter, test] = [memberById(member_id), evaluationById(appraisal_id)]
  if (!inviter || !test || inviter === viewer) return
  const key = `${inviter.id} ${test.id}`
  views().set(key, (views().get(key) ?? 0) + 1)
})

forMembers(testInvitation, ({ type, appraisal_id, member_id }, { id: guestId }) => {
  const [inviterId, testId] = [memberById(member_id)?.id, evaluationById(appraisal_id)?.id]
  if (!inviterId || !testId || inviterId === guestId) return refuse('邀请已失效')
  const known = testGuests().find(one => one.testId === testId && one.inviterId === inviterId && one.guestId === guestId)
  if (known && type === '1') return refuse('您已经帮好友助力过了', 2)
  const report = latestSubmission(inviterId, testId)
  const wasLocked = report && !isUnlocked(report)
  const guest: TestGuest = known ?? { testId, inviterId, guestId, at: daysAgo(0) }
  const isNews = !known || (type === '2' && !known.loggedIn)
  Object.assign(guest, type === '1' ? { registered: true } : { loggedIn: true, lastOpened: nextId() })
  if (!known) testGuests().push(guest)
  if (wasLocked && isUnlocked(report)) {
    const text = `好友已帮您解锁《${testOf(report).title}》的报告，现在就可以查看。`
    tellParty(
      inviterId,
      { title: '测评报告已解锁', text },
      routeText('/pages/Personalreport/index', { id: testId, submit_id: report.id }),
    )
  } else if (isNews) refreshScreensOf(inviterId)
})

function guestRow({ guestId, at, loggedIn }: TestGuest): api.Guest {
  const { head_img, nickname } = memberById(guestId)!
  return { head_img, nickname, created_time: formatTime(at, 'YYYY-MM-DD HH:MM'), is_login: Number(!!loggedIn) }
}

forMembers(api.evaluationPreview, ({ appraisal_id }, member) => {
  const submission = latestSubmission(member.id, appraisal_id)
  if (!submission) return NOT_ANSWERED
  const test = testOf(submission)
  const guests = guestsOf(submission)
  const invites = mayStillInvite(submission) || guests.length > 0
  return {
    response_data: {
      ...offerOf(test),
      is_pay: Number(hasBought(member.id, test.id)),
      is_active: Number(isUnlocked(submission)),
      share_num: invites ? GUESTS_NEEDED : 0,
      share_end: mayStillInvite(submission) ? windowEnd(submission) : 0,
      count: views().get(`${member.id} ${test.id}`) ?? 0,
      register_num: guests.filter(guest => guest.registered).length,
      login_num: guests.filter(guest => guest.loggedIn).length,
      share_log: guests.filter(({ guestId }) => isShown(guestId)).map(guestRow),
      txt1: '邀请好友，免费看报告',
      txt2: `<p>${WINDOW_DAYS}天内有<b>${GUESTS_NEEDED}位</b>好友通过你的链接注册或登录，即可省下${formatPrice(test.price)}元。好友看不到你的答案。</p>`,
      txt3: `<p>${shareNote(submission) || '报告已解锁'}</p>`,
    },
  }
})
