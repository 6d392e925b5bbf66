import * as api from '@/features/courses/purchase/api'
import { GoodsType } from '@/features/live/commerce/api'
import { giftCopiesPrice } from '@/features/money/checkout/api'
import { CourseMode } from '@/features/money/checkout/purchase'
import { Kind } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { type Member, memberById } from '@server/world/account/members'
import { isShown } from '@server/world/account/blocks'
import { ifOnShelf } from '@server/world/counselling/shelf'
import * as sales from '@server/world/courses/courseOrders'
import { copiesPrice, groupPrice, roomPrice, singlePrice } from '@server/world/courses/coursePrices'
import { courseById, groupOfferOf, priceOf } from '@server/world/courses/courses'
import { owns, studiesOf, type Study } from '@server/world/courses/studies'
import { bindToSale, orderedFrom, runningSale, soldInRoomAs } from '@server/world/live/shelves'
import { friendsWithBirthday } from '@server/world/money/buyers'
import { withCoupon } from '@server/world/money/coupons'
import { createOrder, type Order, nobody, type OrderKind, orderOf } from '@server/world/orders/orders'
import { daysAgo, nextId } from '@server/world/state'
import { shopIdOf } from '@server/world/stores/shops'
import { NO_COURSE } from './courses'

const NO_SUCH_NUMBER = refuse('购买数量不正确')

export const placed = ({ sn, fen }: Order) => ({ sn, price: fen })

/** The course, if it is sold to this member. */
function onSale(member: Member, id: unknown) {
  const course = ifOnShelf(courseById(id))
  if (!course) return NO_COURSE
  return course.insidersOnly && !member.is_belvaneren ? refuse('该课程仅限内部成员购买') : course
}

/** The course, if this member may buy it for themself. */
export function forOneself(member: Member, id: unknown) {
  const course = onSale(member, id)
  if (course instanceof Refusal) return course
  if (course.teacherId === member.id) return refuse('不能购买自己的课程')
  return owns(member.id, course.id) ? refuse(sales.OWNED) : course
}

type Fields = Partial<Record<string, string>>

const through = (fields: Fields): sales.Through => ({
  sharer: Number(fields.from_id) || 0,
  shopId: shopIdOf(fields.small_shop_id),
  article: Number(fields.article_id) || 0,
  promotion: Number(fields.tuiguang) || 0,
  referrerMobile: fields.tj_phone,
  invitation: same(fields.is_project_invite, 1),
})

/** `price` is what is due before the coupon. */
function order<Detail extends sales.Sale>(kind: OrderKind<Detail>, buyer: Member, fields: Fields, price: number, sale: Detail) {
  const due = withCoupon(buyer, fields.bargain_id, { kind: Kind.course, fen: price })
  if (due instanceof Refusal) return due
  const { course, copies = 1 } = sale
  const detail = { ...through(fields), ...sale, couponId: due.coupon?.id }
  return placed(createOrder(kind, buyer, { ...sales.billed(course), fen: due.fen, listFen: priceOf(course) * copies, detail }))
}

const within = <Place extends string>(place: Place, result: api.PlacedOrder | Refusal) =>
  result instanceof Refusal ? result : ({ [place]: result } as Record<Place, api.PlacedOrder>)

forMembers(api.ownOrder, (fields, buyer) => {
  const course = forOneself(buyer, fields.project_id)
  if (course instanceof Refusal) return course
  const entry = orderedFrom(fields, GoodsType.course, course.id)
  const sale = runningSale(entry)
  const inRoom = soldInRoomAs(fields, course.id, GoodsType.course, GoodsType.platformCourse)
  const usual = () => (inRoom ? roomPrice(course, buyer, inRoom) : singlePrice(course, buyer, CourseMode.own))
  const price = sale?.fen ?? usual()
  // A flash sale takes no coupon: one that was chosen before it began stays unspent.
  const result = order(sales.courseOrder, buyer, sale ? { ...fields, bargain_id: '' } : fields, price, { course })
  if (!(result instanceof Refusal)) bindToSale(orderOf(buyer, result.sn)!, entry)
  return within('response_data', result)
})

