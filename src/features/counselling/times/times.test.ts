import { weeklyEntries } from '@server/world/counselling/calendar'
import { paymentOf, placeConsultation } from '@server/world/counselling/consultations'
import { settle } from '@server/world/orders/orders'
import { ANCHOR, COUNSELLOR, startApp } from '@test/app'
import { HOURLY_SERVICE, pick, pickedSlots, slotReads } from '@test/booking'
import { expect, test } from 'vitest'

const TABLE = '/pages/min/Store-management/y-time'
const EDITOR = '/pages/min/creatTime/creatTime'
const first = { page: 1, del: 99, listID: 1 }

test('a new entry opens its slots on its weekdays, while it is switched on', async () => {
  const app = await startApp(TABLE, { page: 1 }, { as: COUNSELLOR })
  await app.tap('新建时间')
  await pick(app, '04:00-05:00', '09:00-10:00', '03:00-04:00', '09:00-10:00', '保存')
  expect(app.toast()).toBe('请选择重复的星期')
  await pick(app, '重复', '周三', '周一', '确定')
  expect(app.text()).toContain('周一,周三')
  await app.tap('保存')
  expect(app.requests('/member_time_add')[1]?.fields).toMatchObject({
    week: '1,3',
    time_range: '04:00-05:00,03:00-04:00',
    type: '1',
  })
  expect([app.toast(), app.routes()]).toEqual(['保存成功', [TABLE]])

  async function threeAtNight() {
    await app.open('/pages/counsel/onlineCounsel/selectCounselTime-new', { member_id: 2 })
    const words = []
    for (const day of ['周一', '周二', '周三']) words.push((await app.tap(day), slotReads(app, '03:00-04:00')))
    await app.back()
    return words
  }
  expect(await threeAtNight()).toEqual(['可预约', '不可选', '可预约'])
  await app.tap('开放 周一,周三')
  expect(await threeAtNight()).toEqual(['不可选', '不可选', '不可选'])
})

test('the table shows today: over, open and booked', async () => {
  const booking = { date: '2026-03-07', slots: ['20:00-21:00'] }
  const world = () => void settle(paymentOf(placeConsultation({ clientId: 1, serviceId: HOURLY_SERVICE, booking })), 1)
  const app = await startApp(TABLE, { page: 1 }, { as: COUNSELLOR, world })
  expect(['10:00-11:00', '19:00-20:00', '20:00-21:00'].map(time => slotReads(app, time))).toEqual(['不可选', '可预约', '已被约'])
})

test('a refused switch stays as it was', async () => {
  const app = await startApp(TABLE, { page: 1 }, { as: COUNSELLOR, replies: { '/member_time_del': 'refused' } })
  await app.tap('开放 周六,周日')
  expect([app.toast(), app.find('开放 周六,周日').getAttribute('aria-checked')]).toEqual(['服务繁忙', 'true'])
})

test('an edited entry needs a weekday, and replaces the stored one', async () => {
  const app = await startApp(EDITOR, { ...first, listID: 2 }, { as: COUNSELLOR })
  expect(pickedSlots(app)).toHaveLength(8)
  await pick(app, '重复', '周六', '周日', '确定', '保存')
  expect([app.toast(), app.requests('/member_time_add')]).toEqual(['星期不能为空', []])
  await app.wait(500)
  await pick(app, '重复', '周五', '确定', '10:00-11:00', '保存')
  const entry = weeklyEntries().find(({ id }) => id === 2)!
  expect([entry.weekdays, entry.slots.length]).toEqual([[5], 7])
})

test('deleting asks first', async () => {
  const app = await startApp(EDITOR, first, { as: COUNSELLOR })
  await pick(app, '删除', '取消')
  expect(app.requests('/member_time_del')).toEqual([])
  await pick(app, '删除', '确定')
  expect(app.toast()).toBe('删除成功')
  await app.wait(500)
  expect(app.all('[role=switch]')).toHaveLength(1)
})

test("another counsellor's entry can't be opened", async () => {
  const app = await startApp(EDITOR, first, { as: ANCHOR })
  expect(app.text()).toContain('该时间段不存在')
  expect(app.text()).not.toContain('保存')
})
