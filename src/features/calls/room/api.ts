import { live, mirror, type Numeric } from '@/core/endpoints'

/** The `advisory_type` of a room with a booked start. */
export const BOOKED = 2

export interface RoomRecord {
  /** The counsellor. */
  to_member_id: Numeric
  /** Who is credited as the seller of what is ordered in the room. */
  from_id: Numeric
  advisory_type: Numeric
  /** 1: a booked room has started. */
  status: Numeric
  /** The booked start, in Unix seconds and as shown. */
  s_starttime: Numeric
  time: string
  title: string
  nickname: string
}

/** What can be offered in a room. */
export interface Product {
  id: Numeric
  type?: Numeric
  /** 5 a consultation, 6 a package */
  type_id?: Numeric
  /** The counsellor's, in the seller's list. */
  name?: string
  title?: string
  /** Fen. */
  price?: Numeric
}

/** `msg` is the room's welcome. */
export const roomRecord = live<{ sn: string }, { data: RoomRecord }>('/Api/ChatRoom/getRooomInfo')
export const reportEntry = live<{ sn: string }>('/Api/ChatRoom/enter_room')
export const reportExit = live<{ sn: string }>('/Api/ChatRoom/exit_room')
export const recordRoomMessage = mirror<{ group_id: string; MsgType: string; MsgContent: string; ID: string }>(
  '/api/orderGroupChatRecord',
)

export const packagesOnSale = live<{ page: 1; num: number; keywords: string }, { data: Product[] }>('/api/Subscribe/getSaleList')

export const RENEWAL_PATH = '/api/Subscribe/renewOrderPay'
/** `price` is in fen, and buys as many minutes as `ready_second` says. */
export const orderRenewal = live<{ sn: string }, { sn: string; price: Numeric; ready_second?: Numeric }>(
  '/api/Subscribe/renewOrder',
)
/** For a link-mic order; `ready_second` carries minutes. */
export const orderMinutes = live<{ sn: string; ready_second: number }, { response_data: { sn: string } }>(
  '/Api/Tarot/createOrderNew',
)
/** From the coins, without a PIN. */
export const payMinutes = live<{ sn: string }>('/Api/Tarot/payOrderNew')
