import { formatTime } from '@/core/time'
import type { Member } from '../account/members'
import { daysAgo, state } from '../state'

export const SIGN_IN_POINTS = 5
/** When the client has signed in, before today. */
export const SIGNED_DAYS_AGO = [1, 2, 3, 5, 6, 9, 10, 14, 20, 21, 27, 33, 34, 40]
const MAKE_UPS = 3

export const dayBefore = (days: number) => formatTime(daysAgo(days))

const sheets = state(() => new Map([[1, { days: new Set(SIGNED_DAYS_AGO.map(dayBefore)), makeUps: MAKE_UPS }]]))

/** The days on which a member has signed in, and the missed ones that they may still make up. */
export function sheetOf({ id }: Member) {
  if (!sheets().has(id)) sheets().set(id, { days: new Set(), makeUps: MAKE_UPS })
  return sheets().get(id)!
}
