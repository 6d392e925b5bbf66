import { main, type Numeric, rest } from '@/core/endpoints'
import type { Token } from '@/features/account/signIn/api'

/** A mobile number, and the SMS code that was sent to it. */
export interface Proof {
  mobile: string
  code: string
}

export const recoverPassword = rest<Proof & { password: string }, Token>('/user/user/edit_forgetpwd')
export const changePassword = rest<Proof & { password: string }>('/user/user/update_user_password')
export const changeMobile = rest<Proof>('/user/user/edit_mobile', { once: 'untilHeard' })

export const AccountSwitchStatus = { inReview: '1', ready: '2', current: '4' }

export interface LinkedAccount {
  /** The id of the link, not of the member. */
  id: Numeric
  nickname?: string
  head_img?: string
  mobile?: string
  status: Numeric
}

export const linkedAccounts = main<void, { list: LinkedAccount[] }>('/User/getMemberSwitchList')
export const linkAccount = rest<Proof & { phonecode: string }>('/user/user/addMemberSwitch', { once: 'untilHeard' })
export const unlinkAccount = main<{ id: Numeric }>('/User/delMemberSwitch', { once: 'untilHeard' })
export const switchAccount = rest<{ id: Numeric }, Token>('/user/user/member_switch')

/** Every PIN travels as its digest. `is_reset` 1: set without the old PIN; 0: changed, with `old_pay_password`. */
export const savePin = rest<{ pay_password: string; re_pay_password: string; is_reset: 0 | 1; old_pay_password?: string }>(
  '/user/user/edit_member_paypassword',
  { once: 'untilHeard' },
)
export const checkSmsCode = rest<Proof>('/user/user/check_sms_code')
