import { ref } from 'vue'
import { type Judging, listOf, quietly, SILENT, succeeded } from '@/core/answers'
import { type Numeric, UNREADABLE } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import type { LiveRoom } from '@/features/live/room/room'
import type { RoomUserCard } from '@/features/live/talk/api'
import { same } from '@/platform/basics'
import { actionSheet, toast } from '@/platform/feedback'
import { administrators, getMuteState, muteMember, setAdministrator } from './api'

export const A_YEAR = 365 * 24 * 3600

/** Who keeps order in a room, and what they can do to a member. */
export function useAdministration(room: LiveRoom) {
  const admins = ref<string[]>([])
  const isAdmin = (id: Numeric) => admins.value.includes(String(id))
  const isAnchor = (id: Numeric) => same(id, room.ownerId)

  async function mute(id: Numeric, MuteTime: number) {
    return succeeded(await muteMember({ GroupId: room.id, Members_Account: id, MuteTime }))
  }

  async function appoint(id: Numeric, appointed: boolean) {
    if (!succeeded(await setAdministrator({ type: appointed ? 1 : 2, roomnumber: room.id, member_id: id }))) return false
    const others = admins.value.filter(other => !same(other, id))
    admins.value = appointed ? [...others, String(id)] : others
    return true
  }

  function measuresFor({ id, is_service }: RoomUserCard, muted: boolean) {
    const serves = same(is_service, 1)
    const office = { name: serves ? '取消管理员' : '设为管理员', take: () => appoint(id, !serves) }
    const voice = { name: muted ? '解禁' : '禁言', take: () => mute(id, muted ? 0 : A_YEAR) }
    return isAnchor(room.group.myId) ? [office, voice] : [voice]
  }

  return {
    isAdmin,
    isAnchor,
    mayManage: () => isAnchor(room.group.myId) || isAdmin(room.group.myId),

    async load(judging: Judging = { loggedOut: SILENT.loggedOut }) {
      const answer = await quietly(administrators({ roomnumber: room.id }))
      if (answer && succeeded(answer, judging)) admins.value = listOf(answer.data).map(String)
    },

    /** Offers what can be done to the member; true when it has been done. The offer names nobody, so it needs their card in sight. */
    manage: oneAtATime(async (member: RoomUserCard, inSight: () => boolean) => {
      if (isAnchor(member.id)) return void toast('主播', { at: 'bottom' })
      const state = await getMuteState({ isType: 2, GroupId: room.id, Members_Account: member.id })
      if (!inSight()) return false
      if (!succeeded(state)) return false
      if (!state.GroupInfo) return void toast(UNREADABLE)
      const measures = measuresFor(member, same(state.GroupInfo.isMuteUntil, 1))
      const chosen = await actionSheet(measures.map(({ name }) => name))
      return chosen !== null && measures[chosen]!.take()
    }),
  }
}

export type Administration = ReturnType<typeof useAdministration>
