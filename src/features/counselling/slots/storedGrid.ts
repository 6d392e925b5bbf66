/** A grid and its picks, as pages leave them in the storage for each other. */
import { listOf } from '@/core/answers'
import { loginStorage } from '@/platform/login'
import { type BookingDay, type BookingSlot, picksOf, type TimeSelection } from './grid'
import { selections } from './marks'

/** Stores a grid with its picks. Where nothing is picked, earlier picks stay in the storage. */
export function storeGrid(week: BookingDay[]) {
  const picks = picksOf(week)
  loginStorage.set('all_time_range', week)
  if (picks.length) loginStorage.set('select_time_range', picks)
}

export const storedPicks = () => selections(loginStorage.get<TimeSelection[]>('select_time_range'))

export const picksOfStoredGrid = () =>
  picksOf(listOf(loginStorage.get<BookingDay[]>('all_time_range')).filter(day => Array.isArray(day?.time_data_list)))

export function forgetGrid() {
  loginStorage.remove('all_time_range')
  loginStorage.remove('select_time_range')
}

export function storedBooking() {
  const { str_date = '', detail } = loginStorage.get<{ str_date?: string; detail?: string }>('select_all_time_range') || {}
  return { date: str_date, slots: detail ? String(detail).split(',') : [] }
}

/** The slots of one day from a stored grid: the grid itself where it holds a single day, else the first day with picks. */
export function storedDay() {
  const stored = listOf(loginStorage.get<(BookingDay & { time_data?: BookingSlot[] })[]>('all_time_range'))
  if (stored.some(part => part?.time_data)) return stored.map(part => listOf(part?.time_data))
  const [first] = picksOfStoredGrid()
  return first && stored.find(({ date }) => date === first.day)?.time_data_list
}
