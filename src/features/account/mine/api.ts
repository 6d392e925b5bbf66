import { main, type Numeric } from '@/core/endpoints'

export interface MemberIdentity {
  head_img?: string
  /** A picture that lies over the avatar. */
  avatar_frame?: string
  nickname?: string
  sign?: string
  /** 1: the yellow-V badge */
  yellow?: Numeric
  /** 1 to 24 */
  grade?: Numeric
  is_sale?: Numeric
  /** A short badge text. */
  ajia?: string
  /** Follows, fans and favourites. */
  attention?: Numeric
  fensi?: Numeric
  collection?: Numeric
  /** The membership. */
  is_vip?: Numeric
  grade_id?: Numeric
  grade_title?: string
  vip_end?: string
  button?: string
  /** Coins, balance and points, ready to show, each with its unit. */
  currency?: Numeric
  currency_txt?: string
  amount?: Numeric
  amount_txt?: string
  integral?: Numeric
  integral_txt?: string
  /** 1: also a member of the sister service */
  is_rozavod?: Numeric
  /** The referrer. */
  tjnickname?: string
  tjname?: string
}
export const memberIdentity = main<{ member_id?: Numeric }, { data: MemberIdentity }>('/AppMember/getMemberIdentity')

export const superVip = main<void, { viptime: string; img: string }>('/Rozavod/getIsSuperVIP')
export const expiringCoupons = main<void, { response_data: Numeric }>('/Coupons/coupons_expire_count')
export const giftCounts = main<void, { count: { all: Numeric } }>('/VipGive/getMyGiveCount')
export const myStores = main<{ store_type: number; verif_status: number }, { count: Numeric }>('/Store/getMyStore')
/** `is_equity` 1: the member may run a personal shop. */
export const shopStatus = main<void, { is_equity: Numeric }>('/SmallShop/getMyShopStatus')
/** Code 1 with a `count` of 0: there are new orders, but none to confirm. */
export const ordersToConfirm = main<void, { count: Numeric }>('/Receiving/confirmed')

/** A `code` of 1 or more: consultation orders are waiting, and `msg` says so. */
export const pendingOrders = main('/Subscribe/PendingOrder')
export const caseRecordReminder = main('/CaseRecord/isCaseRecordInfo')
export const expiringPoints = main<void, { text: string }>('/IntegralAll/memberIntegralExpireReminder')
