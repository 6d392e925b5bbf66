/** What can't be undone in a chat. Each gives true when it is done; else the person has been told. */
import { quietly, succeeded } from '@/core/answers'
import { clearGroupHistory, clearPairHistory, dissolveGroup, leaveGroup } from '@/features/chat/groups/api'
import { changeGroup, ownNick } from '@/features/chat/groups/changes'
import { askIm, isOwner } from '@/features/chat/groups/reading'
import { memberTip } from '@/features/chat/groups/tips'
import { conversationIdOf, toGroup } from '@/features/kit/sending/targets'
import { type GroupProfile, im, type Target, Tip } from '@/platform/im'

export async function clearHistory(chat: Target) {
  const answers = await Promise.all([
    askIm(() => im.clear(conversationIdOf(chat))),
    chat.type === 'GROUP' ? clearGroupHistory({ group_id: chat.id }) : clearPairHistory({ to_account: chat.id }),
  ])
  return answers.every(answer => succeeded(answer))
}

const leave = async (group_id: string) =>
  (await changeGroup(group_id, leaveGroup({ group_id }), memberTip(Tip.left, ownNick()))) &&
  succeeded(await askIm(() => im.groups.quit(group_id)))

/** A group whose owner quits is dissolved. */
export async function quitGroup(group: GroupProfile) {
  const group_id = group.groupID
  const out = isOwner(group) ? succeeded(await dissolveGroup({ group_id })) : await leave(group_id)
  if (out) await quietly(im.deleteConversation(conversationIdOf(toGroup(group_id))))
  return out
}
