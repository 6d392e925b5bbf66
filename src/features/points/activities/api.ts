import { main, type Numeric } from '@/core/endpoints'

/** Any other kind is a vote. */
export const ActivityKind = { voteEntry: 3, liveProduct: 4, room: 5, appointment: 7, link: 9, sharedAppointment: 12 } as const

export interface Activity {
  id: Numeric
  /** An `ActivityKind`. */
  acttype?: Numeric
  title?: string
  posterimg?: string
  /** The start's day and time, as they are shown. */
  kk_start_time1?: string
  kk_start_time2?: string
  /** 1: it hasn't started. */
  show_status?: Numeric
  signup?: Numeric
  /** Of a link. */
  url?: string
  /** Of a live room; `is_live` is 2 while it broadcasts. */
  roomnumber?: string
  member_id?: Numeric
  is_live?: Numeric
}

export const hotActivities = main<void, { response_data: Activity[] }>('/Vote/getActivePlate')
