import { main, type Numeric, rest } from '@/core/endpoints'
import type { Proof } from '@/features/credentials/api'
import type { Token } from '@/features/signIn/api'

export const AccountSwitchStatus = { inReview: '1', ready: '2', current: '4' }

export interface LinkedAccount {
  /** Of the link, not of the member. */
  id: Numeric
  nickname?: string
  head_img?: string
  mobile?: string
  status: Numeric
}

export const linkedAccounts = main<void, { list: LinkedAccount[] }>('/User/getMemberSwitchList')
export const linkAccount = rest<Proof & { phonecode: string }>('/user/user/addMemberSwitch')
export const unlinkAccount = main<{ id: Numeric }>('/User/delMemberSwitch')
export const switchAccount = rest<{ id: Numeric }, Token>('/user/user/member_switch')
