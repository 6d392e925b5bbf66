import { mirror, type Numeric } from '@/core/endpoints'
import type { ImMessage } from '@/platform/im/types'

/** A message as the mirror has it: `record_id` is its number there, `info` the message as it was sent. */
export type MessageRow = ImMessage & { record_id?: Numeric; group_id?: string; info?: ImMessage }
/** A line that only the mirror and the list know. */
type TipRow = Omit<MessageRow, 'type' | 'payload'> & { type: 'TIMGroupMsgElem' | 'TIMC2CTipElem'; MsgContent: string }
export type MirrorRow = MessageRow | TipRow

/** The rows before `record_id`, or without one the newest; oldest first. */
interface Cursor {
  record_id: Numeric
  limit: number
}

export const pairHistory = mirror<Cursor & { to_account: string; page?: number }, { data: MirrorRow[] }>(
  '/api/readTwoChatHistory',
)
export const groupHistory = mirror<Cursor & { group_id: string }, { data: MirrorRow[] }>('/api/getGroupRecord')
/** The history of a card-reading group; `count` is the number of messages that the caller may still send there. */
export const readingHistory = mirror<Cursor & { group_id: string }, { data: MirrorRow[]; count: Numeric }>(
  '/api/getGroupRecordNew',
)

/** Reports the messages up to a row as read, or with `id` those up to a message. */
export const reportGroupRead = mirror<{ group_id: string; record_id: Numeric; id?: string }>('/api/groupReadMessages')

/** `param` is the JSON text of the changed fields: `isPeerRead`, or the burn mark in `cloudCustomData`. */
export const editRecord = mirror<{ id: string; param: string }>('/api/editTwoChatHistory')

/** `type` 1 in a group, 2 one to one. `code` 4: it is too late. */
export const revokeRecord = mirror<{ id: string; param: string; type: 1 | 2; group_id?: string }>('/api/revocationMessage')
