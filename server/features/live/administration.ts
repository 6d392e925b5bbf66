/** Keeping order in a room: its administrators, its mutes, and the groups to which it can be restricted. */
import * as api from '@/features/live/people/api'
import { entryGroups } from '@/features/live/settings/api'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { type Member, memberById } from '@server/world/account/members'
import { ENTRY_GROUPS } from '@server/world/live/admission'
import { isMuted, roomByNumber } from '@server/world/live/lives'
import { forAnchor, NO_ROOM } from '@server/world/live/talk'
import { daysAgo } from '@server/world/state'

const NO_MEMBER = refuse('用户不存在')

answer(api.administrators, ({ roomnumber }) => {
  const room = roomByNumber(roomnumber)
  return room ? { data: [...room.admins] } : NO_ROOM
})

forAnchor(api.setAdministrator, 'roomnumber', ({ type, member_id }, room) => {
  const member = memberById(member_id)
  if (!member) return NO_MEMBER
  if (member.id === room.anchorId) return refuse('主播无需设为管理员')
  if (type === '1') room.admins.add(member.id)
  else room.admins.delete(member.id)
})

/** The room and the member, if the asker may mute that member there. */
function chargeOf(asker: Member, sent: { GroupId: string; Members_Account: string }) {
  const [room, member] = [roomByNumber(sent.GroupId), memberById(sent.Members_Account)]
  if (!room || !member) return room ? NO_MEMBER : NO_ROOM
  if (asker.id !== room.anchorId && !room.admins.has(asker.id)) return refuse('只有主播和管理员可以进行此操作')
  return member.id === room.anchorId ? refuse('不能禁言主播') : { room, member }
}

forMembers(api.getMuteState, (sent, asker) => {
  const charge = chargeOf(asker, sent)
  if (charge instanceof Refusal) return charge
  return { GroupInfo: { isMuteUntil: Number(isMuted(charge.room, charge.member.id)) } }
})

forMembers(api.muteMember, (sent, asker) => {
  const charge = chargeOf(asker, sent)
  if (charge instanceof Refusal) return charge
  if (!/^\d+$/.test(sent.MuteTime)) return refuse('禁言时长不正确')
  charge.room.mutes.set(charge.member.id, daysAgo(0) + Number(sent.MuteTime))
})

forMembers(entryGroups, () => ({
  data: Object.entries(ENTRY_GROUPS).map(([code, { name }]) => ({ identify: Number(code), identify_name: name })),
}))
