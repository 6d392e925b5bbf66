import { type Numeric, rest } from '@/core/endpoints'

export interface WeeklyTimeEntry {
  id: Numeric
  /** Weekdays from 1, Monday, joined by commas. A list may carry their names instead. */
  week: string
  /** Slots, joined by commas. */
  time_range: string
  /** 1 on, 0 off */
  status: Numeric
  /** 1 online, 2 offline */
  type: Numeric
}

export const DELETED = 99

export const weeklyTimes = rest<{ type?: Numeric }, { response_data: WeeklyTimeEntry[] }>(
  '/membertime/membertime/member_time_list',
)

export const weeklyTime = rest<{ id?: Numeric }, { response_data: WeeklyTimeEntry }>('/membertime/membertime/member_time_info')

/** With `id` it replaces that entry. */
export const saveWeeklyTime = rest<{ week: number[]; time_range: string[]; type?: Numeric; id?: Numeric }>(
  '/membertime/membertime/member_time_add',
)

/** `response_data` is 1 when it is done. */
export const setWeeklyTime = rest<{ id?: Numeric; status: 0 | 1 | typeof DELETED }, { response_data: Numeric }>(
  '/membertime/membertime/member_time_del',
)
