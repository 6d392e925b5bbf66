import type { Numeric } from '@/core/endpoints'
import { twoDigits } from '@/core/time'

export const UNITS = { year: '年', month: '月', day: '日', hour: '时', minute: '分', second: '秒' }
export type Part = keyof typeof UNITS
export const PARTS = Object.keys(UNITS) as Part[]
export type Moment = Record<Part, number>
/** The shown parts with two digits at least, and Unix seconds where they were asked for. */
export type PickedTime = Partial<Record<Part, string>> & { timestamp?: number }

export interface Limits {
  /** With a time of day, no earlier hour or minute is offered either. */
  beginDate: string
  endDate: string
  hourBegin: Numeric
  hourEnd: Numeric
  minutesInterval: Numeric
}

/** "2030", "2024-1-1" or "2024/01/01 08:00:00"; an empty text lies before every date. */
function read(text: string): Moment {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (text.match(/\d+/g) ?? []).map(Number)
  return { year, month, day, hour, minute, second }
}

const dateOf = (at: Moment) => new Date(at.year, at.month - 1, at.day, at.hour, at.minute, at.second)

const range = (first: number, last: number, step = 1) =>
  Array.from({ length: Math.max(0, Math.floor((last - first) / step)) + 1 }, (_, index) => first + index * step)

/** What one wheel offers while the wheels before it stand at `at`. */
export function entriesOf(part: Part, at: Moment, limits: Limits) {
  const [begin, end] = [read(limits.beginDate), read(limits.endDate)]
  const inMonthOf = (other: Moment) => at.year === other.year && at.month === other.month
  const onFirstDay = inMonthOf(begin) && at.day === begin.day
  switch (part) {
    case 'year':
      return range(begin.year, end.year)
    case 'month':
      return range(at.year === begin.year ? begin.month : 1, at.year === end.year ? end.month : 12)
    case 'day':
      return range(inMonthOf(begin) ? begin.day : 1, inMonthOf(end) ? end.day : new Date(at.year, at.month, 0).getDate())
    case 'hour':
      return range(Math.max(Number(limits.hourBegin), onFirstDay ? begin.hour : 0), Number(limits.hourEnd))
    case 'minute':
      return range(
        onFirstDay && at.hour === begin.hour ? begin.minute : 0,
        59,
        Math.min(59, Math.max(1, Number(limits.minutesInterval) || 1)),
      )
    case 'second':
      return range(0, 59)
  }
}

/** A part that its wheel doesn't offer becomes the wheel's first entry. */
function offered(wish: Moment, shown: Part[], limits: Limits) {
  const at = { ...wish }
  for (const part of shown) {
    const entries = entriesOf(part, at, limits)
    if (!entries.includes(at[part])) at[part] = entries[0]!
  }
  return at
}

export function startOf(defaultTime: string, shown: Part[], limits: Limits) {
  const [begin, wish, end] = [read(limits.beginDate), read(defaultTime), read(limits.endDate)]
  const lastMoment = { ...end, hour: 23, minute: 59, second: 59 }
  const within = dateOf(wish) < dateOf(begin) ? begin : dateOf(wish) > dateOf(lastMoment) ? end : wish
  return offered(within, shown, limits)
}

/** After the wheels were turned to `positions`: the month keeps its position, the day its number. */
export function turned(from: Moment, positions: number[], shown: Part[], limits: Limits) {
  const at = { ...from }
  shown.forEach((part, wheel) => {
    const entries = entriesOf(part, part === 'month' ? at : from, limits)
    at[part] = entries[positions[wheel] ?? 0] ?? entries[0]!
  })
  return offered(at, shown, limits)
}

export const resultOf = (at: Moment, shown: Part[], timestamp?: boolean): PickedTime => ({
  ...Object.fromEntries(shown.map(part => [part, twoDigits(at[part])])),
  ...(timestamp && { timestamp: dateOf(at).getTime() / 1000 }),
})
