import { main, mirror, type Numeric, type PageFields } from '@/core/endpoints'

/** The `type` of a link-mic order's room, which has no camera. */
export const VOICE_ROOM = 91

export interface RoomListItem {
  sn: string
  /** 0: the order has no room yet. */
  c: Numeric
  room_id: Numeric
  type: Numeric
  type_title: string
  title: string
  /** How many have joined. */
  num: Numeric
  /** The remaining time, as shown. */
  hour_seconds: string
  /** 2: booked for `str_date` and `detail`. */
  advisory_type: Numeric
  str_date: string
  detail: string
  /** Of the other party. */
  head_img: string
  nickname: string
  /** The end of validity, as shown. */
  o_endtime: string
}

export const myRooms = main<PageFields & { type?: 0; status?: 1 }, { data: RoomListItem[]; count: Numeric }>('/ChatRoom/xunlian')
/** `number` is the room's id, in messaging too. */
export const createRoom = mirror<{ sn: string }, { number: Numeric }>('/api/addGroupListDataNew')

/** `response_data` is the time left, in milliseconds. `member_id` gets a push before the end; `iss` 1 offers a renewal. */
export const orderTime = main<{ sn: string }, { response_data: Numeric; member_id: Numeric; iss: Numeric }>(
  '/Myorder/order_hour_second',
)
/** `is_free` 2: the call may not start now, and `msg` says why. */
export const memberIsFree = main<{ sn: string }, { is_free: Numeric }>('/User/isMemberFree')
/** With `code` 1 or 2, `msg` is for the notice box. */
export const remindOtherParty = main<{ sn: string }>('/Myorder/OfflineNotification')
