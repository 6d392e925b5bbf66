import { type Numeric, rest } from '@/core/endpoints'

/** Money, an open order or a membership that an account still has. */
export interface Leftover {
  title: string
  /** How much or how many, with the unit. */
  value: Numeric
  /** The route where its owner settles it. */
  url?: string
}
/** Deletes the account for good. A refusal tells what is left in it. */
export const cancelAccount = rest<void, { response_data: { lists: Leftover[] } }>('/user/user/user_logged', {
  once: 'untilHeard',
})
