/** When each counsellor can be booked. Which of those times are taken follows from the orders, in `consultations.ts`. */
import { ServicePlace } from '@/features/counselling/services/api'
import { comingDates, slotsFrom, spanOf, type TimeSelection, weekdayOf } from '@/features/counselling/slots/grid'
import { momentOf } from '@/platform/serverClock'
import { firstCounsellors, servicesOf, serviceTypeOf } from './counsellors'
import { state } from '../state'

/** `on_type` */
export { ServicePlace }

export interface WeeklyEntry {
  id: number
  counsellorId: number
  place: number
  /** 1 is Monday. */
  weekdays: number[]
  slots: string[]
  on: boolean
}

/** Some slots of one day. */
export interface Booking {
  date: string
  slots: string[]
}

export const weeklyEntries = state(() =>
  firstCounsellors()
    .flatMap(({ id }, index) => {
      const evening = slotsFrom(19 + (index % 2), 3)
      return [
        { place: ServicePlace.online, weekdays: [1, 2, 3, 4, 5], slots: [...slotsFrom(9, 3), ...slotsFrom(14, 4), ...evening] },
        { place: ServicePlace.online, weekdays: [6, 7], slots: [...slotsFrom(10, 2), ...slotsFrom(14, 3), ...evening] },
        { place: ServicePlace.offline, weekdays: [1, 2, 3, 4, 5, 6, 7], slots: [...slotsFrom(10, 2), ...slotsFrom(14, 4)] },
      ].map(entry => ({ ...entry, counsellorId: id }))
    })
    .map((entry, index): WeeklyEntry => ({ ...entry, id: index + 1, on: true })),
)

/** The weekly entries that are switched on, and the dated times that services were published with. */
export function offeredOn(counsellorId: number, place: number, date: string) {
  const weekly = weeklyEntries().filter(
    entry => entry.counsellorId === counsellorId && entry.place === place && entry.on && entry.weekdays.includes(weekdayOf(date)),
  )
  const published = servicesOf(counsellorId)
    .filter(service => serviceTypeOf(service) === place)
    .flatMap(({ ownTimes }) => ownTimes.filter(({ day }) => day === date))
  return [...new Set([...weekly.flatMap(({ slots }) => slots), ...published.flatMap(({ time }) => time)])].sort()
}

export const offeredWeek = (counsellorId: number, place: number): TimeSelection[] =>
  comingDates().map(day => ({ day, time: offeredOn(counsellorId, place, day) }))

export const isSlot = (text: string) =>
  /^([01]\d|2[0-3]):[0-5]\d-([01]\d|2[0-3]):[0-5]\d$/.test(text) && spanOf(text).start < spanOf(text).end

/** Grids differ in their slots' length, so two texts may name the same time. */
export const overlap = (a: string, b: string) => spanOf(a).start < spanOf(b).end && spanOf(b).start < spanOf(a).end

/** Unix seconds. */
export const startOf = ({ date, slots }: Booking) => momentOf(date, Math.min(...slots.map(slot => spanOf(slot).start))) / 1000
export const endOf = ({ date, slots }: Booking) => momentOf(date, Math.max(...slots.map(slot => spanOf(slot).end))) / 1000
