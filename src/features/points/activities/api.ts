import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** Any other kind is a vote. */
export const ActivityKind = { invitation: 3, liveProduct: 4, room: 5, appointment: 7, link: 9, sharedAppointment: 12 } as const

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
  /** The address, for a link. */
  url?: string
  /** For a live room. `is_live` is 2 while it broadcasts. */
  roomnumber?: string
  member_id?: Numeric
  is_live?: Numeric
}

/** The kinds of the calendar, whose numbers mean others than `ActivityKind`. Any other kind is a vote. */
export const ActivityCalendarKind = { invitation: 3, liveProduct: 4, vote: 5, room: 6, link: 7, appointment: 12 } as const

export interface ActivityCalendarEntry {
  /** An `ActivityCalendarKind`. */
  acttype?: Numeric
  activity_id?: Numeric
  kk_start_hour?: string
  /** Its day in words. */
  tt?: string
  image?: string
  /** 2: it is running. */
  state?: Numeric
  title?: string
  /** The lecturer's name. */
  name?: string
  signup?: Numeric
  /** In fen, or words. */
  price?: Numeric
  /** For a live room: 1 it isn't live, 2 it is. */
  is_live?: Numeric
  roomnumber?: string
  member_id?: Numeric
  /** The address, for a link. */
  urls?: string
}

export interface ActivityCalendarDay {
  day?: string
  /** Beside the day: "今天" marks today. */
  tt?: string
  data?: ActivityCalendarEntry[]
}

export interface ActivityCalendarGroup {
  /** 1: the year stands above it. */
  is?: Numeric
  year?: string
  data?: ActivityCalendarDay[]
}

/** `count` is the number of activities, ten of which make a page. */
export const activityCalendar = main<PageFields, { response_data: { data: ActivityCalendarGroup[]; count: Numeric } }>(
  '/Vote/getActivityList',
)

export const hotActivities = main<void, { response_data: Activity[] }>('/Vote/getActivePlate')
