/** The servers' own time: by it they date bookings and shows, wherever a phone is and however wrong its clock. */
import { settings } from './settings'

const MINUTE = 60_000
const TOLERATED_MS = 5000
const PROMPT_MS = 2000

let ahead = 0

/** The date with which an answer came. It counts whole seconds, and a slow answer says nothing about now. */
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

/** How far their clocks are ahead of Greenwich at that moment. It changes on a quarter of an hour, if at all, and is slow to read. */
function offsetAt(ms: number) {
  if (zone.name !== settings.timeZone) zone = inZone(settings.timeZone)
  const quarter = Math.floor(ms / (15 * MINUTE))
  const offset = zone.offsets.get(quarter) ?? readOffset(ms)
  zone.offsets.set(quarter, offset)
  return offset
}

/** What their clocks show, as if it were Greenwich's time: to compare with other hours that they name. */
export const wallClock = (ms = serverNow()) => ms + offsetAt(ms)

const whenShown = (wall: number) => (Number.isNaN(wall) ? wall : wall - offsetAt(wall - offsetAt(wall)))

/** The moment at which their clocks show a date, such as 2026-03-07, and so many minutes after its midnight. */
export const momentOf = (date: string, minute: number) => whenShown(Date.parse(date) + minute * MINUTE)

/** The same for a date with its time. Not every browser reads one with dashes and a blank. */
export function momentIn(text: string) {
  const here = new Date(text.replaceAll('-', '/'))
  return whenShown(here.getTime() - here.getTimezoneOffset() * MINUTE)
}

/** Whose time an hour is that the servers have named; empty where it is the phone's too. */
export function zoneName() {
  const now = serverNow()
  const offset = offsetAt(now) / MINUTE
  if (offset === -new Date(now).getTimezoneOffset()) return ''
  return offset === 480 ? '北京时间' : `UTC${offset < 0 ? '-' : '+'}${Math.abs(offset) / 60}时间`
}

/** The same, to stand behind that hour. */
export const zoneMark = () => (zoneName() ? `（${zoneName()}）` : '')

/** The same behind each hour of a day that a server's sentence names. */
export const withZone = (text = '') =>
  text.replace(/\d\d-\d\d \d\d:\d\d(?:-\d\d:\d\d(?:、\d\d:\d\d-\d\d:\d\d)*)?/g, hour => hour + zoneMark())
