import { live, type Numeric } from '@/core/endpoints'
import type { RoomOutcome } from '@/features/live/entry/api'

type MemberInGroup = { GroupId: string; Members_Account: Numeric }

/** `isMuteUntil` is 1 while the member is muted. */
export const getMuteState = live<{ isType: 2 } & MemberInGroup, RoomOutcome & { GroupInfo: { isMuteUntil?: Numeric } }>(
  '/Lives/live/get_group_muted_account',
  { errorCoded: true },
)

/** `MuteTime` is in seconds; 0 lifts the mute. */
export const muteMember = live<MemberInGroup & { MuteTime: number }, RoomOutcome>('/Lives/live/forbid_send_msg', {
  errorCoded: true,
})

/** `type`: 1 appoints an administrator, 2 removes one. */
export const setAdministrator = live<{ type: 1 | 2; roomnumber: string; member_id: Numeric }>('/Lives/Room/addService')

/** The member ids of the room's administrators. */
export const administrators = live<{ roomnumber: string }, { data: Numeric[] }>('/Lives/Room/getService')
