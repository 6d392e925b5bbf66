import { quietly, succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { toast } from '@/platform/feedback'
import { im, ImCode, Tip } from '@/platform/im'
import { editGroup, membersEntered, recordTip } from './api'
import { changeOf, type ProfileField } from './profileFields'
import { askIm } from './reading'
import { memberTip, profileTip } from './tips'

export const ownNick = () => currentMember()?.nickname ?? ''

/** Changes the group, then records its tip. True when the change was made; else the person has been told. */
export async function changeGroup(group_id: string, change: Promise<Outcome>, tip = '') {
  if (!succeeded(await change)) return false
  const recorded = tip && (await quietly(recordTip({ group_id, MsgContent: tip })))
  if (recorded) succeeded(recorded)
  return true
}

export const changeProfile = (group_id: string, field: ProfileField, value: string) =>
  changeGroup(group_id, editGroup({ group_id, [field]: value }), profileTip(ownNick(), changeOf(field, value)))

/** Tells the mirror of somebody whom messaging has let in. */
export const recordEntry = (group_id: string, userId: string, nick: string) =>
  changeGroup(group_id, membersEntered({ group_id, stuff_id: userId }), memberTip(Tip.joined, nick))

const JOINING = { joined: '加入成功', already: '已经在群中', waiting: '发送成功，需等待管理同意' }

/** Gives the outcome, or nothing after a failure; the person has been told. `recorded`: the servers know of the entry. */
export const askToJoin = oneAtATime(async (groupID: string, { recorded }: { recorded?: boolean } = {}) => {
  const answer = await askIm(() => im.groups.join(groupID), { [ImCode.groupFull]: '群成员数量已满' })
  if (!succeeded(answer) || !answer.data) return
  if (answer.data === 'joined' && !recorded) await quietly(recordEntry(groupID, im.userId, ownNick()))
  void toast(JOINING[answer.data])
  return answer.data
})

/** True when the member is in the group afterwards. */
export async function joinGroup(groupID: string) {
  const outcome = await askToJoin(groupID)
  return !!outcome && outcome !== 'waiting'
}
