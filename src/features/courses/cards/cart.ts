import { succeeded } from '@/core/answers'
import { useCart } from '@/core/store'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { addToCart, type CourseListItem, removeFromCart } from './api'

export const isInCart = (course: CourseListItem) => same(course.is_cat, 1)

/** The cart page shows the store's sum and number of the ticked rows. */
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

export async function switchInCart(course: CourseListItem) {
  const adding = !isInCart(course)
  const answer = await (adding ? addToCart({ project_id: course.id }) : removeFromCart({ id: course.id }))
  if (!succeeded(answer)) return
  course.is_cat = Number(adding)
  if (adding) useCart().updateCoursenumadd()
  else useCart().updateCoursenumsub()
  void toast(adding ? '成功加入购物车！' : answer.msg)
}
