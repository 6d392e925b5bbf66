import type { Numeric } from '@/core/endpoints'
import { formatTime } from '@/core/time'

/** When a supervision first meets: Unix seconds. From then on its places can't be given back. */
interface Opening {
  opentime?: Numeric
}

export const hasBegun = ({ opentime }: Opening) => Number(opentime) > 0 && Number(opentime) * 1000 <= Date.now()

export const openingText = (group: Opening) =>
  Number(group.opentime) > 0 ? `${formatTime(group.opentime, 'YYYY-MM-DD HH:MM')} ${hasBegun(group) ? '已开课' : '开课'}` : ''
