import { main, rest, type Numeric } from '@/core/endpoints'

/** What can be a favourite, by the codes of `favouriteSwitch`. The list of favourites has codes of its own. */
export const Collectable = { service: 5, course: 6, package: 7 } as const

/** A toggle: the answer doesn't say which way it went. */
export const favouriteSwitch = main<{ type: number; id: Numeric }>('/Article/collection_operation', { once: 'untilHeard' })

/** The same on the REST road, where `type` 2 is a service. */
export const restFavouriteSwitch = rest<{ type: 2; object_id: Numeric }>('/collection/collection/add_collection', {
  once: 'untilHeard',
})
