import { state } from '../state'
import { COUNSELLOR_IDS, NEIGHBOUR_IDS } from './townsfolk'

/** A shop is known by its owner's id. */
export type Followed = 'member' | 'store' | 'shop'

interface Follow {
  fanId: number
  kind: Followed
  id: number
}

const oneFollows = (fanId: number, kind: Followed, ids: number[]) => ids.map((id): Follow => ({ fanId, kind, id }))
const allFollow = (fanIds: number[], id: number) => fanIds.map((fanId): Follow => ({ fanId, kind: 'member', id }))

/** Newest first. Member 4 follows nobody and has no fans. */
const follows = state(() => [
  ...oneFollows(1, 'member', [2, 3, 101, 102, 103, 105, 106, 109, 201, 203, 204, 209]),
  ...oneFollows(1, 'store', [1, 2, 7]),
  ...oneFollows(1, 'shop', [2, 101]),
  ...oneFollows(2, 'member', [1, 3, 101, 104, 201]),
  ...oneFollows(3, 'member', [1, 2, 102, 109]),
  ...allFollow([101, ...NEIGHBOUR_IDS.slice(0, 3), ...NEIGHBOUR_IDS.slice(4, 13)], 1),
  ...COUNSELLOR_IDS.flatMap((id, index) => allFollow(NEIGHBOUR_IDS.slice(index % 20), id)),
])

const placeOf = (fanId: number | undefined, id: number, kind: Followed) =>
  follows().findIndex(follow => follow.fanId === fanId && follow.kind === kind && follow.id === id)

/** A visitor, who has no id, follows nobody. */
export const isFollowing = (fanId: number | undefined, id: number, kind: Followed = 'member') => placeOf(fanId, id, kind) >= 0

export function setFollowing(fanId: number, id: number, following: boolean, kind: Followed = 'member') {
  const place = placeOf(fanId, id, kind)
  if (following && place < 0) follows().unshift({ fanId, kind, id })
  if (!following && place >= 0) follows().splice(place, 1)
}

export const followedBy = (fanId: number, kind: Followed = 'member') =>
  follows().flatMap(follow => (follow.fanId === fanId && follow.kind === kind ? [follow.id] : []))

export const fansOf = (id: number, kind: Followed = 'member') =>
  follows().flatMap(follow => (follow.id === id && follow.kind === kind ? [follow.fanId] : []))

/** Those who follow each other. */
export const friendsOf = (id: number) => followedBy(id).filter(other => isFollowing(other, id))
