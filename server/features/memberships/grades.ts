import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/memberships/grades/api'
import { Kind } from '@/features/money/coupons/kinds'
import type { Route } from '@/platform/pageTable'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { icon } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import {
  daysUntil,
  type Grade,
  grantGrade,
  heldGrade,
  isBeneath,
  outranks,
  type Plan,
  planById,
  PLANS,
  SOLD_GRADES,
  soldGrade,
  startGrade,
  YEAR,
} from '@server/world/memberships/memberships'
import { BIRTHDAY_RATE, hasBirthday, rateOfGrade } from '@server/world/money/buyers'
import { type OnOrder, withCoupon } from '@server/world/money/coupons'
import { createOrder, nobody, type OrderKind, paidOrdersOf, seedOrders } from '@server/world/orders/orders'
import { shopIdOf, type ThroughShop } from '@server/world/stores/shops'

const NO_GRADE = refuse('会员等级不存在')
const [GOLD, DIAMOND] = SOLD_GRADES as [Grade, Grade]

const discount = (grade: Grade) => `${rateOfGrade(grade.id)}折`
const PERKS: { title: string; emblem: string; url: Route; value(grade: Grade): string }[] = [
  { title: '咨询折扣', emblem: 'chat-3-fill', url: '/pages/home/MyConsultingRoom/MyConsultingRoom', value: discount },
  { title: '课程折扣', emblem: 'book-2-fill', url: '/pages/new_class/index', value: discount },
  { title: '套餐折扣', emblem: 'gift-fill', url: '/pages/home/MyConsultingRoom/MyConsultingRoom', value: discount },
  { title: '生日礼遇', emblem: 'cake-fill', url: '/pages/new_class/index', value: () => `课程再享${BIRTHDAY_RATE}折` },
  { title: '会员标识', emblem: 'vip-2-fill', url: '/pages/min/index', value: grade => grade.title },
  { title: '个人商城', emblem: 'store-2-fill', url: '/pages/min/index', value: () => '免费开通' },
]

function stepTo(grade: Grade, member?: Member) {
  const held = soldGrade(member && heldGrade(member.id)?.grade.id)
  if (!held || outranks(held, grade)) return 0
  return held === grade ? api.Step.renewal : api.Step.upgrade
}

const gradeRow = (grade: Grade, member?: Member) => ({
  grade_id: grade.id,
  grade_title: grade.title,
  is_up: stepTo(grade, member),
})

forMembers(api.plainGrades, (_, member) => ({ data: SOLD_GRADES.map(grade => gradeRow(grade, member)) }))
forMembers(api.perkTitles, () => ({ data: PERKS.map(({ title }) => ({ title })) }))

// Whoever follows a friend's link sees what it is about before they sign in.
answer(api.gradeTabs, (_, member) => {
  const held = member && heldGrade(member.id)
  return {
    is_birthday: Number(!!member && hasBirthday(member)),
    data: [DIAMOND, GOLD].map(grade => ({
      ...gradeRow(grade, member),
      grade_bg: `/static/memberships/grade-${grade.id}.svg`,
      endtime: held?.grade === grade ? formatTime(held.end) : '',
      power_txt: `尊享${PERKS.length}项特权`,
      vip_power: PERKS.map(({ title, emblem, url, value }) => ({
        mold_title: title,
        power_thumb: icon(emblem),
        power_data: value(grade),
        power_status: 1,
        url,
      })),
      txt: '把这份陪伴分享给你在乎的人',
      xx: Number(!member || !isBeneath(grade, member.id)),
    })),
  }
})

/** The year of a higher grade is an upgrade: it lasts at least as long as the time that is left, whose worth is taken off. */
function quoteFor(plan: Plan, member?: Member) {
  const held = member && heldGrade(member.id)
  if (held && plan.days === YEAR && stepTo(plan.grade, member) === api.Step.upgrade) {
    const left = daysUntil(held.end)
    const days = Math.max(YEAR, left)
    const fen = Math.round((plan.grade.yearPrice * days - held.grade.yearPrice * left) / YEAR)
    return { days, fen, birthdaySaving: 0, upgradedEnd: held.end }
  }
  const fen = member && hasBirthday(member) ? (plan.price * BIRTHDAY_RATE) / 10 : plan.price
  return { days: plan.days, fen, birthdaySaving: plan.price - fen }
}

