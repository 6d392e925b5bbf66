import { main, type Numeric } from '@/core/endpoints'

export interface BlockedMember {
  to_member_id: Numeric
  nickname?: string
}

export const blockedMembers = main<void, { data: BlockedMember[] }>('/Website/getShieldList')
export const block = main<{ to_member_id: Numeric }>('/Website/addShield')
export const unblock = main<{ to_member_id: Numeric }>('/Website/editShield')
