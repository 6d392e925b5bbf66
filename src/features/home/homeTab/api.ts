import { main, type Numeric } from '@/core/endpoints'
import type { MoneyNotice } from '@/features/kit/notices/boxes'

/** `silence` 1: a day of mourning. */
export const siteConfig = main<void, { data: { silence: Numeric } }>('/Config/getSiteConfig')

/** Code 1: there is something to say about the member's offline courses, a line each. */
export const enrolmentNotices = main<void, { data: string[] }>('/FloorClass/getPopFloorClassDataV1')

/** Code 2: something the member has published needs attention. `type` 1 the introduction, 2 the courses, 3 the materials. */
export const publishingNotice = main<void, { type: Numeric }>('/Project/getMyClassCount')

/** Code 0: the member's city is not on record. */
export const cityCheck = main('/User/isAddress')

export const moneyNotices = main<void, { data: MoneyNotice[] }>('/Notice/getUnreadMessage')

export const membershipCoupons = main<void, { data: { count: Numeric; img?: string } }>('/Coupons/getMyCouponsByVip')
