import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatPrice, inCny, toFen } from './money'
import { throttle } from './taps'
import { ellipsMoblie, ellipsText, escape2Html, known, projectStatus, projectType, roomDigits } from './text'
import { caculateTimeago, dateTimeStr, formatSeconds, formatTime, timestampFormat } from './time'

const now = new Date(2026, 2, 7, 9, 5).getTime()
const ago = (seconds: number) => now / 1000 - seconds
beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

test('money', () => {
  expect([19.99, '0.07', 1.005, 'x', undefined].map(toFen)).toEqual([1999, 7, 101, 0, 0])
  expect([12345, '5', null, '', undefined, 'x'].map(fen => formatPrice(fen))).toEqual([
    '123.45',
    '0.05',
    '0.00',
    '0.00',
    '0',
    '0',
  ])
  expect([0, '5', null, '', undefined, '1,299'].map(inCny)).toEqual(['¥0.00', '¥0.05', '', '', '', ''])
  expect([formatPrice(-150, 1), formatPrice(-150, 2)]).toEqual(['-1', '50'])
})

test('texts', () => {
  expect([
    ellipsText('一二三四', 4),
    ellipsText('一二三四五', 4),
    ellipsText('一二三四五', 4, 2),
    ellipsText('夜🌙猫', 2),
  ]).toEqual(['一二三四', '一二三四...', '一二三四', '夜🌙...'])
  expect(ellipsMoblie('13800000001')).toBe('138****001')
  expect([known`共${0}人`, known`讲师：${undefined}`, known`讲师：${''}`]).toEqual(['共0人', '', ''])
  // What holds only digits may arrive as a number.
  expect([roomDigits('LiveRoom10000002'), roomDigits(10000002), ellipsText(12345, 2)]).toEqual(['10000002', '10000002', '12...'])
  expect(escape2Html('&LT;p&gt;&amp;lt;&copy;')).toBe('<p>&lt;&copy;')
  expect([projectType('7'), projectType(6), projectStatus(0)]).toEqual(['推荐课程', '', '已删除'])
})

test('dates', () => {
  expect([now, now / 1000, 0, 'x'].map(time => formatTime(time, 'YYYY-MM-DD HH:MM:SS'))).toEqual([
    '2026-03-07  09:05:00',
    '2026-03-07  09:05:00',
    '',
    '',
  ])
  expect(dateTimeStr('y-m-d d')).toEqual({ data: '2026-03-07 d', arrs: [2026, 3, 7, 9, 5, 0, 1] })
})

test.for([
  [-50, '刚刚', ''],
  [30, '刚刚', '刚刚'],
  [3599, '59分钟前', '2026-03-07'],
  [7200, '今天07:05', ' 2小时前'],
  [86_400, '昨天09:05', ' 1天前'],
  [86_400 * 15, '02月20日 09:05', ' 2周前'],
  [86_400 * 66, '2025年12月31日 09:05', '2025-12-31'],
] as const)('%i seconds ago', ([seconds, comment, message]) => {
  expect([timestampFormat(ago(seconds)), caculateTimeago(ago(seconds) * 1000)]).toEqual([comment, message])
})

test('durations', () => {
  expect([59.9, 60, 61, 3600, 3660, 7200].map(formatSeconds)).toEqual(['59秒', '60秒', '1分1秒', '60分钟', '1小时1分钟', '2小时'])
})

test('a throttle counts from the last call that ran', () => {
  const ran: number[] = []
  const tap = throttle(() => ran.push(Date.now() - now))
  for (const at of [0, 100, 800, 801, 1500]) {
    vi.setSystemTime(now + at)
    tap()
  }
  expect(ran).toEqual([0, 801])
})
