/** What a member writes into a group's profile is checked alike, by whichever road it comes. */
import { LONGEST } from '@/features/chat/groups/profileFields'
import { mutesAll } from '@/features/chat/groups/tips'
import type { GroupChange } from '@/platform/im/types'
import { invalid } from './accounts'

const TEXTS = { name: LONGEST.Name, introduction: LONGEST.Introduction, notification: LONGEST.Notification, avatar: Infinity }

export function checkedText(text: unknown, longest: number) {
  if (typeof text !== 'string' || !text.trim()) return invalid('内容不能为空')
  return text.length > longest ? invalid(`不能超过${longest}个字`) : text
}

/** The texts of a live room are those of its show: of any length, also none. */
export function checkedChange(wished: GroupChange, live: boolean) {
  const { fields, muteAllMembers, joinOption } = wished
  const change: GroupChange = {}
  for (const name of Object.keys(TEXTS) as (keyof typeof TEXTS)[]) {
    if (wished[name] !== undefined) change[name] = live ? String(wished[name]) : checkedText(wished[name], TEXTS[name])
  }
  if (fields) change.fields = Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, String(value)]))
  if (muteAllMembers !== undefined) change.muteAllMembers = mutesAll(muteAllMembers)
  if (joinOption) change.joinOption = joinOption === 'NeedPermission' ? joinOption : 'FreeAccess'
  return change
}
