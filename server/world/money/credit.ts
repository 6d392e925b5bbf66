import { refreshScreensOf } from '../../messaging/pushes'
import type { Member } from '../account/members'
import { inboxOf } from '../chat/notices'
import { type Entry, type Purse, receive } from './wallet'

/** Money from somebody else's step: their app shows it, and their open wallet follows. What it is for, a notice tells. */
export function credit(member: Member, fen: number, entry: Entry, purse: Purse = 'amount') {
  if (!fen) return
  receive(member, purse, fen, entry)
  inboxOf(member.id).money.push({ title: entry.title, amount: fen })
  refreshScreensOf(member.id)
}
