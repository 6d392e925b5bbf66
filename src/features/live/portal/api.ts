import { live, type Numeric } from '@/core/endpoints'

/** A kind of show that the anchor may start. */
export interface LiveStartOption {
  /** 0 is "连麦直播" and 1 "普通直播"; those above 100 are the kinds of a group of rooms. */
  value: Numeric
  name: string
  /** 1: a pushed stream. Any other: an interactive room. */
  livetype: Numeric
  roomtype?: Numeric
  roomtypegroup?: Numeric
}

export interface AnchorRoomInfo {
  /** 1: the anchor's identity allows broadcasting. */
  authentication: Numeric
  rukou: LiveStartOption[]
  roomnumber: string
  /** How sharp the pushed picture is. */
  definition: Numeric
  /** Of the stream that is pushed. */
  flowNumber: string
  /** The cover. */
  roombg: string
}

/** A `code` of `ownPushedRoom`. open: a pushed show of this anchor is still being sent, and named beside the code. */
export const RoomInfoCode = { unverified: 10, open: 20 } as const

export const ownPushedRoom = live<{ is_type: 1 }, { data: AnchorRoomInfo; roomnumber: string; record_id: Numeric }>(
  '/Lives/Room/getRoomInfo',
)

/** The interactive room of the member; the room's page reads its other fields. */
export interface TrtcRoomRecord {
  /** 1: it may be opened. 2: a show in it is still being sent, as `msgs` says. */
  is_live: Numeric
  groupid: string
  msgs?: string
  title?: string
  member_id?: Numeric
  description?: string
  backcloth?: string
}

export const ownInteractiveRoom = live<void, { data: TrtcRoomRecord }>('/Lives/TrtcChamber/getTrtcUserInfo')

interface Pin {
  /** The card's `user_id` and `jumptype`. */
  room_id: Numeric | undefined
  istype: Numeric | undefined
}
export const pinRoom = live<Pin>('/Lives/User/setTop')
export const unpinRoom = live<Pin>('/Lives/User/delTop')
