import { main, type Numeric, rest } from '@/core/endpoints'
import type { Token } from '@/features/account/signIn/api'

/** Who brought the new member, and by what. */
export interface Invitation {
  from_member_id: string
  share_member_id?: string
  share_distribution?: string
  /** The member who invited to an activity. */
  integral_tj_id?: string
  /** The test, the bargained course or the activity. */
  integral_id?: string
  project_id?: string
  information_id?: string
}

export const randomNickname = rest<void, { response_data: string }>('/user/user/getnickname')
export const register = rest<
  { mobile: string; code: string; password?: string; nickname: string; phonecode: string } & Partial<Invitation>,
  Token
>('/user/user/register', { once: 'untilHeard' })

/** `type` 1 the invited person has registered, 2 has opened the test */
export const testInvitation = main<{ type: 1 | 2; member_id: Numeric; appraisal_id: Numeric }>('/Evaluation/invite', {
  once: 'untilHeard',
})
/** One cut for the friend's bargain; `type` 1: it comes with a registration. Code 2: this member can do no more for it. */
export const HelpCode = { done: 2 } as const
export const bargainHelp = main<{ type?: 1; member_id: Numeric; project_id: Numeric }>('/ProjectNew/invite', {
  once: 'untilHeard',
})
