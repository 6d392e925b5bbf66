/** What the service keeps: messages, each user's place in each conversation, and groups. */
import { type Content, type GroupMember, type GroupProfile, type ImMessage, SYSTEM_CONVERSATION } from '@/platform/im/types'
import { areApart, hasBlocked } from '../world/account/blocks'
import { state } from '../world/state'
import { seeded } from './seed'

export interface Stored {
  /** Rises with every message of the service. */
  position: number
  ID: string
  kind: ImMessage['conversationType']
  from: string
  /** A user, or for "GROUP" a group. */
  to: string
  time: number
  content: Content
  mark?: string
  revoked?: boolean
  fleeting?: boolean
  /** Only where receipts were asked for: who owes one, and who has sent it. */
  receipts?: Map<string, boolean>
  removedBy?: string[]
}

/** A user's own side of a conversation. */
export interface Place {
  readUpTo: number
  /** Up to which message the other side knows that this user has read. */
  receiptUpTo: number
  clearedUpTo: number
  listed: boolean
  pinned?: boolean
  muted?: boolean
}

export interface Group extends Omit<GroupProfile, 'memberCount' | 'selfInfo'> {
  live: boolean
  /** Only a consultation room has it. */
  admits?: (userId: string) => boolean
  /** Of a card reading: this member hears every reader, but the readers don't hear each other. */
  client?: string
  members: Map<string, Pick<GroupMember, 'role' | 'nameCard'>>
  applicants: Set<string>
}

export interface Records {
  position: number
  messages: Stored[]
  /** By user, then by conversation. */
  places: Map<string, Map<string, Place>>
  groups: Map<string, Group>
}

/** Live rooms and consultation rooms: members are in them only while connected, and the conversation list leaves them out. */
export const isRoom = (group: Group | undefined) => !!(group?.live || group?.admits)

/** Anybody finds it on its owner's page. */
export const isPublic = (group: Group) => group.fields.person === '1'

export const records = state(seeded)

/** Whether a user has written in a group. Revoked messages don't count, nor do the service's tips about its members. */
export const hasSpokenIn = (groupID: string, userId: unknown) =>
  records().messages.some(
    ({ kind, to, from, revoked, content }) =>
      kind === 'GROUP' && to === groupID && from === String(userId) && !revoked && content.type !== 'TIMGroupTipElem',
  )

export function placesOf(userId: string) {
  const { places } = records()
  if (!places.has(userId)) places.set(userId, new Map())
  return places.get(userId)!
}

export function placeOf(userId: string, conversationID: string) {
  const places = placesOf(userId)
  if (!places.has(conversationID)) places.set(conversationID, { readUpTo: 0, receiptUpTo: 0, clearedUpTo: 0, listed: false })
  return places.get(conversationID)!
}

export function conversationOf({ kind, from, to }: Stored, userId: string) {
  if (kind === 'C2C') return `C2C${from === userId ? to : from}`
  return kind === 'GROUP' ? `GROUP${to}` : SYSTEM_CONVERSATION
}

function hearersIn({ members, client, ownerID }: Group, speaker: string) {
  const toAll = !client || speaker === client || speaker === ownerID
  return [...members.keys()].filter(userId => toAll || userId === speaker || userId === client)
}

/**
 * Whether `userId` reads what `speaker` writes in a group. A block between the two hides it, but not from the group's owner, nor
 * what an anchor says in their live, nor in consultation rooms and card readings, which are paid for.
 */
export const isHeardIn = ({ admits, client, live, ownerID }: Group, speaker: string, userId: string) =>
  !!admits || !!client || userId === ownerID || (live && speaker === ownerID) || !areApart(speaker, userId)

/**
 * Whether a group shows `userId` to `reader` as one of its members. Members are hidden from those whom they have blocked, but not
 * the other way round, and not where one of the two runs the group.
 */
export const isNamedTo = (group: Group, userId: string, reader: string) =>
  !hasBlocked(userId, reader) ||
  isHeardIn(group, userId, reader) ||
  [userId, reader].some(one => ['Owner', 'Admin'].includes(group.members.get(one)?.role ?? ''))

/** Who receives a message. A tip about members of a group, unless that is a live's, reaches those who may see one of them. */
export function audienceOf({ kind, from, to, content }: Pick<Stored, 'kind' | 'from' | 'to'> & Partial<Stored>) {
  if (kind !== 'GROUP') return kind === 'C2C' ? [...new Set([from, to])] : [to]
  const group = records().groups.get(to)
  if (!group) return []
  const named = content?.type === 'TIMGroupTipElem' && !group.live ? content.payload.memberList : undefined
  return hearersIn(group, from).filter(userId =>
    named ? !named.length || named.some(({ userID }) => isNamedTo(group, userID, userId)) : isHeardIn(group, from, userId),
  )
}

export const isSeenBy = (message: Stored, userId: string) =>
  audienceOf(message).includes(userId) &&
  !message.removedBy?.includes(userId) &&
  message.position > placeOf(userId, conversationOf(message, userId)).clearedUpTo

/** Oldest first. */
export const messagesOf = (userId: string, conversationID: string) =>
  records().messages.filter(message => conversationOf(message, userId) === conversationID && isSeenBy(message, userId))
