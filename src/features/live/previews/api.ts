import { live, type Numeric } from '@/core/endpoints'
import type { LiveAppointment } from '@/features/live/show/api'

/** An appointment as it is announced. Here `timing_his` is the time of day alone. */
export interface LivePreview extends LiveAppointment {
  roomnumber?: string
  timing_day?: string
  /** How many have booked it. */
  peoplenum?: Numeric
  calendar_id_zb?: Numeric
}

/** The member's own. `livetype`: 1 pushed shows, 2 interactive ones. `tt` stands in for an empty list. */
export const ownPreviews = live<{ livetype: number; roomnumber?: string }, { data: LivePreview[]; count: number; tt: string }>(
  '/Lives/Room/getAppointmentInfo',
)

/** A `type` of `schedulePushedShow`; 8 is daily, 1 to 7 are the weekdays. */
export const NOT_REPEATED = 9
/** A `code` of `schedulePushedShow` that is not told. */
export const QUIET_REFUSAL = 3

/** Schedules a pushed show. `timing_his` is the whole date and time. */
export const schedulePushedShow = live<{ timing_his: string; type: Numeric; calendar_id_zb: Numeric; appointment_title: string }>(
  '/Lives/Room/addEcitAppointment',
  { once: 'untilHeard' },
)

/** Of a pushed show. Its tickets are paid back. */
export const cancelPushedShow = live<{ appointment_id: Numeric }>('/Lives/Room/AppointmentOff', { once: 'untilHeard' })
export const cancelInteractiveShow = live<{ appointment_id: Numeric }>('/Lives/TrtcChamber/deleteAppointment', {
  once: 'untilHeard',
})
