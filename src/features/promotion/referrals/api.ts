import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { UserInfo } from '@/core/member'

export interface Invitee {
  id: Numeric
  head_img?: string
  name?: string
  nickname?: string
  /** 3: their own invitees can be looked at. */
  member_type?: Numeric
  /** How many they have brought. */
  count?: Numeric
  mobile?: string
  /** 1 normal, 2 frozen, 99 closed */
  status?: Numeric
  /** 1: they have signed in to the app. */
  is_login?: Numeric
  created_time?: string
}
type InviteesOf = PageFields<'num'> & { from_member_id: Numeric; integral_id?: Numeric }
type Invitees = { response_data: { list: Invitee[]; count: Numeric } }
/** Who has registered through a member; `from_member_id` 0 is oneself. */
export const invitees = main<InviteesOf, Invitees>('/user/my_promote')
/** Whom a participant has brought into an invitation activity. */
export const activityInvitees = main<InviteesOf, Invitees>('/Integral/PromotionList')
/** The own invitees as a table. It holds names and numbers, so only the token opens it. */
export const INVITEES_EXPORT = '/User/my_promote_csv'

export type Referrer = Pick<UserInfo, 'head_img' | 'nickname' | 'xcx_qrcode' | 'mobile'>
/** `shop_id` is the member id of one's own adviser; 0 without one. */
export const myReferrer = main<void, { response_data: Referrer; shop_id: Numeric }>('/User/get_tuijianren')

/** The `code` with which something is refused that would show the member's own QR code, while they have none. */
export const NO_QR_CODE = 3
export type QrCodes = Required<Pick<UserInfo, 'xcx_qrcode' | 'weixin_zhifu' | 'zhifubao_zhifu'>>
export const saveQrCodes = main<QrCodes, { response_data: UserInfo }>('/User/get_edit_qrcode')

export interface StudentRow {
  member_id: Numeric
  head_img?: string
  nickname?: string
  name?: string
  mobile?: string
  /** 1 recruited by the member, 2 by one of the member's recruits */
  recom_is?: Numeric
}
export const students = main<PageFields, { data: StudentRow[]; count: Numeric }>('/Project/getProjectActivity')

export const CALL = 1
export const MESSAGE = 2
export type StudentAction = typeof CALL | typeof MESSAGE

export const CommissionIssueState = { unreviewed: 1, due: 2, rejected: 3, issued: 4, refunded: 5 } as const

/** What has been ordered. */
export const PromotedKind = { consultation: 1, package: 2, course: 3, coupon: 12, liveCoupon: 14 } as const

export interface PromotionOrderRow {
  sn?: string
  /** A `PromotedKind`, or something else. */
  type?: Numeric
  /** The buyer. */
  nickname?: string
  /** A `CommissionIssueState`. */
  is_issue?: Numeric
  created_time?: string
  /** The member's share in CNY; "0.00": there is none. */
  dprice?: string
  /** Empty until the share is paid out. */
  dcreated_time?: string
}
/** The values of `type`: all orders, those that came through a listener's links, and those through a seller's. */
export const PromotedBy = { anybody: 0, listener: 2, seller: 3 } as const
/** `shouyi` is all that the member has earned by such orders, in CNY. */
export const promotionOrders = main<
  PageFields & { type: number },
  { data: PromotionOrderRow[]; count: Numeric; shouyi: Numeric }
>('/User/mySonOrder')

export interface MemberCommissionRow {
  sn?: string
  /** What was bought, as text. */
  type?: string
  /** The buyer. */
  nickname?: string
  /** A `CommissionIssueState`. */
  is_issue?: Numeric
  pay_time?: string
  /** In fen. */
  price?: Numeric
  /** "0.00": the order has earned no commission. */
  dprice?: string
}
