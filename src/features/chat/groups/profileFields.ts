import type { GroupChange } from '@/platform/im/types'

export const DEFAULT_PICTURE = '/TUIKit/static/00.png'

/** In characters. */
export const LONGEST = { Name: 10, Notification: 120, Introduction: 100, gnickname: 10 }

/** The mirror's name for each part of a group's profile, and what a value of it means to messaging. */
const meanings = {
  Notification: notification => ({ notification }),
  Name: name => ({ name }),
  Introduction: introduction => ({ introduction }),
  FaceUrl: avatar => ({ avatar }),
  MuteAllMember: value => ({ muteAllMembers: value === 'On' }),
  ApplyJoinOption: value => ({ joinOption: value === 'NeedPermission' ? value : 'FreeAccess' }),
  GroupInvitation: GroupInvitation => ({ fields: { GroupInvitation } }),
  person: person => ({ fields: { person } }),
} satisfies Record<string, (value: string) => GroupChange>

export type ProfileField = keyof typeof meanings
export type ProfileEdit = Partial<Record<ProfileField, string>>

export const PROFILE_FIELDS = Object.keys(meanings) as ProfileField[]
export const changeOf = (field: ProfileField, value: string): GroupChange => meanings[field](value)
