/** From a grid's picks to the fields of an order. */
import type { Numeric } from '@/core/endpoints'
import type { SlotsOrdered } from '@/features/counselling/ordering/api'
import type { TimeSelection } from '@/features/counselling/slots/grid'
import type { SlotGrid } from '@/features/counselling/slots/slotGrid'
import { toast } from '@/platform/feedback'

export const ASK_FOR_PICK = '请选择预约时间段'
export const NOTHING_PICKED = '预约时间选择为空'

/** What an order says that one slot lasts, whatever its real length. */
export const SlotSeconds = { hour: 3600, quarter: 900 } as const

/** The day's picks, or the person has been told that there are none. */
export const pickOf = ({ picks: [pick] }: SlotGrid, otherwise: string) => pick ?? void toast(otherwise)

export const whenOf = ({ day, time }: TimeSelection) => ({ str_date: day, detail: time.join(',') })

export const slotsOrdered = (subscribe_id: Numeric | undefined, pick: TimeSelection, slotSeconds: number): SlotsOrdered => ({
  subscribe_id,
  advisory_type: 2,
  num: pick.time.length,
  ready_second: pick.time.length * slotSeconds,
  ...whenOf(pick),
})
