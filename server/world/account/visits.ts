/** What members have looked at: the footprints, and the history that they can clear. */
import type { FootprintKind, HistoryKind } from '@/features/mine/lists/api'
import { articles } from '../content/articles'
import { counsellors, packages, services } from '../counselling/counsellors'
import { courses } from '../courses/courses'
import type { Member } from './members'
import { cycle, daysAgo, nextId, state } from '../state'

export type Visited = Exclude<keyof typeof FootprintKind, 'all'>

export interface Visit<Kind> {
  id: number
  memberId: number
  kind: Kind
  objectId: number
  /** Unix seconds. */
  at: number
}

const CLIENT = 1
const hoursAgo = (hours: number) => daysAgo(hours / 24)

/** Newest first. */
export const footprints = state(() => {
  const seen = { article: articles(), service: services(), course: courses(), profile: counsellors(), package: packages() }
  return Array.from({ length: 36 }, (_, index): Visit<Visited> => {
    const kind = cycle<Visited>(['article', 'service', 'course', 'article', 'profile', 'package'], index)
    const at = hoursAgo(0.4 + Math.floor(index / 4) * 24 + (index % 4) * 0.37)
    return { id: index + 1, memberId: CLIENT, kind, objectId: cycle<{ id: number }>(seen[kind], index).id, at }
  })
})

type Kept = keyof typeof HistoryKind
const kept = (kind: Kept, seen: { id: number }[]) => seen.map(({ id }) => ({ kind, objectId: id }))

/** Newest first. */
export const history = state(() =>
  [
    ...kept('course', courses().slice(0, 13)),
    ...kept('service', services().slice(4, 10)),
    ...kept('live', [{ id: 1 }, { id: 2 }, { id: 3 }]),
  ].map((seen, index): Visit<Kept> => ({ ...seen, id: index + 1, memberId: CLIENT, at: hoursAgo(2 + index * 9.3) })),
)

function putFirst<Kind>(visits: Visit<Kind>[], memberId: number, kind: Kind, objectId: number) {
  const earlier = visits.findIndex(one => one.memberId === memberId && one.kind === kind && one.objectId === objectId)
  if (earlier >= 0) visits.splice(earlier, 1)
  visits.unshift({ id: nextId(), memberId, kind, objectId, at: daysAgo(0) })
}

/** A live class is kept only in the history, not among the footprints. */
export function recordViewing(viewer: Member | undefined, productId: number) {
  if (viewer) putFirst(history(), viewer.id, 'live', productId)
}

/** For whatever answers a detail page. A visitor leaves no trace; a second visit takes the place of the first. */
export function recordVisit(viewer: Member | undefined, kind: Visited, objectId: number) {
  if (!viewer) return
  putFirst(footprints(), viewer.id, kind, objectId)
  if (kind === 'course' || kind === 'service') putFirst(history(), viewer.id, kind, objectId)
}
