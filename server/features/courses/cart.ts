import { addToCart, removeFromCart, viewCart } from '@/features/courses/cards/api'
import * as api from '@/features/courses/cart/api'
import { cartSums } from '@/features/courses/cart/sums'
import { Kind } from '@/features/money/coupons/kinds'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { ifOnShelf } from '@server/world/counselling/shelf'
import { billed, cartOrder } from '@server/world/courses/courseOrders'
import { reductionFor } from '@server/world/courses/coursePrices'
import { type Course, courseById, priceOf } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'
import { cartOf } from '@server/world/courses/studies'
import { vipGrades } from '@server/world/money/buyers'
import { withCoupon } from '@server/world/money/coupons'
import { createOrder } from '@server/world/orders/orders'
import { forOneself, placed } from './purchase'

const NOT_IN_CART = refuse('该课程不在购物车中')

/** The last added first. */
const entriesOf = (member: Member) => [...cartOf(member.id)].reverse().flatMap(id => ifOnShelf(courseById(id)) ?? [])
const priceOfAll = (courses: Course[]) => courses.reduce((sum, course) => sum + priceOf(course), 0)

forMembers(viewCart, ({ page, limit }, member) => {
  const entries = entriesOf(member)
  const rows = entries.map(course => ({ ...courseRow(course, member), project_id: course.id }))
  return { ...paged(rows, { page, limit: limit || String(rows.length) }), price: priceOfAll(entries) }
})

forMembers(addToCart, ({ project_id }, member) => {
  const course = forOneself(member, project_id)
  if (course instanceof Refusal) return course
  cartOf(member.id).add(course.id)
  return { msg: '已加入购物车' }
})

forMembers(removeFromCart, ({ id }, member) => {
  cartOf(member.id).delete(Number(id))
  return { msg: '已移出购物车' }
})

forMembers(api.clearCart, (_, member) => {
  cartOf(member.id).clear()
  return { msg: '购物车已清空' }
})

answer(api.fullReduction, ({ price }) => reductionFor(Number(price)))

forMembers(api.cartOrder, ({ projectids, bargain_id }, buyer) => {
  const ids = new Set(projectids.split(',').map(Number))
  const courses = entriesOf(buyer).filter(course => ids.has(course.id))
  if (courses.length < ids.size) return NOT_IN_CART
  const { ticked, discounted } = cartSums({ ticked: priceOfAll(courses), grade: vipGrades().get(buyer.id) })
  const due = withCoupon(buyer, bargain_id, { kind: Kind.course, fen: discounted - reductionFor(discounted).price * 100 })
  if (due instanceof Refusal) return due
  const detail = { courses, couponId: due.coupon?.id }
  return {
    response_data: placed(createOrder(cartOrder, buyer, { ...billed(...courses), fen: due.fen, listFen: ticked, detail })),
  }
})
