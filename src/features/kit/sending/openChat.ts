import { signedIn } from '@/core/session'
import type { Target } from '@/platform/im'
import { pages } from '@/platform/pages'
import { CHAT, conversationIdOf } from './targets'

interface Opening {
  /** Who opens it: counsellors' cards and lists give 9. */
  type?: number
  /** The group of a card-reading order. */
  isTarot?: 1
  /** In place of the page on top. */
  replace?: boolean
  /** The order from which it is opened: its time is offered first. */
  sn?: string
}

/** Opens the chat with a member or a group, or the conversation with this id. A visitor is led to the sign-in. */
export function openChat(to: Target | string, { replace, sn, ...query }: Opening = {}) {
  const conversationID = typeof to === 'string' ? to : conversationIdOf(to)
  return signedIn() && pages[replace ? 'replace' : 'open'](CHAT, { conversationID, ...query }, { note: { sn } })
}
