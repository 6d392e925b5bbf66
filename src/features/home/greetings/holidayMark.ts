import { readJson } from '@/platform/routes'
import { storage } from '@/platform/storage'

const KEY = 'holidays_time'
const MARK = '节日'
const LASTS = 34_560_000

/** True once in 9.6 hours, whichever tab asks. */
export function claimHolidayGreeting() {
  const mark = readJson<{ date: number; value: string }>(storage.get(KEY))
  if (mark?.value === MARK && Date.now() - mark.date <= LASTS) return false
  storage.set(KEY, JSON.stringify({ date: Date.now(), value: MARK }))
  return true
}
