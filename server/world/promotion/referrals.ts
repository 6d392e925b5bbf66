import { type Member, memberById } from '../account/members'
import { state } from '../state'
import { NEIGHBOUR_IDS } from '../account/townsfolk'

/** Each member's id to that of whoever brought them. */
const referrers = state(
  () => new Map([[1, 2], [2, 3], ...NEIGHBOUR_IDS.slice(0, 6).map((id, index) => [id, 1 + (index % 2)] as const)]),
)

export const referrerOf = (member: Member) => memberById(referrers().get(member.id))
export const inviteesOf = (member: Member) => [...referrers()].flatMap(([id, by]) => (by === member.id ? [id] : []))

/** At registration. A link that names nobody is no reason to turn the newcomer away. */
export function creditTo(referrerId: string, newcomer: Member) {
  const referrer = memberById(referrerId)
  if (referrer && referrer !== newcomer) referrers().set(newcomer.id, referrer.id)
}
