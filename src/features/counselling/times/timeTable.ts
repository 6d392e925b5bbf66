import { computed, reactive } from 'vue'
import { listOf, SILENT, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { oneAtATime, singleTap } from '@/core/taps'
import { bookableTimes, type Days, type DayTimes, scheduledTimes } from '@/features/counselling/slots/api'
import { comingDates, HOURLY, type Mark, SlotState, weekOf } from '@/features/counselling/slots/grid'
import { selections } from '@/features/counselling/slots/marks'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { DELETED, setWeeklyTime, type WeeklyTimeEntry, weeklyTimes } from './api'

const ofToday = (times?: Days) => selections([{ day: comingDates()[0], time: (times as DayTimes | undefined)?.time_range }])

/** A counsellor's weekly entries of one mode (1 online, 2 offline), and what they make of today. */
export function useTimeTable(mode: string | undefined) {
  const entries = useLoading(
    () => weeklyTimes({ type: mode }),
    ({ response_data }) => listOf(response_data),
  )
  const offered = useLoading(
    () => bookableTimes({ type: mode ?? '', member_id: currentMember()?.id, is_new: 2 }),
    ({ status, response_data: times }): Mark[] =>
      same(status, 1)
        ? [
            [SlotState.bookable, ofToday(times?.detail_list)],
            [SlotState.mine, ofToday(times?.order_detail_list)],
          ]
        : [],
    SILENT,
  )
  const scheduled = useLoading(
    () => scheduledTimes({ type: 1 }),
    ({ response_data }) => selections(response_data?.lists),
  )

  const today = computed(() => weekOf(HOURLY, [...(offered.value ?? []), [SlotState.mine, scheduled.value ?? []]])[0]!)
  const load = () => Promise.all([entries, offered, scheduled].map(part => part.again()))

  async function turn(entry: WeeklyTimeEntry) {
    if (mode !== '1' && mode !== '2') return
    const status = same(entry.status, 1) ? 0 : 1
    if (succeeded(await setWeeklyTime({ id: entry.id, status }))) entry.status = status
    await load()
  }

  const edit = (entry?: WeeklyTimeEntry) =>
    pages.replace('/pages/min/creatTime/creatTime', { page: mode, ...(entry && { del: DELETED, listID: entry.id }) })

  return reactive({ entries, today, load, turn: singleTap(oneAtATime(turn, ({ id }) => id)), edit })
}
