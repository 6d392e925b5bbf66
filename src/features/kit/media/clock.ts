import { twoDigits } from '@/core/time'

/** 3725 reads 62:05. */
export const minutesAndSeconds = (seconds: number) =>
  `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(Math.floor(seconds % 60))}`

/** 3725 reads 01:02:05. */
export const withHours = (seconds: number) => `${twoDigits(Math.floor(seconds / 3600))}:${minutesAndSeconds(seconds % 3600)}`
