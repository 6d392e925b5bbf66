/** The servers' voice in a live room, and how its people appear to each other. */
import type { Endpoint } from '@/core/endpoints'
import { forMembers, refuse, type Result, type Sent } from '../../frame'
import { sayInGroup, SYSTEM_ACCOUNT } from '../../messaging/chats'
import { isFollowing } from '../account/follows'
import { type Room, roomByNumber } from './lives'
import type { Member } from '../account/members'

export const NO_ROOM = refuse('直播间不存在')
export const ONLY_THE_ANCHOR = refuse('只有主播可以进行此操作')

/** As the system account. A record goes out as a control text, whose `type` must stand first. */
export function sayInRoom(room: Room, what: string | { type: string; [field: string]: unknown }) {
  const control = ({ type, ...fields }: { type: string }) => JSON.stringify({ type, ...fields })
  sayInGroup(SYSTEM_ACCOUNT, room.number, typeof what === 'string' ? what : control(what))
}

/** Answers only the anchor of the room whose number stands in the field `named`. */
export const forAnchor = <Fields extends object, Payload>(
  to: Endpoint<Fields, Payload>,
  named: keyof NoInfer<Fields>,
  run: (fields: Sent<NoInfer<Fields>>, room: Room) => Result<NoInfer<Payload>>,
) =>
  forMembers(to, (fields, member) => {
    const room = roomByNumber((fields as Record<keyof Fields, string>)[named])
    if (!room) return NO_ROOM
    return room.anchorId === member.id ? run(fields, room) : ONLY_THE_ANCHOR
  })

export function roleIn(room: Room, { id }: Member) {
  if (id === room.anchorId) return 'anchor'
  if (room.admins.has(id)) return 'Admin'
  return isFollowing(id, room.anchorId) ? 'belv' : 'say'
}

/** 1 a counsellor's, 2 a lecturer's. An administrator wears none: a badge would take the place of their tag. */
export const badgesIn = (room: Room, { id, verify_types, is_belvaneren }: Member) =>
  room.admins.has(id) ? [] : [...(verify_types.length ? [1] : []), ...(is_belvaneren ? [2] : [])]
