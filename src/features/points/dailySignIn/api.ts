import { main, type Numeric } from '@/core/endpoints'

/** 1: the member has signed in today. */
export const signedToday = main<void, { response_data: Numeric }>('/User/getMemberDaySign')

export interface SignRecord {
  /** Days signed in the month asked for. */
  count: Numeric
  /** Days signed in all. */
  zong_count: Numeric
  /** Consecutive days. */
  sign_count: Numeric
  /** The month's signed days, as dates. */
  list: string[]
  /** Make-ups left. */
  signature_card_count: Numeric
}

/** `month` reads like 2025-3. */
export const signRecord = main<{ month: string }, { response_data: SignRecord }>('/User/get_member_sign_list')

export const SignKind = { today: 1, makeUp: 2 } as const
export type SignKind = (typeof SignKind)[keyof typeof SignKind]

/** `time` reads like 2025-03-07. */
export const signDay = main<{ type: SignKind; time: string }, { integral: Numeric }>('/User/member_sign_add', {
  once: 'untilHeard',
})

export const winners = main<void, { img: string }>('/Vote/xxxx')
