/** The servers' own time: by it they date bookings and shows, wherever a phone is and however wrong its clock. */
import { settings } from './settings'

const MINUTE = 60_000
const TOLERATED_MS = 5000
const PROMPT_MS = 2000

let ahead = 0

/** Sets the clock by the date of an answer. That counts whole seconds, and the date of a slow answer is too old to use. */
export function hearTime(date: string | null, askedAt: number) {
  const [now, heard] = [Date.now(), Date.parse(date ?? '')]
  if (heard && now - askedAt < PROMPT_MS) ahead = Math.abs(heard - now) > TOLERATED_MS ? heard - now : 0
}

/** In milliseconds. */
export const serverNow = () => Date.now() + ahead

const zoneOf = (timeZone?: string) => new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' })
const inZone = (name: string) => ({ name, format: zoneOf(name || undefined), offsets: new Map<number, number>() })
let zone = inZone('')

function readOffset(ms: number) {
  const [, sign, hours, minutes] = /([+-])(\d+):(\d+)/.exec(zone.format.format(ms)) ?? []
  return Number(`${sign ?? ''}1`) * (Number(hours ?? 0) * 60 + Number(minutes ?? 0)) * MINUTE
}

/** How far the servers' clocks are ahead of Greenwich at a moment. Slow to read, it changes only on a quarter of an hour. */
function offsetAt(ms: number) {
  if (zone.name !== settings.timeZone) zone = inZone(settings.timeZone)
  const quarter = Math.floor(ms / (15 * MINUTE))
  const offset = zone.offsets.get(quarter) ?? readOffset(ms)
  zone.offsets.set(quarter, offset)
  return offset
}

/** What the servers' clocks show, as if it were Greenwich time: to compare with other hours that the servers name. */
export const wallClock = (ms = serverNow()) => ms + offsetAt(ms)

const whenShown = (wall: number) => (Number.isNaN(wall) ? wall : wall - offsetAt(wall - offsetAt(wall)))

/** The moment at which the servers' clocks are so many minutes past the midnight of a date, such as 2026-03-07. */
export const momentOf = (date: string, minute: number) => whenShown(Date.parse(date) + minute * MINUTE)

/** The moment at which the servers' clocks show a date and time. Not every browser reads one with dashes and a blank. */
export function momentIn(text: string) {
  const here = new Date(text.replaceAll('-', '/'))
  return whenShown(here.getTime() - here.getTimezoneOffset() * MINUTE)
}

/** The name of the servers' time zone; empty where the phone's clock shows the same time. */
export function zoneName() {
  const now = serverNow()
  const offset = offsetAt(now) / MINUTE
  if (offset === -new Date(now).getTimezoneOffset()) return ''
  return offset === 480 ? '北京时间' : `UTC${offset < 0 ? '-' : '+'}${Math.abs(offset) / 60}时间`
}

/** The servers' time zone in brackets, to stand behind an hour that they have named. */
export const zoneMark = () => (zoneName() ? `（${zoneName()}）` : '')

/** Puts the servers' time zone behind each hour of a day that a sentence of theirs names. */
export const withZone = (text = '') =>
  text.replace(/\d\d-\d\d \d\d:\d\d(?:-\d\d:\d\d(?:、\d\d:\d\d-\d\d:\d\d)*)?/g, hour => hour + zoneMark())
