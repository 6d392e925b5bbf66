import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { pages } from '@/platform/pages'
import { BY_TAP } from './entering'

export const CALL_PAGE = '/pages/rtc/trtcCalling/trtcCalling'
export const OLDER_CALL_PAGE = '/pages/live/rtc'
/** The kind of push that opens the answering end of the older call page. */
export const CALL_PUSH = 6

/** Sent just before an invitation: the order that the call is billed to. */
export interface CallOrderMessage {
  order_number: string
  callType: string
  /** 6 a counselling order, 7 a demand order, 8 a privilege-service order */
  isType?: number
}

/** The seller calls an order's buyer. `mode_type` 2 is by voice, 3 by video. */
export function callBuyer({ member_id, sn, mode_type }: { member_id: Numeric; sn: string; mode_type?: Numeric }) {
  const query = { userID: member_id, order_number: sn, fromUserID: currentMember()?.id, userType: 2, zixun_type: mode_type }
  return pages.open(OLDER_CALL_PAGE, query, { note: BY_TAP })
}
