import { twoDigits, withHours } from '@/core/time'

const DAY = 86_400

/** "01:02:03", and from one day on "01天02:03:04". */
export function countdownText(secondsLeft: number) {
  const seconds = secondsLeft % (365 * DAY)
  return (seconds < DAY ? '' : `${twoDigits(Math.floor(seconds / DAY))}天`) + withHours(seconds % DAY)
}
