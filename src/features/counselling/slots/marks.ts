/** The forms in which servers list slots, as the marks of a grid. */
import { listOf } from '@/core/answers'
import { readJson } from '@/platform/routes'
import type { Days, DayTimes } from './api'
import { type Mark, SlotState, type TimeSelection } from './grid'

/** What a service's detail tells of its slots. */
export interface SlotFields {
  /** The JSON text of a list of `TimeSelection`. */
  time_range?: string
  /** By date: what others have booked, and what the viewer has. */
  order_detail_list?: Record<string, string[]>
  my_order_detail_list?: Record<string, string[]>
}

/** Whatever arrived, as a list that the grid can rely on. */
export const selections = (rows: readonly (Partial<TimeSelection> | null)[] | null | undefined): TimeSelection[] =>
  listOf(rows).map(row => ({ day: row?.day ?? '', time: listOf(row?.time) }))

const ofDays = (days?: Days) =>
  selections(
    Object.values<DayTimes | null>((days ?? {}) as Record<string, DayTimes>).map(row => ({
      day: row?.date,
      time: row?.time_range,
    })),
  )

const byDate = (slots?: Record<string, string[]>) => selections(Object.entries(slots ?? {}).map(([day, time]) => ({ day, time })))

export const marksOfTimes = (times?: { detail_list?: Days; order_detail_list?: Days }): Mark[] => [
  [SlotState.bookable, ofDays(times?.detail_list)],
  [SlotState.taken, ofDays(times?.order_detail_list)],
]

export function marksOfDetail({ time_range, order_detail_list, my_order_detail_list }: SlotFields): Mark[] {
  const offered = selections(readJson<TimeSelection[]>(time_range))
  if (!offered.length) return []
  return [
    [SlotState.bookable, offered],
    [SlotState.closed, byDate(order_detail_list)],
    [SlotState.mine, byDate(my_order_detail_list)],
  ]
}
