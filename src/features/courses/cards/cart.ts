import { isOk, listOf, quietly, saysLoggedOut, succeeded } from '@/core/answers'
import { useCart } from '@/core/store'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { addToCart, type CourseListItem, removeFromCart, viewCart } from './api'

export const isInCart = (course: CourseListItem) => same(course.is_cat, 1)

export const openCart = () => pages.open('/pages/new_class/shopping_cart/shopping_cart')

/** Sets the cart count, and marks which of the `courses` are in the cart. A visitor's is empty. */
export async function readCart(courses: CourseListItem[] = []) {
  const answer = await quietly(viewCart({}))
  if (!answer || !(saysLoggedOut(answer) || succeeded(answer))) return
  const entries = isOk(answer) ? listOf(answer.data) : []
  useCart().getCoursenumsub(entries.length)
  for (const course of courses) course.is_cat = Number(entries.some(entry => same(entry.project_id, course.id)))
}

/** Stores the number and the sum of the ticked rows, which the cart page shows. */
function countTicked(rows: CourseListItem[]) {
  const ticked = rows.filter(row => row.selected)
  useCart().updateGouxuanNum(ticked.length)
  useCart().updateTotlePrice(ticked.reduce((sum, row) => sum + Number(row.price), 0))
}

export function tick(rows: CourseListItem[], row: CourseListItem, on: boolean) {
  row.selected = on
  countTicked(rows)
}

export async function removeRow(rows: CourseListItem[], row: CourseListItem) {
  if (!succeeded(await removeFromCart({ id: row.project_id }))) return false
  if (rows.includes(row)) rows.splice(rows.indexOf(row), 1)
  countTicked(rows)
  return true
}

export async function switchInCart(course: CourseListItem, added?: string) {
  const adding = !isInCart(course)
  const answer = await (adding ? addToCart({ project_id: course.id }) : removeFromCart({ id: course.id }))
  if (!succeeded(answer)) return readCart([course])
  course.is_cat = Number(adding)
  if (adding) useCart().updateCoursenumadd()
  else useCart().updateCoursenumsub()
  void toast((adding && added) || answer.msg)
}
