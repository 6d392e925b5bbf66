import { memberById } from '@server/world/account/members'
import { courseGroups, leaveGroup } from '@server/world/courses/courseOrders'
import { inboxOf } from '@server/world/chat/notices'
import { orders, settle } from '@server/world/orders/orders'
import { supervisionGroups } from '@server/world/promotion/supervision'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { expect, test } from 'vitest'
import { PayType } from '@/features/money/payment/payTypes'
import { orderPlace } from '@/features/promotion/supervision/api'

const LISTS = '/pages/min/poster/DiscountZone/it-hd'

test('a cancelled group pays back, and lets the others go on', async () => {
  const app = await startApp(LISTS, {}, { as: CLIENT })
  const group = courseGroups().find(({ members, state }) => state === 'open' && members.includes(1))!
  const before = memberById(1)!.coins
  await app.tap('取消')
  await app.tap('确定')
  expect([app.toast(), memberById(1)!.coins, group.members]).toEqual(['取消成功', before + group.course.group!.price, [203]])
  expect(app.all('li')).toHaveLength(1)
})

test('who waits for a group sees at once that somebody has left it', async () => {
  const app = await startApp(LISTS, {}, { as: CLIENT })
  expect(app.text()).toContain('还差1人拼成')
  leaveGroup(
    courseGroups().find(({ members }) => members.includes(1))!,
    memberById(203)!,
  )
  await app.wait(500)
  expect(app.text()).toContain('还差2人拼成')
})

test('a refused cancellation keeps its question open, and reads the list again', async () => {
  const app = await startApp(LISTS, {}, { as: CLIENT })
  await app.tap('取消')
  courseGroups().forEach(group => group.members.includes(1) && (group.state = 'full'))
  await app.tap('确定')
  expect(app.toast()).toBe('该拼团已结束，不能取消')
  expect(app.text()).toContain('确认要取消订单吗')
  await app.tap('取消')
  await app.wait(500)
  expect(app.text()).toContain('拼团成功')
})

test('an enrolment that has not begun is paid back, and moves to the refunded ones', async () => {
  const app = await startApp(LISTS, { istype: 12 }, { as: CLIENT })
  const before = memberById(1)!.coins
  await app.tap('取消')
  await app.tap('确定')
  expect(memberById(1)!.coins).toBeGreaterThan(before)
  await app.tap('已退款')
  expect(app.text()).toContain('专题督导')
  await app.tap('已学习')
  expect(app.text()).toContain('焦虑与失眠')
})

test('a place that its receiver gives back is paid back to whoever gave it, who hears why', async () => {
  const app = await startApp(LISTS, { istype: 12 }, { as: COUNSELLOR })
  const group = supervisionGroups().find(({ kind, organiserId }) => kind === 4 && organiserId !== 2)!
  const before = memberById(1)!.coins
  const { sn } = await ask(1, orderPlace, { sid: group.id, from_id: 0, mobile: COUNSELLOR, log_id: '' })
  settle(orders().get(String(sn))!, PayType.coins)
  await app.wait(500)
  await app.tap('取消')
  await app.tap('确定')
  expect([memberById(1)!.coins, inboxOf(1).notices[0]?.text]).toEqual([before, expect.stringContaining('苏静宜取消了您赠送的')])
})
