import { twoDigits } from '@/core/time'
import { wallClock } from '@/platform/serverClock'

/** `month` counts from 1. */
export interface Month {
  year: number
  month: number
}

export interface Day {
  date: number
  /** Names the day to the server. */
  time: string
  /** Only `missed` and `today` can be signed. */
  state: 'signed' | 'missed' | 'today' | 'plain'
}

export const WEEKDAYS = [...'日一二三四五六']

/** The servers' day: a phone abroad, or with a wrong date, would sign one that they refuse. */
export const today = () => new Date(`${new Date(wallClock()).toISOString().slice(0, 10)}T00:00`)

export const monthOf = (at: Date): Month => ({ year: at.getFullYear(), month: at.getMonth() + 1 })
export const monthText = ({ year, month }: Month) => `${year}-${month}`
export const moved = ({ year, month }: Month, by: number) => monthOf(new Date(year, month - 1 + by))

/** The blank cells before the first day, in a week that starts on Sunday. */
export const blanksOf = ({ year, month }: Month) => new Date(year, month - 1).getDay()

export function daysOf(shown: Month, signed: readonly string[], now: Date): Day[] {
  const { year, month } = shown
  const isCurrent = monthText(shown) === monthText(monthOf(now))
  const dates = signed.map(entry => String(entry).replace(/\b\d\b/g, '0$&'))

  function stateOf(date: number, time: string) {
    if (dates.some(entry => entry.startsWith(time))) return 'signed'
    if (!isCurrent || date > now.getDate()) return 'plain'
    return date < now.getDate() ? 'missed' : 'today'
  }

  return Array.from({ length: new Date(year, month, 0).getDate() }, (_, index) => {
    const time = `${year}-${twoDigits(month)}-${twoDigits(index + 1)}`
    return { date: index + 1, time, state: stateOf(index + 1, time) }
  })
}
