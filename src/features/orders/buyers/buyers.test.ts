import { memberById } from '@server/world/account/members'
import { consultations, seededSn, Status } from '@server/world/counselling/consultations'
import { Seeded } from '@server/world/orders/seeds'
import { COUNSELLOR, NOW, startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { OLDER_CALL_PAGE } from '@/features/kit/roomEntry/dialling'
import type { SaleBuyerRecord } from './api'
import { mayCall } from './rules'

const START = 100_000

test.for<[Partial<SaleBuyerRecord>, kind: number, now: number, boolean | string]>([
  [{}, 1, START, false],
  [{}, 2, START - 1, '未到约定时间'],
  [{}, 2, START, true],
  [{}, 2, START + 3601, '已超过约定时间'],
  [{}, 3, START - 7201, '预约前两小时才可拨打电话'],
  [{}, 3, START - 7200, true],
  [{ state: 3, order_status: 1 }, 2, START, '该订单已结束'],
  [{ order_status: 1 }, 2, START, '该订单未支付'],
  [{ order_status: 4 }, 2, START, '该订单已退款'],
  [{ order_status: 7 }, 2, START, false],
  [{ advisory_type: 1, is_jiedan: 2 }, 2, START, '您未接单不可通话'],
  [{ advisory_type: 1, is_jiedan: 2, order_status: 3 }, 2, START, true],
])('%j in a list of kind %i at %i: %s', ([own, kind, now, verdict]) => {
  const row = { id: 1, sn: 'Q1', member_id: 1, order_status: 2, advisory_type: 2, s_starttime: START, o_endtime: START + 3600 }
  expect(mayCall({ ...row, ...own }, kind, now)).toBe(verdict)
})

/** The list of a product that only this order has bought. */
function listOf(id: number, query: object = {}, medical = '') {
  const world = () =>
    Object.assign(
      consultations().find(order => order.id === id)!,
      { serviceId: 1999, medical },
    )
  return startApp('/pages/min/order/saleDetail', { id: 1999, type: 2, ...query }, { as: COUNSELLOR, world })
}

test('the call notice calls back: the push first, then the call page', async () => {
  const order_number = seededSn(Seeded.unused)
  const app = await listOf(Seeded.unused, { order_number })
  expect(app.text()).toMatch(/支付时间：07:36:00\s*咨询时长：35 分钟/)
  await app.tap('立即回拨')
  expect(app.requests('push/push/sendpush')[0]?.fields).toMatchObject({ id: '1', form_id: '2', type: '6', order_number })
  expect([app.text(), app.query()]).toMatchObject([expect.stringContaining('林晓'), { order_number, zixun_type: '2' }])
  await app.tap('挂断')
})

test.for([
  [seededSn(Seeded.threeMinutes), OLDER_CALL_PAGE, '林晓正在等待对方接听'],
  ['Q0', '/pages/min/order/saleDetail', '订单不存在'],
] as const)('the call notice of %s, which stands in no list, reads it by its number', async ([order_number, ...expected]) => {
  const app = await listOf(Seeded.unused, { order_number })
  await app.tap('立即回拨')
  expect([app.route(), app.toast() ?? app.text()]).toEqual([expected[0], expect.stringContaining(expected[1])])
})

test('a booking is refunded, and then offers nothing more', async () => {
  const app = await listOf(Seeded.booked)
  for (const text of ['退款', '确定']) await app.tap(text)
  expect([app.toast(), memberById(1)!.coins]).toEqual(['退款申请成功', 50_000 + 62_500])
  expect(app.text()).toMatch(/^(?!.*完成).*已退款/)
})

test('a booking that its client has cancelled meanwhile is read again after the refusal', async () => {
  const app = await listOf(Seeded.booked)
  consultations().find(({ id }) => id === Seeded.booked)!.status = Status.refunded
  for (const text of ['完成', '确定']) await app.tap(text)
  expect([app.toast(), app.text()]).toEqual(['错误：订单状态已变化，请刷新后再试', expect.stringMatching(/^(?!.*完成).*已退款/)])
})

test('a booking that has begun is not refunded', async () => {
  const app = await listOf(Seeded.booked)
  vi.setSystemTime(NOW + 4 * 86_400_000)
  await app.tap('退款')
  expect([app.toast(), app.text().includes('确定退款吗')]).toEqual(['已过咨询时间不可退款', false])
})

test.for([
  ['12345', []],
  ['123456', ['123456']],
] as const)('completing an order with the code %s reports %j', async ([code, reported]) => {
  const app = await listOf(Seeded.threeMinutes, {}, code)
  consultations().find(({ id }) => id === Seeded.threeMinutes)!.secondsLeft = 0
  for (const text of ['完成', '确定']) await app.tap(text)
  expect([app.toast(), app.requests('order_ove').map(({ fields }) => fields.rand_code)]).toEqual(['操作成功！', reported])
})

test.for([
  [Seeded.unused, {}, '咨询尚未进行，不能完成'],
  [Seeded.threeMinutes, {}, '客户还有3分1秒可用'],
  [Seeded.threeMinutes, { withPrivilege: true, secondsLeft: 0 }, '特权到期后会自动完成'],
] as const)('nobody is paid for what has yet to take place: %s, %j', async ([id, own, reason]) => {
  const app = await listOf(id)
  Object.assign(
    consultations().find(order => order.id === id)!,
    own,
  )
  const { amount } = memberById(2)!
  for (const text of ['完成', '确定']) await app.tap(text)
  expect([app.toast(), memberById(2)!.amount]).toEqual([expect.stringContaining(reason), amount])
})
