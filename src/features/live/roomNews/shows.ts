/** What an anchor broadcasts just now, and the way into it. */
import { isOk } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { openBrowserShow } from '@/features/kit/liveEntry/liveEntry'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import { LiveSource, type MemberLiveStatus, runningLive } from './api'

const ON_AIR = 2

export async function runningShow(member_id: Numeric | undefined) {
  const answer = await runningLive({ member_id })
  if (!isOk(answer) || !same(answer.data?.is_live, ON_AIR)) return
  const live = answer.data!
  return Object.values(LiveSource).some(source => same(source, live.type)) ? live : undefined
}

export const roomIdOf = ({ type, roomnumber, groupid }: Pick<MemberLiveStatus, 'type' | 'roomnumber' | 'groupid'>) =>
  same(type, LiveSource.pushed) ? roomnumber : groupid

export interface Guest {
  /** Whose room it is, as the address names them. */
  member_id: Numeric
  /** Who has brought the viewer. */
  from_member_id?: Numeric
  isSponsor?: boolean
}

export function enterShow(live: MemberLiveStatus, { member_id, from_member_id = member_id, isSponsor }: Guest) {
  const roomId = roomIdOf(live)
  if (same(live.type, LiveSource.interactive))
    return pages.open('/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom', { type: 2, roomId, member_id })
  if (same(live.type, LiveSource.pushed))
    return pages.open('/pages/live_broadcast/livePlayer/livePlayer', { roomId, is_live: 0, member_id, from_member_id })
  return openBrowserShow({
    roomId,
    member_id: 0,
    appointment_id: live.appointment_id,
    HostID: live.user_id,
    share_id: isSponsor ? live.member_id : '0',
    from_member_id,
  })
}
