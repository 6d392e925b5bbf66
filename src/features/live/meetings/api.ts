/** Morning meetings are scheduled lives of their own group. */
import { live, type Numeric, type PageFields } from '@/core/endpoints'

/** `roomtypegroup` */
export const MORNING_MEETINGS = 4

export interface MorningMeeting {
  appointment_id: Numeric
  appointment_title?: string
  timing_day?: string
  timing_his?: string
  /** In CNY; 0 for none. */
  price?: Numeric
}

export const ownMeetings = live<PageFields & { roomtypegroup: number }, { data: MorningMeeting[]; count: Numeric }>(
  '/Lives/LiveRecord/getAnAnchorAppointmentList',
)

/** `price` is in fen, `price_xian` as it was typed. */
export const createMeeting = live<{
  id: 0
  appointment_title: string
  price_xian: string
  price: number
  datetime: string
  roomtypegroup: number
  member_id?: Numeric
}>('/Lives/LiveRecord/makeAnAnchorAppointment', { once: 'untilHeard' })
