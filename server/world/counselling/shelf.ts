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
const isSellerShown = ({ counsellorId, teacherId }: Shelved) => isShown(counsellorId ?? teacherId)
/** For whoever asks: nothing is on sale between two members of whom one has blocked the other. */
export const isOnShelf = (one: Shelved) => (one.shelf ?? ShelfState.on) === ShelfState.on && isSellerShown(one)
/** For lists that also keep what can no longer be bought. */
export const ifSellerShown = <One extends Shelved>(one: One | undefined) => (one && isSellerShown(one) ? one : undefined)
/** Nothing where it can no longer be bought. */
export const ifOnShelf = <One extends Shelved>(one: One | undefined) => (one && isOnShelf(one) ? one : undefined)
