import type { ConsultOpenSettings } from '@/features/counselling/practice/api'
import { counsellorById } from './counsellors'
import { memberById } from '../account/members'
import { state } from '../state'

/** "即刻倾听" is the member's `is_open_now`, the vouchers are the counsellor's `givesCoupons`; this is the rest. */
interface Habits {
  acceptsByHand: boolean
  /** "HH:MM:SS", or empty. */
  from: string
  until: string
  /** Day numbers joined by commas; 0 is Sunday. */
  weekdays: string
}

const BY_HAND = [102, 108]
const habits = state<Record<number, Habits>>(() => ({}))

export const habitsOf = (counsellorId: number) =>
  (habits()[counsellorId] ??= { acceptsByHand: BY_HAND.includes(counsellorId), from: '', until: '', weekdays: '' })

export const isListening = (counsellorId: number) => memberById(counsellorId)?.is_open_now === 1

const flag = (on: unknown) => (on ? 1 : 2)

/** As the app reads them: 1 on, 2 off. */
export function openSettingsOf(counsellorId: number) {
  const { acceptsByHand, from, until, weekdays } = habitsOf(counsellorId)
  return {
    is_open_now: flag(isListening(counsellorId)),
    isauto: flag(!acceptsByHand),
    iscoupons: flag(counsellorById(counsellorId)?.givesCoupons),
    open_time1: from || 0,
    open_time2: until || 0,
    open_week: weekdays,
  } satisfies ConsultOpenSettings
}
