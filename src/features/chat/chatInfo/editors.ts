/** The four texts of a group that one page edits, by that page's `type`. */
import { currentMember } from '@/core/session'
import { editMember } from '@/features/chat/groups/api'
import { changeGroup, changeProfile } from '@/features/chat/groups/changes'
import { LONGEST } from '@/features/chat/groups/profileFields'
import { isLeader, isOwner } from '@/features/chat/groups/reading'
import type { GroupProfile } from '@/platform/im'
import { pages } from '@/platform/pages'

export const GroupText = { announcement: 2, nameCard: 3, name: 5, introduction: 6 } as const
type GroupText = (typeof GroupText)[keyof typeof GroupText]

export interface Editor {
  title: string
  /** The name under which the opener hands the current text over. */
  key: 'notification' | 'nameCard' | 'name' | 'introduction'
  longest: number
  lines?: number
  focused?: boolean
  placeholder: string
  whenBlank: string
  note?(group: GroupProfile): string
  mayEdit(group: GroupProfile): boolean
  save(groupID: string, text: string): Promise<boolean>
  done?: string
}

export const editors: Record<GroupText, Editor> = {
  [GroupText.announcement]: {
    title: '群公告',
    key: 'notification',
    longest: LONGEST.Notification,
    lines: 7,
    focused: true,
    placeholder: '请编辑群公告',
    whenBlank: '请输入通知内容',
    note: group => (isOwner(group) ? '' : '只有群主和管理员才能修改公告'),
    mayEdit: isLeader,
    save: (groupID, text) => changeProfile(groupID, 'Notification', text),
  },
  [GroupText.nameCard]: {
    title: '我在本群的昵称',
    key: 'nameCard',
    longest: LONGEST.gnickname,
    placeholder: '我在本群的昵称',
    whenBlank: '请输入昵称',
    note: () => '设置你在本群的昵称，该昵称只会在本群显示',
    mayEdit: group => !!group.selfInfo.role,
    save: (group_id, gnickname) =>
      changeGroup(group_id, editMember({ group_id, member_id: currentMember()?.id ?? '', gnickname })),
    done: '已完成',
  },
  [GroupText.name]: {
    title: '修改群聊名称',
    key: 'name',
    longest: LONGEST.Name,
    focused: true,
    placeholder: '请输入群聊名称',
    whenBlank: '请输入群聊名称',
    note: () => '修改群聊名称后，将在群内通知其他成员',
    mayEdit: isLeader,
    save: (groupID, text) => changeProfile(groupID, 'Name', text),
  },
  [GroupText.introduction]: {
    title: '修改群介绍',
    key: 'introduction',
    longest: LONGEST.Introduction,
    lines: 7,
    focused: true,
    placeholder: '请编辑群介绍',
    whenBlank: '请输入群介绍',
    mayEdit: isLeader,
    save: (groupID, text) => changeProfile(groupID, 'Introduction', text),
  },
}

export const textIn = (group: GroupProfile, { key }: Editor) => (key === 'nameCard' ? group.selfInfo.nameCard : group[key])

export function openEditor(group: GroupProfile, type: GroupText) {
  const editor = editors[type]
  pages.open(
    '/TUIKit/TUI-Personal/announcement',
    { groupID: group.groupID, type },
    { note: { [editor.key]: textIn(group, editor) } },
  )
}