forMembers(giftCopiesPrice, ({ project_id, number }) => {
  const course = courseById(project_id)
  return course ? (copiesPrice(course, Number(number)) ?? NO_SUCH_NUMBER) : NO_COURSE
})

forMembers(api.giftOrder, (fields, buyer) => {
  const course = onSale(buyer, fields.project_id)
  if (course instanceof Refusal) return course
  const copies = Number(fields.number)
  const offer = copiesPrice(course, copies)
  return offer ? within('data', order(sales.giftOrder, buyer, fields, offer.price, { course, copies })) : NO_SUCH_NUMBER
})

forMembers(api.birthdayOrder, (fields, buyer) => {
  const course = onSale(buyer, fields.project_id)
  if (course instanceof Refusal) return course
  const friend = friendsWithBirthday(buyer).find(({ id }) => same(id, fields.to_member_id))?.id
  if (!friend) return refuse('请选择过生日的好友')
  if (owns(friend, course.id)) return refuse('好友已拥有该课程')
  const price = singlePrice(course, buyer, CourseMode.birthdayGift)
  return within('data', order(sales.giftOrder, buyer, fields, price, { course, friend }))
})

answer(api.openGroups, ({ project_id, group_id }, viewer) => {
  const course = courseById(project_id)
  const isOpenTo = ({ members }: sales.CourseGroup) => members.includes(viewer?.id ?? 0) || members.every(isShown)
  const begun = course ? sales.openGroupsOf(course).filter(group => group.members.length && isOpenTo(group)) : []
  const data = begun.map(({ id, members, size, expires }) => ({
    id,
    head_img: members.map(id => ({ member_id: id, head_img: memberById(id)?.head_img })),
    over: size - members.length,
    expiration: expires,
  }))
  return { data: data.sort((a, b) => Number(same(b.id, group_id)) - Number(same(a.id, group_id))) }
})

const NO_GROUPS = refuse('该课程暂无拼团活动')

forMembers(api.startGroup, ({ project_id }, member) => {
  const course = forOneself(member, project_id)
  if (course instanceof Refusal) return course
  const offer = groupOfferOf(course)
  if (!offer) return NO_GROUPS
  const group: sales.CourseGroup = {
    id: nextId(),
    course,
    size: offer.size,
    expires: daysAgo(-offer.hours / 24),
    state: 'open',
    members: [],
  }
  const obstacle = sales.whyNotInGroup(group, member)
  if (obstacle) return refuse(obstacle)
  sales.courseGroups().push(group)
  return { group_id: group.id }
})

forMembers(api.groupOrder, (fields, buyer) => {
  const course = forOneself(buyer, fields.project_id)
  if (course instanceof Refusal) return course
  const group = sales.courseGroups().find(one => one.course === course && same(one.id, fields.group_id))
  if (!group || !course.group) return NO_GROUPS
  const obstacle = sales.whyNotInGroup(group, buyer)
  if (obstacle) return refuse(obstacle)
  // No coupon: once the group is full each course is an order of its own, which would find it spent.
  return order(sales.groupOrder, buyer, { from_id: fields.from_id }, groupPrice(course.group.price, buyer), { course, group })
})

export const ADVANCE_FEN = 39_800

const advance: OrderKind<Study> = {
  obstacle: ({ detail }) => (detail.advanced ? '您已完成课程进阶' : undefined),
  paid: ({ detail }) => void (detail.advanced = true),
  concerns: nobody,
}

forMembers(api.advanceOrder, (_, member) => {
  const study = studiesOf(member.id).find(one => courseById(one.course)?.practical && !one.advanced)
  if (!study) return refuse('暂无可进阶的实操课程')
  return placed(createOrder(advance, member, { title: '课程进阶', fen: ADVANCE_FEN, detail: study }))
})
