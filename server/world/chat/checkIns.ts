import { cover } from '../../samples/addresses'
import { cycle, daysAgo, state } from '../state'

/** A stamped photo that a member has posted in a group. */
export interface CheckIn {
  groupID: string
  memberId: number
  image: string
  /** Unix seconds. */
  time: number
}

/** The newest first. */
export const checkIns = state(() =>
  Array.from({ length: 24 }, (_, index): CheckIn => ({
    groupID: 'circle-1',
    memberId: cycle([201, 1, 203, 202], index),
    image: cover(index + 1),
    time: daysAgo(0.9 + index / 2),
  })),
)
