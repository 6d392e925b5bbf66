import { ShelfState } from '@/features/counselling/offers/api'

/** What its owner can take out of sight, or delete. Orders and reviews still find it by its id. */
export interface Shelved {
  /** A `ShelfState`; on the shelf without one. */
  shelf?: number
}

export const isDeleted = ({ shelf }: Shelved) => shelf === ShelfState.deleted
export const isOnShelf = ({ shelf = ShelfState.on }: Shelved) => shelf === ShelfState.on
/** Nothing where it can no longer be bought. */
export const ifOnShelf = <One extends Shelved>(one: One | undefined) => (one && isOnShelf(one) ? one : undefined)
