import { afterEach, expect, test, vi } from 'vitest'
import {
  afterTap,
  type BookingSlot,
  type GridRule,
  HOURLY,
  type PickRule,
  picksOf,
  slotLength,
  stretchesOf,
  weekOf,
} from './grid'
import { marksOfDetail, marksOfTimes } from './marks'

const TODAY = '2026-03-07'
const at = (time: string) => vi.useFakeTimers({ now: new Date(`${TODAY}T${time}`) })
afterEach(() => void vi.useRealTimers())

const statesOf = (day: { time_data_list: BookingSlot[][] }) =>
  Object.fromEntries(day.time_data_list.flat().flatMap(({ time, status }) => (status ? [[time, status]] : [])))

test('the week runs over the end of a year, and its afternoon until midnight', () => {
  vi.useFakeTimers({ now: new Date('2026-12-29T23:30') })
  const week = weekOf({ ...HOURLY, minutes: 15 })
  expect(week.map(({ weekday, days }) => weekday + days).join(' ')).toBe(
    '周二今天 周三12-30 周四12-31 周五01-01 周六01-02 周日01-03 周一01-04',
  )
  const afternoon = week[1]!.time_data_list[1]!.map(slot => slot.time)
  expect([afternoon[0], afternoon.at(-1)]).toEqual(['12:00-12:15', '23:45-00:00'])
})

test.for<[string, Partial<GridRule>, string[]]>([
  ['14:20', {}, ['15:00-16:00']],
  ['14:59', {}, ['15:00-16:00']],
  ['14:20', { keepsCurrentHour: true }, ['14:00-15:00', '15:00-16:00']],
  ['14:05', { minutes: 30 }, ['15:00-15:30']],
])('at %s with %o today keeps %o', ([time, rule, open]) => {
  at(time)
  const offered = ['03:00-04:00', '13:00-14:00', '14:00-15:00', '15:00-16:00', '14:30-15:00', '15:00-15:30']
  const [today] = weekOf({ ...HOURLY, ...rule }, [[1, [{ day: TODAY, time: offered }]]])
  expect(Object.keys(statesOf(today!))).toEqual(open)
})

test("the server's times may come as records; what is taken wins, unless it has begun", () => {
  at('10:00')
  const marks = marksOfTimes({
    detail_list: {
      a: { date: TODAY, time_range: ['11:00-12:00', '12:00-13:00'] },
      b: { date: '2026-04-01', time_range: ['13:00-14:00'] },
    },
    order_detail_list: [{ date: TODAY, time_range: ['10:00-11:00', '12:00-13:00'] }],
  })
  expect(weekOf(HOURLY, marks).map(statesOf)).toEqual([{ '11:00-12:00': 1, '12:00-13:00': 3 }, {}, {}, {}, {}, {}, {}])
})

test.for([
  [JSON.stringify([{ day: TODAY, time: ['11:00-12:00', '12:00-13:00', '13:00-14:00'] }]), { '11:00-12:00': 1, '13:00-14:00': 2 }],
  ['[]', {}],
  ['no JSON', {}],
] as const)("a stored record's times %s", ([time_range, states]) => {
  at('10:00')
  const marks = marksOfDetail({
    time_range,
    order_detail_list: { [TODAY]: ['12:00-13:00'] },
    my_order_detail_list: { [TODAY]: ['13:00-14:00'] },
  })
  expect(statesOf(weekOf(HOURLY, marks)[0]!)).toEqual(states)
})

test('picks stand in the order of the grid, and only while they are bookable', () => {
  at('10:00')
  const day = '2026-03-08'
  const time = ['20:00-21:00', '01:00-02:00', '08:00-09:00', '09:00-10:00']
  const week = weekOf({ ...HOURLY, unmarked: 1 }, [[3, [{ day, time: ['09:00-10:00'] }]]], [{ day, time }])
  expect(picksOf(week)).toEqual([{ day, time: ['08:00-09:00', '20:00-21:00', '01:00-02:00'] }])
})

test.for<[string, string, Partial<BookingSlot>, PickRule, string, string?]>([
  ['a second pick', 'Mon', {}, { days: 'shown', most: 2 }, 'a b'],
  ['a closed slot', 'Mon', { status: 0 }, { days: 'shown' }, 'a'],
  ['one too many', 'Mon', {}, { days: 'shown', most: 1, full: 'full' }, 'a', 'full'],
  ['a closed slot at the limit', 'Mon', { status: 0 }, { days: 'shown', most: 1, full: 'full' }, 'a', 'full'],
  ['the pick at the limit', 'Mon', { time: 'a', disable: true }, { days: 'shown', most: 1, full: 'full' }, ''],
  ['a second day', 'Tue', {}, { days: 'one' }, 'a', '您已选择有日期，请取消后再选择！'],
  ['a second day of many', 'Tue', {}, { days: 'any' }, 'a b'],
])('a tap on %s', ([, day, slot, rule, picked, refusal]) => {
  const after = afterTap([{ day: 'Mon', time: ['a'] }], day, { time: 'b', status: 1, disable: false, ...slot }, rule)
  expect([after.picks.flatMap(({ time }) => time).join(' '), after.refusal]).toEqual([picked, refusal])
})

test('a length that gives no grid falls back to the usual one', () => {
  expect(['30', '45', '90', '0', '-15', '0.5', undefined].map(asked => slotLength(asked, 60))).toEqual([
    30, 60, 60, 60, 60, 60, 60,
  ])
})

test('neighbouring slots read as one stretch', () => {
  expect(stretchesOf(['23:00-00:00', '09:00-10:00', '22:00-23:00'])).toBe('09:00-10:00、22:00-00:00')
})
