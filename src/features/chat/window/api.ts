import { main, mirror, type Numeric } from '@/core/endpoints'

/** `position` is the chat's presence key, `tab` the browser tab that shows the chat. */
export const enterPresence = mirror<{ position: string; tab: string }>('/api/getIntoPosition')
export const leavePresence = mirror<{ position: string; tab: string }>('/api/getLeavePosition')

/** The free messages that are left for this peer; 999 and 999999 mean no limit. `hua` is the peer's greeting. */
export const freeMessages = mirror<{ stuff_id: string; type: Numeric }, { count: Numeric; hua: string }>('/api/getMyResidue')

export interface MicLinkOffer {
  /** Above 0: there is an offer. */
  id: Numeric
  /** 1: a chat with the member shows it. */
  is_button: Numeric
  /** In fen a minute. */
  price: Numeric
  iscoupons?: Numeric
}
export const linkMicOffer = main<{ to_member_id: Numeric }, { data: MicLinkOffer }>('/Tarot/getMemberDisabuse')

/** `ready_second` carries minutes. */
export const orderLinkMic = main<
  { to_member_id: Numeric; ready_second: number; sn: ''; appraisal_id: ''; coupon_id: Numeric },
  { response_data: { sn: string } }
>('/Tarot/createOrder')
/** Takes the coins. `group_id` is the order's room. */
export const payLinkMic = main<{ sn: string }, { response_data: { sn: string; group_id: Numeric } }>('/Tarot/payOrder')

export interface TarotGroupOrder {
  id: Numeric
  /** The client. */
  member_id: Numeric
  appraisal_id: Numeric
  /** 1: it may be completed. */
  is_affirm: Numeric
}
export const readingOrder = main<{ group_id: string }, { data: TarotGroupOrder }>('/Tarot/getOrderDetail')
