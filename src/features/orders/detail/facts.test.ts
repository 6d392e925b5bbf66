import { expect, test } from 'vitest'
import type { OrderRecord } from '@/features/orders/records/api'
import { type Fact, factsOf, summaryOf } from './facts'

const order = (own: Partial<OrderRecord>): OrderRecord => ({
  id: 1,
  sn: 'Q1',
  total_prices: 30_000,
  subscribe_price: 19_900,
  total_price: 25_000,
  zone_types: 0,
  is_project_invite: 0,
  ...own,
})
const lines = (facts: Fact[], wanted: RegExp) =>
  facts.map(({ label, value }) => `${label}${value}`).filter(line => wanted.test(line))
const savings = { bargain_price: 1000, vip_price: '1500', firstorder: 2500 }

test.for<[Partial<OrderRecord>, string[]]>([
  [{ total_price: 30_000, bargain_price: '0' }, ['订单金额¥300.00']],
  [{ bargain_price: '0' }, ['订单金额¥300.00', '支付金额¥250.00']],
  [savings, ['订单金额¥300.00', '优惠金额¥10.00', '支付金额¥250.00', '会员折扣¥15.00', '首单优惠¥25.00']],
  [{ ...savings, zone_types: 2, total_price: 17_400 }, ['订单金额¥199.00', '支付金额¥174.00', '首单优惠¥25.00']],
  [{ total_price: 0 }, ['订单金额¥300.00', '支付金额¥0.00', expect.stringContaining('通过咨询券抵扣') as string]],
  [{ total_price: 0, is_project_invite: 1 }, ['订单金额¥300.00', '支付金额¥0.00']],
  [{ total_price: 0, total_prices: 0 }, ['订单金额¥0.00']],
])('the money of %j', ([own, expected]) => {
  expect(lines(factsOf(order(own), 'buyer', true), /金额|折扣|优惠|券/)).toEqual(expected)
})

test.for([
  [{ order_status: 5 }, '待接单'],
  [{ order_status: 2 }, '待完成'],
  [{ order_status: 2, refund: 2 }, '退款审核中'],
  [{ order_status: 4 }, '已退款'],
] as const)('an order of %j says how it stands', ([own, state]) => {
  expect(lines(factsOf(order(own), 'seller', true), /订单状态/)).toEqual([`订单状态${state}`])
})

test.for<[string, Partial<OrderRecord>, string[]]>([
  ['0', { order_status: 1, nickname: 'N' }, ['老师名称N', '订单状态待付款']],
  ['2', { order_status: 4, name: 'N', nickname: 'O', refund_time: 'T' }, ['讲师名称N', '订单状态已退款', '退款时间T']],
  ['1', { advisory_type: 2, s_starttime: 600, o_endtime: 7800 }, ['订单时长120 分钟', '咨询方式预约咨询']],
  ['1', { advisory_type: 1, ready_second: 2100, s_starttime: 1, o_endtime: 9e6 }, ['订单时长35 分钟', '咨询方式即刻预约']],
])('the summary of kind %s with %j', ([type, own, expected]) => {
  expect(lines(summaryOf(order(own), type), /名称|状态|时间|时长|方式/)).toEqual(expected)
})
