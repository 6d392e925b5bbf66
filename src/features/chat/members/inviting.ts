import { succeeded } from '@/core/answers'
import { membersEntered, recordJoinTips, type UserRow } from '@/features/chat/groups/api'
import { changeGroup, recordEntry } from '@/features/chat/groups/changes'
import { askIm } from '@/features/chat/groups/reading'
import { toast } from '@/platform/feedback'
import { im, ImCode } from '@/platform/im'

const FAILURES = { [ImCode.noRight]: '暂无权限', [ImCode.groupFull]: '群成员以满', otherwise: '邀请失败' }

/** Gives those of the invited who are in the group afterwards. `record` tells the mirror of those who are new in it. */
async function invite(groupID: string, userIds: string[], record: (added: string[]) => Promise<boolean>) {
  const answer = await askIm(() => im.groups.add(groupID, userIds), FAILURES)
  if (!succeeded(answer) || !answer.data) return []
  const { added, existed } = answer.data
  if (!added.length) void toast(existed.length ? '该用户已在群中' : FAILURES.otherwise)
  else if (await record(added)) void toast('邀请成功')
  return [...added, ...existed]
}

export function inviteOne(groupID: string, { member_id, nickname }: UserRow) {
  const userId = String(member_id)
  return invite(groupID, [userId], () => recordEntry(groupID, userId, nickname))
}

export const inviteSeveral = (group_id: string, userIds: string[]) =>
  invite(
    group_id,
    userIds,
    async added =>
      (await changeGroup(group_id, membersEntered({ group_id, stuff_id: added }))) &&
      succeeded(await recordJoinTips({ group_id, to_member_all: added })),
  )
