/** Who a chat is with, and the names by which messaging, the mirror and the page table know it. */
import type { Numeric } from '@/core/endpoints'
import type { Target } from '@/platform/im/types'

export const CHAT = '/TUIKit/TUI-Chat/chat'

export const toMember = (id: Numeric): Target => ({ type: 'C2C', id: String(id) })
export const toGroup = (id: Numeric): Target => ({ type: 'GROUP', id: String(id) })

export const conversationIdOf = ({ type, id }: Target) => type + id

/** Whom a conversation is with; `undefined` for the system's, and for an id that names none. */
export function targetOf(conversationID: string): Target | undefined {
  const [, type, id] = /^(C2C|GROUP)(.+)/.exec(conversationID) ?? []
  return id ? { type: type as Target['type'], id } : undefined
}

/** The key under which the server knows who has a chat open; it is the same for both sides. */
export const presenceKey = (me: Numeric, { type, id }: Target) =>
  `chat${type === 'GROUP' ? id : [me, id].sort((a, b) => Number(a) - Number(b)).join('-')}`
