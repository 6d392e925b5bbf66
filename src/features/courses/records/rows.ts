/** The rows of a member's studies and sign-ups, which their pages load. Amounts are in fen, times are texts. */
import type { Numeric } from '@/core/endpoints'

export interface RecordedCourseRow {
  id?: Numeric
  cover_thumb?: string
  title?: string
  /** 1 not watched, 2 partly, 3 finished, 4 expired */
  status?: Numeric
  /** How far it is watched. */
  look?: string
  /** The lecturer. */
  name?: string
  /** The end of access; 0 for none. */
  endtime?: Numeric
}

export interface SalonRow {
  thumb?: string[]
  title?: string
  lecturer?: string
  /** 1 to come, 2 and 4 attended, 3 cancelled */
  status?: Numeric
  start_time?: string
  address?: string
  created_time?: string
  latitude?: Numeric
  longitude?: Numeric
}

/** An offline course, a member's seat in one, or a live class that they have bought. */
export interface SignUpRow {
  id?: Numeric
  /** The course, where `id` is that of a sign-up. */
  pid?: Numeric
  /** What cancelling and rebooking name a sign-up by. */
  order_id?: Numeric
  /** A sign-up's kind, which its rating names. */
  type?: Numeric
  thumb?: string
  title?: string
  /** 2: it shows its prices, and may be cancelled. */
  ybjz?: Numeric
  price?: Numeric
  price_old?: Numeric
  /** 2: a series. Any other value but an empty one: a scheduled course. */
  tt?: Numeric
  start_time?: string
  quarni_time?: string
  quarni_address?: string
  created_time?: string
  /** 1 signed up, 2 and 4 attended, 3 and 9 refunded */
  status?: Numeric
  /** Not 1: the course was cancelled. */
  pstatus?: Numeric
  /** 0: it may be rebooked. 1: it has been. */
  rebook?: Numeric
  /** What is asked before it is rebooked. */
  change_txt?: string
  /** 1: it may be cancelled. */
  tui?: Numeric
  /** The student who has the seat, if it isn't the buyer's own. */
  name2?: string
  /** 1: the viewer is enrolled. */
  is_me?: Numeric
  /** 1: all seats are taken. */
  is_full?: Numeric
  /** Above 0: students can be enrolled. */
  is_belv?: Numeric
  /** 103 and 104 are special places. */
  is_quota_id?: Numeric
  /** 3: refunded. */
  order_status?: Numeric
  pay_time?: string
  total_price?: Numeric
  live_id?: Numeric
  /** 1: an older live product, 3: a recording, of the kind `type`; otherwise an appointment live. */
  tyep?: Numeric
  /** Of a recording: rooms of kind 7 put a watermark on the picture. */
  roomtype?: Numeric
  /** 1: the purchase entitles to signing up, with `rid`. */
  id_buy?: Numeric
  rid?: Numeric
  /** Its details. */
  txt?: DetailLine[]
}

export interface DetailLine {
  name?: string
  value?: Numeric
}
