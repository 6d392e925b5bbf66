import type { ConsultOpenSettings } from '@/features/counselling/practice/api'
import { wallClock } from '@/platform/serverClock'
import { counsellorById } from './counsellors'
import { memberById } from '../account/members'
import { state } from '../state'

/** How a counsellor takes orders. Related switches are the member's `is_open_now` and the counsellor's `givesCoupons`. */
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

/** Whether the counsellor's switch is on, whatever the hour. */
const isOpen = (counsellorId: number) => memberById(counsellorId)?.is_open_now === 1

/** By the servers' clocks. Without hours or weekdays of their own, always. */
function isWithinHours({ from, until, weekdays }: Habits) {
  const now = new Date(wallClock())
  const time = now.toISOString().slice(11, 19)
  return time >= from && (!until || time <= until) && (!weekdays || weekdays.includes(String(now.getUTCDay())))
}

export const isListening = (counsellorId: number) => isOpen(counsellorId) && isWithinHours(habitsOf(counsellorId))

const flag = (on: unknown) => (on ? 1 : 2)

/** As the app reads them: 1 on, 2 off. */
export function openSettingsOf(counsellorId: number) {
  const { acceptsByHand, from, until, weekdays } = habitsOf(counsellorId)
  return {
    is_open_now: flag(isOpen(counsellorId)),
    isauto: flag(!acceptsByHand),
    iscoupons: flag(counsellorById(counsellorId)?.givesCoupons),
    open_time1: from || 0,
    open_time2: until || 0,
    open_week: weekdays,
  } satisfies ConsultOpenSettings
}
