import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { UserInfo } from '@/core/member'

/** How many have registered through the member's code. */
export const promotedCount = main<void, { response_data: { count: Numeric } }>('/user/my_promote')

export type Referrer = Pick<UserInfo, 'head_img' | 'nickname' | 'xcx_qrcode' | 'mobile'>
/** `shop_id` is the member id of one's own adviser; 0 without one. */
export const myReferrer = main<void, { response_data: Referrer; shop_id: Numeric }>('/User/get_tuijianren')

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
