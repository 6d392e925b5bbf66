import type { Numeric } from '@/core/endpoints'
import { formatTime, unixNow } from '@/core/time'

/** When a supervision first meets: Unix seconds. From then on its places can't be given back. */
interface Opening {
  opentime?: Numeric
}

export const hasBegun = ({ opentime }: Opening) => Number(opentime) > 0 && Number(opentime) <= unixNow()

export const openingText = (group: Opening) =>
  Number(group.opentime) > 0 ? `${formatTime(group.opentime, 'YYYY-MM-DD HH:MM')} ${hasBegun(group) ? '已开课' : '开课'}` : ''
