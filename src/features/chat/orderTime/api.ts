import { main, type Numeric } from '@/core/endpoints'

/** An open order of the client with the counsellor. */
export interface ConsultOrderTimer {
  sn: string
  title: string
  /** 1 counselling, 2 package, 3 need, 4 rights */
  type: Numeric
  /** The seconds that are left. */
  hour_second: Numeric
  /** The service of which more can be bought at once, or 0. */
  subscribe_id: Numeric
}

/** `is_yue` 1: an order is open between the two, whoever of them bought it. */
export const openOrders = main<{ to_member_id: Numeric }, { data: ConsultOrderTimer[]; count: Numeric; is_yue: Numeric }>(
  '/OrderTime/getMyOrderAll',
)

/**
 * `hour_second` is the seconds used since the last report, and in the answer those that are left: the server counts only
 * while both have the chat open. `pause` says why none pass now.
 */
export const reduceTime = main<{ sn: string; hour_second: number }, { hour_second: Numeric; pause: string }>(
  '/OrderTime/reduceTime',
)
