import { same } from '@/platform/basics'
import { cover } from '../samples/addresses'
import { state } from './state'

export interface Room {
  /** Also the name of its stream and the id of its group. */
  number: string
  anchorId: number
  title: string
  cover: string
  onAir: boolean
}

const room = (anchorId: number, title: string): Room => ({
  number: `LiveRoom${10_000_000 + anchorId}`,
  anchorId,
  title,
  cover: cover(anchorId),
  onAir: false,
})

export const rooms = state(() => [room(3, '周三晚的催眠放松课'), room(101, '今夜，听你说')])
export const roomOf = (anchorId: unknown) => rooms().find(one => same(one.anchorId, anchorId))

/** Live classes that are sold by the seat. */
export const liveProducts = state(() => [
  { id: 1, thumb: cover(5), running: true },
  { id: 2, thumb: cover(10), running: true },
])
