import { twoDigits } from '@/core/time'

const DAY = 86_400

/** "01:02:03", and from one day on "01天02:03:04". */
export function countdownText(ms: number) {
  const seconds = Math.floor(Math.max(0, ms) / 1000) % (365 * DAY)
  const [days, ...time] = [seconds / DAY, (seconds % DAY) / 3600, (seconds % 3600) / 60, seconds % 60].map(Math.floor)
  return (days ? `${twoDigits(days)}天` : '') + time.map(twoDigits).join(':')
}
