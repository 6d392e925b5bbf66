/** Dates and durations as text, in the phone's own time zone. */
import { serverNow } from '@/platform/serverClock'
import type { Numeric } from './endpoints'

type Time = Numeric | null | undefined

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** Seconds by the servers' clock, since they are compared with times that the servers name. */
export const unixNow = () => Math.floor(serverNow() / 1000)
export const twoDigits = (value: number) => String(value).padStart(2, '0')

/** For a sequence that goes on after its page has closed; what belongs to a page uses its `later`. */
export const pause = (ms: number) => new Promise<void>(done => setTimeout(done, ms))

/** Today's midnight, in milliseconds. */
export const initDate = () => new Date().setHours(0, 0, 0, 0)

const numbersOf = (at: Date) => [
  at.getFullYear(),
  at.getMonth() + 1,
  at.getDate(),
  at.getHours(),
  at.getMinutes(),
  at.getSeconds(),
]

/** Fills the first y, m, d, h, i and s of a pattern. */
const fill = (pattern: string, at: Date) =>
  numbersOf(at).reduce((text, value, index) => text.replace('ymdhis'[index]!, twoDigits(value)), pattern)

const patterns = {
  'YYYY-MM-DD': 'y-m-d',
  'MM-DD': 'm-d',
  'YYYY-MM-DD HH:MM:SS': 'y-m-d  h:i:s',
  'YYYY-MM-DD HH:MM': 'y-m-d  h:i',
  'HH:MM:SS': 'h:i:s',
  'HH:MM': 'h:i',
}
export type TimeFormat = keyof typeof patterns

/** Seconds, or milliseconds when there are more than ten digits. */
function dateOf(time: Time) {
  const value = Number(time)
  return value ? new Date(Math.abs(value) >= 1e10 ? value : value * 1000) : undefined
}

/** Empty for a time that is missing, zero or no number. */
export function formatTime(time: Time, format: TimeFormat = 'YYYY-MM-DD') {
  const at = dateOf(time)
  return at ? fill(patterns[format], at) : ''
}

/** Now, in a pattern such as "y-m-d h:i:s", and as the numbers that a picker starts from. */
export function dateTimeStr(pattern: string) {
  const now = new Date()
  return { data: fill(pattern, now), arrs: [...numbersOf(now), 1] }
}

/** How long ago a comment was posted. */
export function timestampFormat(seconds: Time) {
  if (!Number(seconds)) return ''
  const ago = unixNow() - Number(seconds)
  if (ago < 60) return '刚刚'
  if (ago < 3600) return `${Math.floor(ago / 60)}分钟前`
  const at = new Date(Number(seconds) * 1000)
  const isDayOf = (ms: number) => at.toDateString() === new Date(ms).toDateString()
  if (isDayOf(Date.now())) return fill('今天h:i', at)
  if (isDayOf(Date.now() - DAY)) return fill('昨天h:i', at)
  return fill(at.getFullYear() === new Date().getFullYear() ? 'm月d日 h:i' : 'y年m月d日 h:i', at)
}

const bands = [
  { unit: 7 * DAY, most: 4, name: '周前' },
  { unit: DAY, most: 6, name: '天前' },
  { unit: HOUR, most: 23, name: '小时前' },
  { unit: MINUTE, most: 59, name: '分钟前' },
]

/** How long ago a message came. Its date after four weeks, and in the gaps between the units, such as at 6½ days. */
export function caculateTimeago(ms: number) {
  const ago = Date.now() - ms
  if (ago < 0) return ''
  const band = bands.find(({ unit }) => ago >= unit)
  if (!band) return '刚刚'
  return ago / band.unit <= band.most ? ` ${Math.floor(ago / band.unit)}${band.name}` : fill('y-m-d', new Date(ms))
}

/** Seconds as a clock shows them: 3725 reads 62:05. */
export const minutesAndSeconds = (seconds: number) =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}`

/** Seconds as a clock with hours: 3725 reads 01:02:05. */
export const withHours = (seconds: number) => `${twoDigits(Math.floor(seconds / 3600))}:${minutesAndSeconds(seconds % 3600)}`

/** A duration in words: 45秒, 1分5秒, 2小时10分钟. Exactly 60 of a unit stay in that unit: 60秒, 60分钟. */
export function formatSeconds(duration: Time) {
  const carry = (value: number): [number, number] => (value > 60 ? [Math.floor(value / 60), value % 60] : [0, value])
  const [allMinutes, seconds] = carry(Math.trunc(Number(duration)) || 0)
  const [hours, minutes] = carry(allMinutes)
  const rest = seconds ? `${minutes ? `${minutes}分` : ''}${seconds}秒` : minutes ? `${minutes}分钟` : ''
  return (hours ? `${hours}小时` : '') + rest || '0秒'
}