answer(api.gradePlans, ({ grade_id }, member) => {
  const grade = soldGrade(grade_id)
  if (!grade) return NO_GRADE
  const data = PLANS.filter(plan => plan.grade === grade).map(plan => {
    const { fen } = quoteFor(plan, member)
    return { id: plan.id, title: plan.title, total_price: fen / 100, scribe_price: plan.formerPrice / 100, pay_price: fen }
  })
  if (stepTo(grade, member) !== api.Step.upgrade) return { data }
  const { id, total_price, pay_price } = data[0]!
  return { code: api.UPGRADE_QUOTED, news: { id }, payprice: total_price, pay_price }
})

interface Bought extends OnOrder, ThroughShop {
  couponSaving?: number
  plan: Plan
  days: number
  birthdaySaving?: number
  /** Only for an upgrade: when the old membership ends, which decides the price. */
  upgradedEnd?: number
  /** Who has shared the link to it. */
  sharer?: number
}

const BENEATH = '您已是更高等级的会员'

const vipOrder: OrderKind<Bought> = {
  promoted: ({ detail: { sharer } }) => ({ sharer }),
  obstacle({ detail, listFen }, buyer) {
    if (isBeneath(detail.plan.grade, buyer.id)) return BENEATH
    const { upgradedEnd, fen } = quoteFor(detail.plan, buyer)
    if (upgradedEnd !== detail.upgradedEnd) return '会员状态已变化，请重新下单'
    // What is left of the old membership is worth less each day.
    if (upgradedEnd && fen !== listFen) return '升级价格每天更新，请重新下单'
  },
  paid({ detail }, buyer) {
    // An upgrade's price has taken off the time that was left.
    const grant = detail.upgradedEnd ? startGrade : grantGrade
    grant(buyer.id, detail.plan.grade, detail.days)
  },
  concerns: nobody,
}

// Whether it is an upgrade follows from what the buyer holds, whatever `is_up` says: a live room always sends 0.
forMembers(api.orderVip, ({ id, coupons_id, small_shop_id, from_user_id }, buyer) => {
  const plan = planById(id)
  if (!plan) return refuse('请选择会员套餐')
  if (isBeneath(plan.grade, buyer.id)) return refuse(BENEATH)
  const { fen, ...terms } = quoteFor(plan, buyer)
  const due = withCoupon(buyer, coupons_id, { kind: Kind.membership, fen })
  if (due instanceof Refusal) return due
  const order = createOrder(vipOrder, buyer, {
    title: `开通${plan.grade.title}`,
    listFen: fen,
    fen: due.fen,
    detail: {
      plan,
      ...terms,
      couponId: due.coupon?.id,
      couponSaving: fen - due.fen,
      shopId: shopIdOf(small_shop_id),
      sharer: memberById(from_user_id)?.id,
    },
  })
  return { response_data: { sn: order.sn, price: order.fen } }
})

forMembers(api.vipOrders, ({ page, pageSize }, member) => {
  const own = paidOrdersOf(vipOrder).filter(order => order.member === member.id)
  return {
    data: paged(own, { page, limit: pageSize }).data.map(({ sn, fen, paidAt, detail }) => ({
      sn,
      grade_id: detail.plan.grade.id,
      grade_title: detail.plan.grade.title,
      vip_type: detail.upgradedEnd ? '升级' : detail.plan.title,
      price: formatPrice(fen),
      is_old: 2,
      birthday: formatPrice(detail.birthdaySaving ?? 0),
      bargain_price: formatPrice(detail.couponSaving ?? 0),
      days: detail.days,
      pay_time: formatTime(paidAt, 'YYYY-MM-DD HH:MM'),
    })),
  }
})

seedOrders<Bought>(() =>
  [
    { id: 2301, member: 2, plan: planById(11)!, days: 165 },
    { id: 2302, member: 3, plan: planById(21)!, days: 125 },
  ].map(({ plan, ...seed }) => ({
    ...seed,
    kind: vipOrder,
    status: 'paid',
    title: `开通${plan.grade.title}`,
    fen: plan.price,
    detail: { plan, days: plan.days },
  })),
)

examples({
  '/pages/vipinfo/index/index': { query: { from_user_id: 2 }, visitors: true },
  '/pages/vipinfo/index/order': { as: '13800000002' },
  '/pages/vipinfo/index/index-new': { as: '13800000002' },
})
