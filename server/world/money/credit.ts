import { refreshScreensOf } from '../../messaging/pushes'
import type { Member } from '../account/members'
import { inboxOf } from '../chat/notices'
import { drop } from '../state'
import { type Entry, type Purse, receive, spend } from './wallet'

/** Money that comes by somebody else's step: the app announces it, and an open wallet follows. A notice tells what it is for. */
export function credit(member: Member, fen: number, entry: Entry, purse: Purse = 'amount') {
  if (!fen) return
  receive(member, purse, fen, entry)
  inboxOf(member.id).money.push({ title: entry.title, amount: fen, sn: entry.sn })
  refreshScreensOf(member.id)
}

/** Earnings go back with a refund. Who hasn't been told of them yet hears only of what is left. */
export function reclaim(member: Member, fen: number, entry: Entry) {
  spend(member, 'amount', fen, entry)
  const { money } = inboxOf(member.id)
  const untold = money.find(({ sn }) => sn === entry.sn)
  if (untold) untold.amount = Number(untold.amount) - fen
  drop(money, one => one === untold && !one.amount)
}
