import { live, type Numeric } from '@/core/endpoints'
import type { LiveCouponCard, LuckyBag } from '@/features/live/commerce/api'

export interface RoomOutcome {
  ErrorCode: Numeric
  ErrorInfo: string
}
const ERROR_CODED = { errorCoded: true }

/** What runs in a room when a viewer comes in. */
export interface RoomOffers {
  luckybag: LuckyBag
  coupon: LiveCouponCard[]
}

/** The `ErrorCode` of `enterPushedRoom`. The last is for a visitor, who has to sign in before they can pay. */
export const LiveEntryCode = { granted: 0, unreadable: 1, pay: 2, password: 3, refused: 5, signIn: 6, signInToPay: -1 } as const

/** In `ErrorInfo`, beside the code of a refusal: no show runs. */
export const SHOW_OVER = '直播已结束'
export const NO_SHOW_YET = '暂无直播'

export interface LiveRoomEntry extends RoomOutcome, RoomOffers {
  GroupInfo: {
    visitor_id?: Numeric
    record_id?: Numeric
    /** 2: the room sells goods. */
    certification?: Numeric
    /** 7: the picture bears the viewer's watermark. */
    roomtype?: Numeric
    is_sgin?: Numeric
    /** In coins. */
    roomprice?: Numeric
    /** With the room's topic. */
    room?: { roomnotice1?: string }
  }
  /** The courseware's pages. */
  imagelist: string[]
  ticket_id: Numeric
}

type ViewingOrder = RoomOutcome & { GroupInfo: { sn?: string } }
type ViewingPayment = { sn: string; pay_password: string }

/** The `ErrorCode` of a payment whose payer has set no PIN. */
export const NO_PIN = 2

/** Into a pushed-stream room; `cipher` is the typed password, or empty. Its codes are ways in rather than a yes or no. */
export const enterPushedRoom = live<{ GroupId: string; cipher: string }, LiveRoomEntry>('/Lives/user/in_room', { uncoded: true })
export const leavePushedRoom = live<{ roomnumber: string; visitor_id: Numeric }>('/Lives/user/exit_room')
export const orderPushedViewing = live<{ record_id: Numeric }, ViewingOrder>('/Lives/user/add_order', ERROR_CODED)
export const payPushedViewing = live<ViewingPayment, RoomOutcome>('/Lives/user/pay_live', { ...ERROR_CODED, once: true })
export const redeemTicket = live<{ ticket_id: Numeric; GroupId: string }, RoomOutcome>('/Lives/User/use_ticket', {
  ...ERROR_CODED,
  once: true,
})

/** The `code` of `enterInteractiveRoom`. Any other is a failure, which says `SHOW_CLOSED` where no show runs. */
export const InteractiveEntryCode = { granted: 1, refused: 5, pay: 66, password: 99 } as const
export const SHOW_CLOSED = '直播已关闭'

export interface InteractiveRoomEntry extends RoomOffers {
  record_id: Numeric
  /** 2: the room sells goods. */
  certification: Numeric
  /** In coins. */
  price: Numeric
}

/** Into an interactive room. One that is anchored from a browser goes by its scheduled live, and its `groupid` is 0. */
export const enterInteractiveRoom = live<{ groupid: Numeric; cipher: string; appointment_id?: Numeric }, InteractiveRoomEntry>(
  '/Lives/TrtcChamber/inToRoomUserRecord',
)
export const leaveInteractiveRoom = live<{ groupid: string; appointment_id?: Numeric }>('/Lives/TrtcChamber/exitRoomUserRecord')

/** The `data` of `browserLiveState`. Any other: it is over. */
export const BrowserLiveState = { onAir: 1, waiting: 2 } as const

/** Whether a live that is anchored from a browser has begun. */
export const browserLiveState = live<{ type: 2; group_id: string }, { data: Numeric }>('/Lives/Courseware/abc8')
export const orderInteractiveViewing = live<{ groupid: string }, ViewingOrder>('/Lives/TrtcChamber/addTrtcOrder', ERROR_CODED)
export const payInteractiveViewing = live<ViewingPayment, RoomOutcome>('/Lives/TrtcChamber/payTrtcLive', {
  ...ERROR_CODED,
  once: true,
})

/**
 * `type` 1 gives whoever may watch the addresses to play; `type` 2 gives the anchor those to push to, for a room or for a
 * flow.
 */
export const streamAddresses = live<
  { type: 1 | 2; roomnumber?: string; flowNumber?: string },
  { data: { flv?: string; rtmp?: string; webrtc?: string } }
>('/Lives/Room/getLiveAddress')

/** `info` is empty for a room that has no record. */
export const roomCover = live<{ GroupId: string }, { info: { roombg?: string } | '' | null }>('/Lives/Room/getRoomInfoByNmuber')

export const MemberLiveState = { over: 1, onAir: 2 } as const

export interface MemberLiveInfo {
  /** A `MemberLiveState`. */
  is_live: Numeric
  groupid?: string
  /** The cover. */
  backcloth?: string
  title?: string
}

/** An anchor's interactive room, as anybody may know it. */
export const interactiveRoomOf = live<{ member_id: Numeric }, { data: MemberLiveInfo }>('/Lives/TrtcChamber/getMemberLiveInfo')
