import { ShelfState } from '@/features/counselling/offers/api'
import { isShown } from '../account/blocks'

/** What its owner can take out of sight, or delete. Orders and reviews still find it by its id. */
export interface Shelved {
  /** A `ShelfState`; on the shelf without one. */
  shelf?: number
  /** Whoever sells it has one of these. */
  counsellorId?: number
  teacherId?: number
}

export const isDeleted = ({ shelf }: Shelved) => shelf === ShelfState.deleted
/** For whoever asks: nothing is on sale between two members of whom one has blocked the other. */
export const isOnShelf = ({ shelf = ShelfState.on, counsellorId, teacherId }: Shelved) =>
  shelf === ShelfState.on && isShown(counsellorId ?? teacherId)
/** Nothing where it can no longer be bought. */
export const ifOnShelf = <One extends Shelved>(one: One | undefined) => (one && isOnShelf(one) ? one : undefined)
