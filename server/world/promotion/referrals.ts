import { type Member, memberById } from '../account/members'
import { wasHereBefore } from '../account/persons'
import { tellMember } from '../chat/notices'
import { earn } from '../points/tasks'
import { daysAgo, state } from '../state'
import { NEIGHBOUR_IDS } from '../account/townsfolk'

/** Who brought each member, by that member's id, and when. */
const referrers = state(
  () =>
    new Map(
      [[1, 2], [2, 3], ...NEIGHBOUR_IDS.slice(0, 6).map((id, index) => [id, 1 + (index % 2)] as const)].map(
        ([id, by]) => [id!, { by: by!, at: seededJoining(id!) }] as const,
      ),
    ),
)
const seededJoining = (id: number) => daysAgo(30 + (id % 300))

export const referrerOf = (member: Member) => memberById(referrers().get(member.id)?.by)
/** The newest first. */
export const inviteesOf = (member: Member) =>
  [...referrers()]
    .flatMap(([id, { by, at }]) => (by === member.id ? [{ id, at }] : []))
    .sort((a, b) => b.at - a.at)
    .map(({ id }) => id)
export const joinedAt = (id: number) => referrers().get(id)?.at ?? seededJoining(id)

/** Whether the one has brought the other, or somebody who has, and so on. */
export function hasBrought(promoter: Member, member: Member) {
  const seen = new Set([member])
  for (let above = referrerOf(member); above && !seen.has(above); above = referrerOf(above)) {
    if (above === promoter) return true
    seen.add(above)
  }
  return false
}

/** At registration. A link that names nobody is no reason to turn the newcomer away. */
export function creditTo(referrerId: string, newcomer: Member) {
  const referrer = memberById(referrerId)
  if (!referrer || referrer === newcomer) return
  referrers().set(newcomer.id, { by: referrer.id, at: daysAgo(0) })
  // Who comes back was invited before.
  if (!wasHereBefore(newcomer)) earn(referrer, 'invite')
  const text = `${newcomer.nickname}成为了您邀请的好友。`
  tellMember(referrer.id, { title: '邀请好友', text }, '/pages/min/invitedDetail/index')
}
