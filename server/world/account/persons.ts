/** A person is their phone number: what each gets only once isn't given again to their next account. */
import { md5 } from '@/platform/md5'
import { state } from '../state'
import type { Member } from './members'

type Account = Pick<Member, 'id' | 'mobile'>

/** The accounts that had a phone number earlier, by its hash, so that nobody reads the number itself here. */
const earlier = state(() => new Map<string, number[]>())
const earlierWith = (mobile: string) => (mobile && earlier().get(md5(mobile))) || []

/** Call it before an account loses its number. */
export const leaveNumber = ({ id, mobile }: Account) => void (mobile && earlier().set(md5(mobile), [...earlierWith(mobile), id]))

/** The ids of all accounts that this person has or had, each once, even if it has got an earlier number back. */
export const accountsOf = ({ id, mobile }: Account) => [...new Set([id, ...earlierWith(mobile)])]
export const wasHereBefore = (member: Account) => accountsOf(member).length > 1
