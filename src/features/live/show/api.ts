import { live, type Numeric } from '@/core/endpoints'
import type { LiveCouponCard } from '@/features/live/commerce/api'

/** Codes of the server's, which the app only hands on. */
export interface RoomKind {
  roomtype: Numeric
  roomtypegroup: Numeric
}

export interface LiveAppointment extends RoomKind {
  appointment_id: Numeric
  appointment_title: string
  /** Its time, as text. */
  timing_his?: string
  thumb?: string
  /** 1: `thumb` becomes the show's cover. */
  is_thumb?: Numeric
  /** Who may enter: codes of groups, joined by ",". */
  identify?: string
  /** In coins, where viewers pay. */
  price?: Numeric
}

/** `livetype`: 1 pushed shows, 2 interactive ones. */
export const appointmentsToBegin = live<
  RoomKind & {
    livetype: number
    roomnumber: string
    /** Only that one, however far off it is. */
    appointment_id?: Numeric
  },
  { data: LiveAppointment[] }
>('/Lives/LiveRecord/getMyAppointment')

export const editRoom = live<{
  is_type: 1
  /** The cover. */
  roombg: string
  roomtitle: string
  /** The introduction. */
  roomnotice: string
  /** 2: viewers pay `roomprice`, in whole coins. */
  is_charge: 1 | 2
  roomprice: Numeric
  roomnumber: string
  /** The topic. */
  roomnotice1: string
  password: string
}>('/Lives/Room/roomEdit')

export interface ShowBegun {
  GroupInfo: { record_id?: Numeric }
  personTime: Numeric
  praiseLike: Numeric
  /** The vouchers that the anchor can issue, and their number. */
  coupon: LiveCouponCard[]
  count: Numeric
  /** The courseware's pages. */
  imagelist: string[]
}

export const beginPushedShow = live<RoomKind & { GroupId: string; flowNumber: string; appointment_id: Numeric }, ShowBegun>(
  '/Lives/LiveRecord/begin_to_show',
  { uncoded: true },
)

/** A pushed show's figures. `types`: 0 while it runs, 9 at its end. */
export const reportPushedShow = live<{
  GroupId: string
  record_id: Numeric
  flowNumber: string
  praisenum: number
  /** How many are online. */
  looknum: number
  types: 0 | 9
  visitors: number
}>('/Lives/LiveRecord/end_to_show')

export const closePushedShow = live<{ GroupId: string; record_id: Numeric }>('/Lives/Live/normalCloseLive')

/** The anchor has turned a page of the courseware. */
export const turnPage = live<{ roomnumber: string }>('/Lives/LiveOrder/pageTurning')

/** Puts a custom message of the anchor's into the room. */
export const sendToRoom = live<{ roomnumber: string; data: string }>('/Lives/LiveOrder/pageTurningnew')

/** Of a file with slides. */
export const FileStatus = { converting: 1, ready: 2, inUse: 3 } as const

/** A file with slides. A live that is anchored from a browser has several. */
export interface SlideFile {
  id: Numeric
  title?: string
  /** A `FileStatus`. */
  status: Numeric
  /** Pictures, one for each slide. */
  imagelist?: string[]
}

/** `status`: 0 all of the live's files, 3 those in use. The anchor shows `currentSlide` of the `more_lex`-th that is in use. */
export const slideFiles = live<
  { status: 0 | 3; appointment_id?: Numeric; roomnumber?: string },
  { data: SlideFile[]; count: number; more_lex: number; currentSlide: number }
>('/Lives/Courseware/abc3')

/** `status`: 3 uses the file, 2 no longer, 9 deletes it. */
export const changeSlideFile = live<{ id: Numeric; status: 2 | 3 | 9 }>('/Lives/Courseware/abc4')

export const RoomAccessType = { free: 1, paid: 2, password: 3, groups: 4, passwordAndGroups: 5 } as const

/** The `code` of `beginOrScheduleShow` for a show that runs already. */
export const BEGUN_BEFORE = 3

/** Begins an interactive show (`state` 1), or schedules one for `ptime` (`state` 2). */
export const beginOrScheduleShow = live<
  RoomKind & {
    state: 1 | 2
    /** A `RoomAccessType`. */
    type: number
    GroupId: string
    title: string
    /** The cover. */
    backcloth: string
    description: string
    /** In whole coins. */
    price: Numeric
    ptime: string
    /** The entry in the phone's calendar. */
    calendar_id_yh: string
    cipher: string
    identify: string
    appointment_id: Numeric
  },
  { record_id: Numeric }
>('/Lives/TrtcChamber/setRoomBeginToShow')

/** An interactive show's figures; `look` is how many are online. */
export const reportInteractiveShow = live<{ groupid: string; visitors: number; praisenum: number; look: number }>(
  '/Lives/TrtcChamber/updateRoomData',
)

export const closeInteractiveShow = live<{ roomnumber: string; praise?: number; visitors: number }>(
  '/Lives/TrtcChamber/setRoomCloseToShow',
)
