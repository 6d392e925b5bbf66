import { rest } from '@/core/endpoints'
import type { Token } from '@/features/signIn/api'

/** A mobile number, and the SMS code that was sent to it. */
export interface Proof {
  mobile: string
  code: string
}

export const recoverPassword = rest<Proof & { password: string }, Token>('/user/user/edit_forgetpwd')
export const changePassword = rest<Proof & { password: string }>('/user/user/update_user_password')
export const changeMobile = rest<Proof>('/user/user/edit_mobile')
