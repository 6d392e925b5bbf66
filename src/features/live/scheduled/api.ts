import { live, type Numeric, type PageFields } from '@/core/endpoints'

/** A live that a room's anchor has scheduled. */
export interface RoomAppointmentItem {
  log_id: Numeric
  /** 1 in an interactive room, 2 a pushed stream */
  type: Numeric
  /** The room's number. */
  groupid: string
  title: string
  /** Its start, as it is shown. */
  ktime: string
  /** The same as a date and a time. */
  timing_day: string
  timing_his: string
  /** How many have reserved it. */
  num: Numeric
  /** 1: the member has. */
  is_pay: Numeric
  /** The member's reservation. */
  logs_id?: Numeric
  /** In fen, where the member has yet to buy it. */
  price?: Numeric
  /** Above 0: it is a meeting. */
  identify: Numeric
  thumb?: string
  /** The courseware's pages; "" for none. */
  imagelist: string[] | ''
}

export const scheduledLives = live<{ member_id: Numeric } & PageFields, { data: RoomAppointmentItem[]; count: Numeric }>(
  '/Lives/TrtcChamber/appointmentList',
)

/** Reserves a live in an interactive room: the next one there, unless `log_id` names another. */
export const reserveInteractiveLive = live<{ groupid: string; calendar_id_yh: Numeric; log_id?: Numeric }>(
  '/Lives/TrtcChamber/makeAppointment',
)
export const cancelInteractiveReservation = live<{ log_id: Numeric; groupid: string }>('/Lives/TrtcChamber/destroyAppointment')

/** Reserves a live of a pushed stream; `log_id` is the reservation's. */
export const reservePushedLive = live<
  { roomnumber?: string; calendar_id_yh: Numeric; appointment_id: Numeric },
  { log_id: Numeric }
>('/Lives/Room/AppointmentLog')
export const cancelPushedReservation = live<{ roomnumber?: string; appointment_id: Numeric; log_id?: Numeric }>(
  '/Lives/Room/AppointmentCancel',
)

/** Makes pictures of a PDF's pages, for a live of a pushed stream. Without a `filepath` it takes them away. */
export const setCourseware = live<{ filepath: string; file_name?: string; appointment_id: Numeric }>(
  '/Lives/Courseware/courseware',
)

export interface MeetingRecord {
  title?: string
  start_date?: string
  start_time?: string
  end_date?: string
  end_time?: string
  status?: string
  roomnumber?: string
  /** Whoever called it, and their id. */
  name?: string
  member_id?: Numeric
  /** Whom it admits, where that isn't everybody. */
  admits?: string
  /** 1: it doesn't admit the member yet, and would if they followed its anchor. */
  is_for_fans?: Numeric
  /** The room's password, for those whom it admits. */
  cipher?: string
  thumb?: string
  log_id?: Numeric
}

/** `live_status`: 1 the live that runs in `group_id`, 2 the scheduled one with that `appointment_id`. */
export const sharedLive = live<{ appointment_id?: string; group_id?: string; live_status?: string }, { data: MeetingRecord }>(
  '/Lives/TrtcChamber/getShareLiveDetail',
)
