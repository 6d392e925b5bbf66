/** The rules of every slot grid. What differs between two grids is a `GridRule` and a list of `Mark`s. */
import { twoDigits } from '@/core/time'
import { wallClock } from '@/platform/serverClock'

const HOUR = 3_600_000

export const SlotState = { closed: 0, bookable: 1, mine: 2, taken: 3 } as const
export type SlotState = (typeof SlotState)[keyof typeof SlotState]

export interface BookingSlot {
  /** Such as 09:00-10:00. */
  time: string
  status: SlotState
  /** Picked, whatever the name says: stored grids have it so. */
  disable: boolean
}

export interface BookingDay {
  date: string
  weekday: string
  /** "今天", or month and day. */
  days: string
  time_data_list: BookingSlot[][]
}

/** Some slots of one day. */
export interface TimeSelection {
  day: string
  time: string[]
}

/** The parts of a day, each with its first hour and how many it has. */
const PARTS: [title: string, firstHour: number, hours: number][] = [
  ['上午', 6, 6],
  ['下午', 12, 12],
  ['凌晨', 0, 6],
]
export const PART_TITLES = PARTS.map(([title]) => title)

export interface GridRule {
  /** Of one slot, unless the route names another length. */
  minutes: number
  /** The state of a slot that no mark names. */
  unmarked: SlotState
  /** Today's slots close when the hour begins in which they start; with this, only when that hour is over. */
  keepsCurrentHour?: true
  hidesClosed?: boolean
}

export const HOURLY: GridRule = { minutes: 60, unmarked: SlotState.closed }

/** Gives the listed slots a state. A later mark wins. */
export type Mark = [state: SlotState, listed: TimeSelection[]]

export const WEEKDAYS = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

/** In the order of the week, whatever that of `days`. */
export const weekdayNames = (days: number[]) => WEEKDAYS.filter((_, index) => days.includes(index + 1)).join(',')

/** 1 is Monday, 7 Sunday. */
export const weekdayOf = (date: string) => new Date(date).getUTCDay() || 7

/** Today and the six days after it, where the servers are. */
export const comingDates = () =>
  Array.from({ length: 7 }, (_, day) => new Date(wallClock() + day * 24 * HOUR).toISOString().slice(0, 10))

/** A length that doesn't divide the hour gives no grid. */
export const slotLength = (asked: unknown, usual: number) =>
  Number.isInteger(Number(asked)) && Number(asked) > 0 && 60 % Number(asked) === 0 ? Number(asked) : usual

const clock = (minute: number) => `${twoDigits(Math.floor(minute / 60) % 24)}:${twoDigits(minute % 60)}`

export const slotsFrom = (firstHour: number, hours: number, minutes = 60) =>
  Array.from({ length: (hours * 60) / minutes }, (_, index) => {
    const start = firstHour * 60 + index * minutes
    return `${clock(start)}-${clock(start + minutes)}`
  })

/** In minutes since midnight; a slot that ends at 00:00 ends at 1440. */
export function spanOf(slot: string) {
  const [start = 0, end = 0] = slot.split('-').map(time => Number(time.slice(0, 2)) * 60 + Number(time.slice(3)))
  return { start, end: end || 24 * 60 }
}

/** For reading: slots that follow each other become one stretch. */
export function stretchesOf(slots: string[]) {
  const stretches: { start: number; end: number }[] = []
  for (const span of slots.map(spanOf).sort((a, b) => a.start - b.start)) {
    const last = stretches.at(-1)
    if (last?.end === span.start) last.end = span.end
    else stretches.push(span)
  }
  return stretches.map(({ start, end }) => `${clock(start)}-${clock(end)}`).join('、')
}

const partsOf = ({ minutes }: GridRule, slotAt: (time: string) => BookingSlot) =>
  PARTS.map(([, firstHour, hours]) => slotsFrom(firstHour, hours, minutes).map(slotAt))

/** A day without a date: every slot is open. */
export const anyDay = (minutes: number, picked: string[]) =>
  partsOf({ ...HOURLY, minutes }, time => ({ time, status: SlotState.bookable, disable: picked.includes(time) }))

const isListed = (listed: TimeSelection[], date: string, slot: string) =>
  listed.some(({ day, time }) => day === date && time.includes(slot))

/** The grid's seven days. Of the `picked` slots only the bookable ones stay picked. */
export function weekOf(rule: GridRule, marks: Mark[] = [], picked: TimeSelection[] = [], dates = comingDates()): BookingDay[] {
  const [today] = comingDates()
  const firstOpen = Math.floor(wallClock() / HOUR + (rule.keepsCurrentHour ? 0 : 1)) * HOUR

  return dates.map(date => {
    function slotAt(time: string): BookingSlot {
      const over = Date.parse(date) + spanOf(time).start * 60_000 < firstOpen
      const status = over
        ? SlotState.closed
        : (marks.findLast(([, listed]) => isListed(listed, date, time))?.[0] ?? rule.unmarked)
      return { time, status, disable: status === SlotState.bookable && isListed(picked, date, time) }
    }
    return {
      date,
      weekday: WEEKDAYS[weekdayOf(date) - 1]!,
      days: date === today ? '今天' : date.slice(5),
      time_data_list: partsOf(rule, slotAt),
    }
  })
}

/** One record for each day that holds a pick, its slots in the order of the grid. */
export const picksOf = (week: BookingDay[]): TimeSelection[] =>
  week
    .map(({ date, time_data_list }) => ({
      day: date,
      time: time_data_list.flat().flatMap(slot => (slot.disable ? slot.time : [])),
    }))
    .filter(({ time }) => time.length)

export const hasBookable = (day: BookingDay) => day.time_data_list.flat().some(slot => slot.status === SlotState.bookable)

/** What may be picked together. */
export interface PickRule {
  /** `shown`: a change of day releases the picks. `one`: a pick on a second day is refused. */
  days: 'shown' | 'one' | 'any'
  /** 0 or absent: any number. */
  most?: number
  /** Said at the limit; without it nothing is. */
  full?: string
}

/** The picks after a tap on a slot, and what to say where it was refused. */
export function afterTap(picks: TimeSelection[], day: string, slot: BookingSlot, rule: PickRule) {
  const own = picks.find(pick => pick.day === day)?.time ?? []
  const others = picks.filter(pick => pick.day !== day)
  if (slot.disable) return { picks: [...others, { day, time: own.filter(time => time !== slot.time) }] }
  if (rule.most && own.length >= rule.most) return { picks, refusal: rule.full }
  if (slot.status !== SlotState.bookable) return { picks }
  if (rule.days === 'one' && others.length) return { picks, refusal: '您已选择有日期，请取消后再选择！' }
  return { picks: [...others, { day, time: [...own, slot.time] }] }
}
