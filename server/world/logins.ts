import { type Member, members, newMember } from './members'
import { nextId, state } from './state'

/** The member behind each social account, by the value that its provider gives. */
export const socialAccounts = state(() => new Map([['bound', 1]]))

/** A member who has just come: no guide done, no PIN, no identity on file. */
export function enrol(own: Partial<Member>) {
  const id = nextId()
  const member = newMember(id, `用户${id}`, { guided: false, pinDigest: '', passwordDigest: '', gate: 'no identity', ...own })
  members().push(member)
  return member
}
