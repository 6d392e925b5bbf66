import { type Numeric, rest } from '@/core/endpoints'
import type { TimeSelection } from './grid'

export interface DayTimes {
  date: string
  time_range: string[]
}
/** A list, or a record whose values are the list; with `is_new` 2 only today's. */
export type Days = DayTimes[] | Record<string, DayTimes> | DayTimes

/** What a counsellor offers in the coming week (`detail_list`), and what is taken. `type`: 1 online, 2 offline. */
export const bookableTimes = rest<
  { type: Numeric; member_id?: Numeric; is_new?: 2 },
  { status: Numeric; response_data: { detail_list: Days; order_detail_list: Days } }
>('/membertime/membertime/subscribe_time')

/** The caller's own appointments as a counsellor. */
export const scheduledTimes = rest<{ type: Numeric }, { response_data: { lists: TimeSelection[] } }>(
  '/subscribe/subscribe/subscribe_week_time',
)
