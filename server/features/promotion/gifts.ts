import { isMobile } from '@/core/text'
import { formatTime } from '@/core/time'
import * as api from '@/features/promotion/gifts/api'
import { Kind } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { forMembers, paged, Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { icon } from '@server/samples/addresses'
import { isShown, refusalTo } from '@server/world/account/blocks'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { priceOf } from '@server/world/courses/courses'
import { owns } from '@server/world/courses/studies'
import { couponOf, couponRow, couponsOf, type HeldCoupon } from '@server/world/money/coupons'
import { holdingsOf } from '@server/world/money/wallet'
import * as world from '@server/world/promotion/gifts'
import { inviteesOf } from '@server/world/promotion/referrals'
import { daysAgo } from '@server/world/state'
import { momentText } from '@server/world/orders/rows'

const ANCHOR = '13800000003'
examples({
  '/pages/min/poster/courseGifts/courseGifts': { as: ANCHOR },
  '/pages/min/poster/giftRecord/giftRecord': { query: { id: world.GIVEN_STOCK }, as: ANCHOR },
})

const STUDY = 5
/** The fields of a gift that its giver and its receiver both see. */
const faceOf = ({ course, grade }: world.GiftStock) =>
  course
    ? { id: course.id, title: course.title, cover_thumb: course.picture, project_type: course.kind }
    : { id: grade!.id, title: `${grade!.title} · 一年`, cover_thumb: icon('vip-2'), grade_id: grade!.id }

function stockRow(stock: world.GiftStock): api.GiftRow {
  const { id, course, grade, copies, expires, passedOn } = stock
  const source = expires ? api.GiftSource.platform : passedOn ? undefined : api.GiftSource.bought
  return {
    ...faceOf(stock),
    order_id: id,
    source,
    price: ((course ? priceOf(course) : grade!.yearPrice) / 100).toFixed(2),
    endtime: expires ? formatTime(expires) : '',
    is: world.isExpired(stock) ? 2 : 1,
    // 9: a gift from the platform, which may only go to people whom the member has brought.
    type: passedOn ? 2 : expires ? 9 : 1,
    num: copies,
    remain: world.leftOf(stock),
    nickname: world.receiversOf(stock).join('、'),
    fa: Number(!!grade),
  }
}

function handoverRow(
  { stock, coupon, giver, receiver, mobile, typed, at, passedOn, copies }: world.Handover,
  viewer: Member,
): api.GiftRow {
  const other = memberById(viewer.id === giver ? receiver : giver)
  const face = stock
    ? faceOf(stock)
    : { id: coupon!.id, title: coupon!.definition.title, cover_thumb: '/static/promotion/voucher.svg' }
  return {
    ...face,
    nickname: other?.nickname ?? '尚未注册',
    ...(typed && { mobile }),
    givetime: momentText(at),
    ...(passedOn && { type: 2, num: copies }),
  }
}

const isOf = (kind: 'course' | 'grade') => (stock?: world.GiftStock) => !!stock?.[kind]

for (const [kind, toGive, received, records] of [
  ['course', api.coursesToGive, api.coursesReceived, api.courseGiftRecords],
  ['grade', api.gradesToGive, api.gradesReceived, api.gradeGiftRecords],
] as const) {
  const fits = isOf(kind)
  forMembers(toGive, (paging, member) => {
    const { count, data } = paged(
      world.giftStocks().filter(stock => stock.owner === member.id && fits(stock)),
      paging,
    )
    return { count, data: data.map(stockRow) }
  })
  forMembers(received, (paging, member) => {
    const { count, data } = paged(
      world.handovers().filter(one => one.receiver === member.id && fits(one.stock)),
      paging,
    )
    return { count, data: data.map(one => handoverRow(one, member)) }
  })
  forMembers(records, ({ order_id, ...paging }, member) => {
    const own = world.handovers().filter(one => one.giver === member.id && same(one.stock?.id, order_id) && fits(one.stock))
    const { count, data } = paged(own, paging)
    return { count, data: data.map(one => handoverRow(one, member)) }
  })
}

/** A trial is meant for whoever got it. */
const mayBeGiven = ({ definition }: HeldCoupon) => definition.kind !== Kind.trial

forMembers(api.couponsToGive, (paging, member) => {
  const { count, data } = paged(couponsOf(member).filter(mayBeGiven), paging)
  return { count, data: data.map(coupon => ({ ...couponRow(coupon), remain: 1, used_count: passedOnBy(member, coupon) })) }
})

const passedOnBy = (member: Member, coupon: HeldCoupon) =>
  world.handovers().filter(one => one.coupon === coupon && one.giver === member.id).length

forMembers(api.couponsReceived, (paging, member) => {
  const received = world.handovers().flatMap(({ coupon, receiver }) => (coupon && receiver === member.id ? [coupon] : []))
  const { count, data } = paged([...new Set(received)], paging)
  const rowOf = (coupon: HeldCoupon) => {
    const gone = coupon.used || coupon.owner !== member.id || coupon.given
    return {
      ...couponRow(coupon),
      status: gone ? 2 : coupon.expiresAt <= daysAgo(0) ? 3 : 1,
      used_count: passedOnBy(member, coupon),
    }
  }
  return { count, data: data.map(rowOf) }
})

forMembers(api.couponGiftRecords, ({ coupons_id, ...paging }, member) => {
  const own = world.handovers().filter(one => one.giver === member.id && same(one.coupon?.id, coupons_id))
  const { count, data } = paged(own, paging)
  return { count, data: data.map(one => handoverRow(one, member)) }
})

forMembers(api.myMembers, (paging, member) => {
  const reachable = inviteesOf(member)
    .flatMap(id => memberById(id) ?? [])
    .filter(({ id, gone }) => !gone && isShown(id))
  const { count, data } = paged(reachable, paging)
  return { count, data: data.map(({ id, nickname }) => ({ id, nickname })) }
})

// Only the whole number finds somebody, so that nobody can leaf through the members.
forMembers(api.searchRecipient, ({ phone }, member) => {
  const found = memberByMobile(phone)
  if (found === member) return refuse('不能赠送给自己')
  return { count: Number(!!found), data: found ? [{ id: found.id, nickname: found.nickname, mobile: phone }] : [] }
})

/** Who gets the gift: the chosen member, or a mobile number, which needn't be registered yet. */
function destination({ member_id, give_mobile, area }: Sent<api.Giving>, giver: Member) {
  const receiver = Number(member_id) ? memberById(member_id) : memberByMobile(give_mobile)
  if (receiver === giver) return refuse('不能赠送给自己')
  if (receiver?.gone || (!receiver && Number(member_id))) return refuse('该用户不存在')
  const refusal = refusalTo(giver.id, receiver?.id)
  if (refusal) return refusal
  if (!receiver && !isMobile(give_mobile, area || undefined)) return refuse('手机号输入错误')
  return { receiver, mobile: receiver?.mobile ?? give_mobile, typed: !receiver || receiver.mobile === give_mobile }
}

const doneFor = (receiver: Member | undefined, what: string) =>
  receiver ? `赠送成功，${what}已送达${receiver.nickname}。` : `赠送成功，对方用该手机号验证码登录即可获取${what}。`

function fromStock(sent: Sent<api.Giving>, giver: Member, kind: 'course' | 'grade') {
  const stock = world.giftStocks().find(one => one.owner === giver.id && same(one.id, sent.order_id) && isOf(kind)(one))
  if (!stock) return refuse('礼物不存在')
  if (world.isExpired(stock)) return refuse('该礼物已过期')
  const copies = sent.type === '2' ? Number(sent.num) : 1
  if (!Number.isInteger(copies) || copies < 1) return refuse('请输入转出数量')
  return copies > world.leftOf(stock) ? refuse('没有剩余数量') : { stock, copies }
}

forMembers(api.giveCourse, (sent, giver) => {
  const taken = fromStock(sent, giver, 'course')
  if (taken instanceof Refusal) return taken
  const to = destination(sent, giver)
  if (to instanceof Refusal) return to
  const course = taken.stock.course!
  if (owns(to.receiver?.id, course.id)) return refuse('对方已拥有该课程')
  if (world.awaits(to.mobile, course)) return refuse('该手机号已有一份此课程待领取')
  world.handOver({ stock: taken.stock, giver: giver.id, typed: to.typed }, to.mobile, to.receiver)
  return { msg: doneFor(to.receiver, '课程') }
})

forMembers(api.giveGrade, (sent, giver) => {
  const taken = fromStock(sent, giver, 'grade')
  if (taken instanceof Refusal) return taken
  const to = destination(sent, giver)
  if (to instanceof Refusal) return to
  const { stock, copies } = taken
  const passedOn = sent.type === '2'
  if (passedOn && stock.grade!.id === STUDY) return refuse('该权益不支持转出')
  if (passedOn && !(to.receiver && 'sisterPoints' in holdingsOf(to.receiver))) return refuse('该手机号尚未在Rozavod注册')
  world.handOver({ stock, giver: giver.id, typed: to.typed, copies, passedOn }, to.mobile, to.receiver)
  return { msg: passedOn ? `已转出${copies}份${stock.grade!.title}给${to.receiver!.nickname}。` : doneFor(to.receiver, '权益') }
})

forMembers(api.giveCoupon, (sent, giver) => {
  const coupon = couponOf(giver, sent.id)
  if (!coupon || !mayBeGiven(coupon)) return refuse('优惠券不存在或已失效')
  const to = destination(sent, giver)
  if (to instanceof Refusal) return to
  world.handOver({ coupon, giver: giver.id, typed: to.typed }, to.mobile, to.receiver)
  return { msg: doneFor(to.receiver, '优惠券'), data: { ui_is_clean: 1 } }
})
