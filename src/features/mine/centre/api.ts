import { main, type Numeric } from '@/core/endpoints'

export const superVip = main<void, { viptime: string; img: string }>('/Rozavod/getIsSuperVIP')
export const expiringCoupons = main<void, { response_data: Numeric }>('/Coupons/coupons_expire_count')
/** What the member has still to hand on: courses, memberships, coupons, and all of them. */
export type GiftCounts = Record<'p' | 'v' | 'c' | 'all', Numeric>
export const giftCounts = main<void, { count: GiftCounts }>('/VipGive/getMyGiveCount')
export const myStores = main<{ store_type: number; verif_status: number }, { count: Numeric }>('/Store/getMyStore')
/** Code 1 with a `count` of 0: there are new orders, but none to confirm. */
export const ordersToConfirm = main<void, { count: Numeric }>('/Receiving/confirmed')

/** A `code` of 1 or more: consultation orders are waiting, and `msg` says so. */
export const pendingOrders = main('/Subscribe/PendingOrder')
export const caseRecordReminder = main('/CaseRecord/isCaseRecordInfo')
export const expiringPoints = main<void, { text: string }>('/IntegralAll/memberIntegralExpireReminder')
