import { computed, reactive, ref, shallowRef } from 'vue'
import { keepCurrent } from '@/core/current'
import type { Numeric } from '@/core/endpoints'
import { type Loading, useLoading } from '@/core/loading'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { bookableTimes } from './api'
import {
  afterTap,
  type BookingSlot,
  comingDates,
  type GridRule,
  type Mark,
  type PickRule,
  picksOf,
  slotLength,
  SlotState,
  type TimeSelection,
  weekOf,
} from './grid'
import { marksOfTimes } from './marks'

interface Options extends PickRule {
  /** Known at once, or asked for when the page loads. */
  marks: Mark[] | Loading<Mark[]>
  picked?: TimeSelection[]
}

export type SlotGrid = ReturnType<typeof useSlotGrid>

/** The state behind `SlotGrid.vue` and `PickBar.vue`. The route's `set_range_time` sets the slots' length. */
export function useSlotGrid(usual: GridRule, { marks, picked: first = [], ...picking }: Options) {
  const page = usePage()
  const rule = { ...usual, minutes: slotLength(page.query.set_range_time, usual.minutes) }
  const loading = Array.isArray(marks) ? undefined : marks
  if (loading) keepCurrent(loading.again)

  // The columns stay: moved on at midnight, they would put the next pick on another day than the last.
  const dates = comingDates()
  const shown = ref(0)
  const picked = shallowRef(first)
  const booked = shallowRef<TimeSelection[]>([])
  const known = () => (Array.isArray(marks) ? marks : (marks.value ?? []))
  const week = computed(() => weekOf(rule, [...known(), [SlotState.mine, booked.value]], picked.value, dates))
  const picks = computed(() => picksOf(week.value))

  function onChangeDay(index: number) {
    if (index !== shown.value && picking.days === 'shown') picked.value = []
    shown.value = index
  }

  function onChangeCurr(slot: BookingSlot) {
    const after = afterTap(picks.value, dates[shown.value]!, slot, picking)
    picked.value = after.picks
    if (after.refusal) void toast(after.refusal)
  }

  /** These slots are the member's now, and can't be ordered a second time. */
  const markBooked = (slots: TimeSelection) => void (booked.value = [...booked.value, slots])

  return reactive({ rule, most: picking.most, loading, week, shown, picks, booked, onChangeDay, onChangeCurr, markBooked })
}

/** The marks of a counsellor's coming week. `type`: 1 online, 2 offline. */
export const useCounsellorTimes = (member_id: Numeric | undefined, type: Numeric) =>
  useLoading(
    () => bookableTimes({ type, member_id }),
    ({ response_data }) => marksOfTimes(response_data),
  )
