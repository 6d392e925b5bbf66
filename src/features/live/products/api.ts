import { live, main, type Numeric, rest, sister } from '@/core/endpoints'
import type { CheckoutItem } from '@/features/money/checkout/purchase'

/** What both kinds of live say of themselves. */
interface LiveRecord extends CheckoutItem {
  title?: string
  /** The introduction, as escaped markup. */
  content?: string
  /** The first line of a shared card. */
  contents?: string
  thumb?: string
  /** 1 free, 2 paid, 0 over */
  free_type: Numeric
  /** 1 bought, 2 for sale */
  is_buy: Numeric
  /** The anchor. */
  member_id?: Numeric
  /** The start, in Unix seconds, and as it is shown. */
  times?: Numeric
  live_date?: string
  live_time?: string
  /** 1: there may be an offer that takes the place of a purchase. */
  tanc?: Numeric
  appointment_id?: Numeric
  /** 99: anchored from a browser. */
  roomtypegroup?: Numeric
}

/** A live that an anchor has scheduled. */
export interface LiveDetail extends LiveRecord {
  appointment_title?: string
  /** Above 0: the member's reservation. */
  is_appointment?: Numeric
  roomnumber?: string
  userID?: Numeric
}
export const scheduledLiveDetail = live<{ appointment_id: Numeric }, { data: LiveDetail }>('/Lives/TrtcChamber/liveDetail')

/** A live class, which plays in a frame. */
export interface LiveInfo extends LiveRecord {
  /** Until when it is free, in Unix seconds; 0 for never. */
  free_end_time?: Numeric
  /** Its key in the viewing history, and in the list of guests. */
  hdv_id?: Numeric
  /** Empty for whoever may not watch. */
  play_url?: string
  /** 1: the member's nickname holds characters that the player can't take. */
  tszf?: Numeric
}
export const liveClassDetail = rest<
  { id: Numeric },
  { response_data: { live_info: LiveInfo; live_kejian?: { kejian_url: string }[] } }
>('/live/live/live_info')

/** Whether the member is a guest, who needn't pay. */
export const guestState = rest<{ hdv_id: Numeric; live_id: Numeric }, { response_data: { hasWhite: Numeric } }>(
  '/live/live/check_member_white',
)

/** `is_anniu` 1: it can be reserved. `is_yy` 1: the member has. */
export const reservationState = main<{ live_id: Numeric }, { data: { is_anniu: Numeric; is_yy: Numeric } }>(
  '/Live/isReservationData',
)
export const reserveClass = main<{ live_id: Numeric }>('/Live/addReservationData')
export const cancelClassReservation = main<{ live_id: Numeric }>('/Live/delReservationData')

/** `status`: 1 agrees, 2 withdraws. `type`: 1 a live class, 2 a scheduled live. */
export const setConsent = main<{ live_id: Numeric; status: 1 | 2; type: 1 | 2 }>('/LiveAgreement/agreementCheck')

/** `code` 1: there is an offer, and `msg` words it. */
export const receivingOffer = main<{ appointment_id: Numeric }>('/Receiving/popUp')
/** Takes up the offer that was asked for last. */
export const acceptOffer = main('/Receiving/xiace', { once: 'untilHeard' })

interface LiveOrder {
  live_id: Numeric
  appointment_id: Numeric
  /** The coupon. */
  bargain_id: Numeric
  /** The referrer's phone. */
  mobile: string
}
type OrderReply = { response_data: { sn: string; price: Numeric } }
export const orderClass = main<LiveOrder, OrderReply>('/Live/create_order')
export const orderScheduledLive = main<LiveOrder, OrderReply>('/Jlive/add_order')

export const recordViewing = sister<{ hdv_id?: Numeric; member_id?: Numeric }>('/Webproject/live_history')
