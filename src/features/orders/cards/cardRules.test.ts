import { expect, test } from 'vitest'
import type { OrderRecord } from '@/features/orders/records/api'
import { actionsOf, commissionOf, labelsOf, mayEnterRoom, offersContact, timesOf } from './cardRules'

const NOW = 1_772_848_800
const order = (own: Partial<OrderRecord>): OrderRecord => ({
  id: 1,
  sn: 'Q1',
  type: 's',
  order_status: '2',
  state: '1',
  advisory_type: 1,
  on_type: 1,
  hour_second: 90,
  o_endtime: NOW + 60,
  ...own,
})
const booked = { advisory_type: 2, str_date: '2026-03-07', detail: '09:00-10:00' }
const over = { order_status: 3, is_self: 1, status: 1 }

test.for<[Partial<OrderRecord>, buyer: string, seller: string]>([
  [{}, '未使用|结束咨询', '即刻咨询|'],
  [{ order_status: 1 }, '待付款|删除 去支付', '即刻咨询|'],
  [{ ...booked, issssss: 1, qingan_id: 1 }, '未使用|去改签 结束咨询', '预约咨询|'],
  [{ ...booked, order_status: 5, issssss: 1, on_type: 2 }, '待接单|取消订单', '线下咨询|拒绝 接受'],
  [{ ...over, case_record: '0' }, '已完成|再次下单 去评价', '即刻咨询|请及时填写个案记录 发信息'],
  [{ ...over, is_self: 0, qingan_id: 2 }, '已完成|查看测评报告', '即刻咨询|查看测评报告 发信息'],
  [{ refund: 2, state: 2 }, '退款审核中|结束咨询', '即刻咨询|'],
  [{ order_status: 99 }, '|', '即刻咨询|'],
  [{ type: 'p' }, '未使用|完成', '|'],
  [{ type: 'p', state: 2, class_name: '情绪' }, '使用中|完成', '情绪|'],
  [{ type: 4, order_status: 4 }, '已退款|', '|'],
  [{ type: 2, project_type: 2, case_record: 0 }, '已支付|观看课程', '成长课程|'],
  [{ type: 'o', order_status: 99 }, '已取消|删除', '|'],
  [{ type: 'o', order_status: 1, lapsed: '价格已变动' }, '未支付|删除 再次下单', '|'],
  [{ type: 'd', order_status: 1 }, '|', '|'],
])('%j shows and offers %s, and to its seller %s', ([own, ...expected]) => {
  const sides = (['buyer', 'seller'] as const).map(
    side => `${labelsOf(order(own), side).join(' ')}|${actionsOf(order(own), side).join(' ')}`,
  )
  expect(sides).toEqual(expected)
})

test.for<[Partial<OrderRecord>, 'buyer' | 'seller', string[]]>([
  [{}, 'buyer', ['剩余服务时长：1分30秒', '有效期至: 2026-03-07']],
  [{ medical: 1 }, 'buyer', ['剩余服务时长：1分30秒']],
  [{ state: 3 }, 'seller', []],
  [{ order_status: 4 }, 'buyer', []],
  [{ order_status: 4 }, 'seller', []],
  [{ ...booked, order_status: 5 }, 'buyer', ['预约时间：2026-03-07 09:00-10:00']],
  [booked, 'buyer', ['预约时间：2026-03-07 09:00-10:00']],
  [{ ...booked, state: 2 }, 'buyer', ['剩余服务时长：1分30秒', '预约时间：2026-03-07 09:00-10:00', '有效期至: 2026-03-07']],
  [{ type: 3, advisory_type: 0, hour_seconds: '两小时' }, 'seller', ['剩余服务时长：两小时']],
  [{ type: 'o', endtime: '明年' }, 'buyer', ['到期时间：明年']],
])('%j tells its %s %j', ([own, side, times]) => {
  expect(timesOf(order(own), side)).toEqual(times)
})

test.for<[Partial<OrderRecord>, offered: boolean, boolean | string]>([
  [{}, true, true],
  [{ type: 'o' }, false, false],
  [{ state: 3 }, false, '该订单已结束'],
  [{ hour_second: 0 }, true, '该订单没有服务时长'],
  [{ ...booked, o_endtime: NOW }, false, true],
  [{ ...booked, o_endtime: NOW - 1 }, false, '已超过约定时间'],
  [{ ...booked, o_endtime: NOW - 1, is_case: 1 }, false, true],
  [{ ...booked, order_status: 5 }, false, false],
  [{ type: 5, advisory_type: 0 }, true, true],
])('%j: contact offered %s, the room %s', ([own, offered, room]) => {
  expect([offersContact(order(own), NOW), mayEnterRoom(order(own), NOW)]).toEqual([offered, room])
})

test.for<[Partial<OrderRecord>, string]>([
  [{ is_issue: 2 }, ''],
  [{ is_issue: 2, state: 3 }, '提成审核中'],
  [{ is_issue: 4, state: 3, order_status: 4 }, ''],
  [{ is_issue: 4, state: 3, order_status: 4, taken_back: 24_000 }, '提成已退回 ¥240.00'],
])('%j tells its seller "%s"', ([own, expected]) => {
  expect(commissionOf(order(own))).toBe(expected)
})
