import { main, type Numeric, rest } from './endpoints'
import type { UserInfo } from './member'

export const userInfo = rest<void, { response_data: { lists: UserInfo } }>('/user/user/user_info')

/** 0 a change of a logged-in account, 1 registration, 2 login and recovery, 3 binding during a WeChat login */
export type SmsFlag = 0 | 1 | 2 | 3
export const smsCode = rest<{ mobile: string; flag: SmsFlag; phonecode?: string; tttst: number; answer?: string; type?: number }>(
  '/user/user/send_sms',
)

export const userSignature = rest<void, { response_data: string }>('/suborder/suborder/make_user_sig')

export const dailyActivity = main<{ type: number }>('/user/memberDengluLog')
export const phoneType = main<{ platform: string }>('/User/SetPhoneType')
export const pushClientId = main<{ cid: string }>('/FloorClass/updateCid')
export const deviceOnline = main<{ deviceType: string }>('/user/online')
/** `is_obtain` 1: the app may collect device data. */
export const limitsOfAuthority = main<void, { data: { is_obtain: Numeric } }>('/Admin/ObtainPermissions')

export interface DialLog {
  sn: string
  /** 9 dialling, 8 answered, 1 connected, 2 ended without a connection, 3 a repeated call went unanswered */
  is_jietong: number
  /** Seconds connected. */
  timelen?: number
  addtime?: number
  endtime?: number
  /** The record to update; 0 or absent for a new one. */
  id?: Numeric
  /** 9: the call takes place in a consultation room. */
  istype?: number
}
export const dialLog = main<DialLog, { id: Numeric }>('/Myorder/add_diallog')

export interface VipState {
  isvip: Numeric
  /** The route at which one becomes a member. */
  url?: string
  grade_id?: Numeric
  /** 0: the next order is the first, and gets the rate `firstzk`. */
  isfirst: Numeric
  firstzk?: Numeric
  /** For consultations, courses and set meals. Rates are price factors in tenths. */
  rebate: { rebate_bili: Numeric }[]
}
export const vipState = main<void, { data: VipState }>('/vip/isVip')

export const memberPush = main<{ id: Numeric; type: number; order_number?: string }>('/push/sendpush')
export const orderPush = rest<{
  id: Numeric
  type: number
  form_id?: Numeric
  order_id?: Numeric
  order_type?: number
  subscribe_id?: Numeric
  order_number?: string
}>('/push/push/sendpush')

export const backstageNotice = main('/Notice/noticeBackstage')
/** mode 1 a new member, 2 an inviter, 4 a share */
export const grantCoupons = main<{ mode: number; member_id: Numeric }>('/Coupons/coupons_list_add', { once: 'untilHeard' })

/** Code 1: the member is a certified counsellor. */
export const counsellorCheck = main('/user/UserAuth')
