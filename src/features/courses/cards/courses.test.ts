import { courseById } from '@server/world/courses/courses'
import { courseRow, promotionRow } from '@server/world/courses/rows'
import { cartOf } from '@server/world/courses/studies'
import { CLIENT, showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import { useCart } from '@/core/store'
import CartCourses from './CartCourses.vue'
import CourseRow from './CourseRow.vue'
import OfflineCourseCard from './OfflineCourseCard.vue'
import PromotionData from './PromotionData.vue'

const DETAIL = '/pages/course/courseDetail/index'
const OFFLINE = '/pages/min/Organizer/item'
const course = { id: 5, project_type: 2, title: '好好睡觉', price: 990 }

test.for([
  [{ row: course }, DETAIL, '读懂青春期', undefined],
  [{ row: { ...course, tuiguang: 8 } }, DETAIL, '读懂青春期', '8'],
  [{ row: { ...course, tuiguang: 8 }, isbirthday: true }, DETAIL, '读懂青春期', undefined],
  [{ row: { ...course, id: 302 }, offline: true }, OFFLINE, '正念减压周末营', undefined],
] as const)('the row %o opens %s', async ([props, route, shown, advert]) => {
  const app = await showPart(() => h(CourseRow, props))
  await app.tap('好好睡觉')
  expect([app.route(), app.text(), app.query()?.tuiguang]).toEqual([route, expect.stringContaining(shown), advert])
})

test.for([
  ['distribution', '分享', ['share']],
  ['distribution', '好好睡觉', []],
  ['cart', '好好睡觉', []],
] as const)('in the use %s, %s tells %o and opens nothing', async ([use, text, expected]) => {
  const told: string[] = []
  const app = await showPart(() =>
    h(CourseRow, { row: course, use, onPick: () => told.push('pick'), onShare: () => told.push('share') }),
  )
  await app.tap(text)
  expect([told, app.routes().length]).toEqual([expected, 1])
})

test('the cart button adds once however fast it is tapped, and takes out again', async () => {
  const row = reactive(courseRow(courseById(1)!))
  const app = await showPart(() => h(CourseRow, { row, use: 'shop' }), { as: CLIENT })
  app.find('加入购物车').click()
  await app.tap('加入购物车')
  expect([app.toast(), useCart().coursenum, app.requests('/ProjectCart/add').length]).toEqual(['成功加入购物车！', 1, 1])

  app.mood('refused')
  await app.tap('已加，移出购物车')
  expect(useCart().coursenum).toBe(1)
  app.mood('normal')
  await app.tap('已加，移出购物车')
  expect([useCart().coursenum, cartOf(1).size, app.routes().length]).toEqual([0, 0, 1])
})

test('the sum and number of ticked rows follow ticks and removals', async () => {
  const rows = reactive([1, 2].map(id => ({ id: id + 50, project_id: id, title: `课${id}`, price: `${id}00` })))
  const app = await showPart(() => h(CartCourses, { rows }), { as: CLIENT, world: () => cartOf(1).add(1).add(2) })
  await app.tap('选择课1')
  await app.tap('选择课2')
  expect(useCart()).toMatchObject({ totlePrice: 300, gouxuanNum: 2 })
  await app.tap('删除')
  expect(useCart()).toMatchObject({ totlePrice: 200, gouxuanNum: 1 })
  expect([rows.length, [...cartOf(1)]]).toEqual([1, [2]])
})

test.for([
  [8, '距开课时间仅剩8天！'],
  [7, '距开课时间仅剩7天啦！'],
  [0, '课程进行中'],
] as const)('an offline course in %i days reads %s', async ([day, text]) => {
  const app = await showPart(() => h(OfflineCourseCard, { row: { pid: 301, tx: { day }, gift: { id: 0 } } }))
  expect(app.text()).toContain(text)
  expect(app.text()).not.toMatch(/观看课程|更多/)
})

test.for([
  ['观看课程', DETAIL, '催眠入门十二讲'],
  ['更多', '/pages/GroundCourse/wo-k', '上课列表'],
  ['课程进行中', OFFLINE, '催眠技术三日工作坊'],
] as const)('%s on an offline course opens only %s', async ([text, route, shown]) => {
  const app = await showPart(() => h(OfflineCourseCard, { row: { pid: 301, gift: { id: 2 } }, more: true }))
  await app.tap(text)
  expect([app.routes().slice(1), app.text()]).toEqual([[route], expect.stringContaining(shown)])
})

test('a promotion plays only while it is seen, and its author is not its course', async () => {
  const row = promotionRow({ id: 8, course: courseById(1)!, info: '来听第一节', picture: '' })
  const app = await showPart(() => h(PromotionData, { row }))
  const video = app.all('video')[0] as HTMLVideoElement
  expect(video.paused).toBe(true)
  await app.scrollToEnd()
  expect(video.paused).toBe(false)

  await app.tap(row.nickname!)
  expect([app.routes().length, app.text(), video.paused]).toEqual([2, expect.stringContaining('名片苏静宜'), true])
  await app.back()
  await app.tap(row.advert_info!)
  expect([app.text(), app.query()?.tuiguang]).toEqual([expect.stringContaining('21 天情绪自愈课'), '8'])
})
