import { FavouriteKind as Kind } from '@/features/mine/lists/api'
import { daysAgo, state } from '../state'

/** `kind` is a `FavouriteKind`, `id` the id of the post, service, course … */
export interface Kept {
  kind: number
  id: number
}
interface Dated extends Kept {
  /** Unix seconds. */
  at: number
}

/** One of each kind in turn, as someone would have come across them. */
const mingled = (idsByKind: Record<number, number[]>) =>
  Object.entries(idsByKind)
    .flatMap(([kind, ids]) => ids.map((id, place) => ({ kind: Number(kind), id, place })))
    .sort((a, b) => a.place - b.place)
    .map(({ kind, id, place }): Dated => ({ kind, id, at: daysAgo(0.2 + place) }))

const kept = state(
  () =>
    new Map([
      [
        1,
        mingled({
          [Kind.post]: [1, 22, 4, 20, 7, 21, 9, 23, 12, 24, 15, 17],
          [Kind.service]: [1001, 1006, 1009, 1015],
          [Kind.package]: [2001, 2002, 2005],
          [Kind.course]: [1, 2, 5, 8, 11, 14],
        }),
      ],
      [
        2,
        mingled({
          [Kind.post]: [2, 19, 5],
          [Kind.video]: [202, 203],
          [Kind.service]: [1006],
          [Kind.package]: [2002],
          [Kind.course]: [2, 3],
          [Kind.case]: [102, 103],
        }),
      ],
    ]),
)

/** Newest first. */
export const favouritesOf = (memberId: number) => kept().get(memberId) ?? []

/** Tells whether it is a favourite now. */
export function switchFavourite(memberId: number, one: Kept) {
  const before = favouritesOf(memberId)
  const others = before.filter(({ kind, id }) => kind !== one.kind || id !== one.id)
  const added = others.length === before.length
  kept().set(memberId, added ? [{ ...one, at: daysAgo(0) }, ...others] : others)
  return added
}

/** All that members have kept. */
export const everythingKept = () => [...kept()].flatMap(([memberId, ones]) => ones.map(one => ({ ...one, memberId })))

export const timesKept = (one: Kept) => [...kept().keys()].filter(memberId => isFavourite(memberId, one)).length

export const isFavourite = (memberId: number | undefined, { kind, id }: Kept) =>
  favouritesOf(memberId ?? 0).some(one => one.kind === kind && one.id === id)
