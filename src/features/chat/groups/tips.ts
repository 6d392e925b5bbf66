/** The grey lines by which a group learns what has changed in it. */
import { type GroupChange, type GroupTip, Tip } from '@/platform/im/types'

/** Whether all members are muted: the services write that in different ways. */
export const mutesAll = (muteAllMembers: unknown) => ['true', '1', 'On'].includes(String(muteAllMembers))

const DEEDS: Record<number, string> = {
  [Tip.joined]: '加入了群聊',
  [Tip.left]: '退出了群聊',
  [Tip.expelled]: '被移出了群聊',
  [Tip.adminSet]: '被设置为管理员',
  [Tip.adminUnset]: '被取消管理员身份',
}

/** `kind` is a `Tip`. */
export const memberTip = (kind: number, ...nicks: string[]) =>
  DEEDS[kind] ? `${nicks.map(nick => `"${nick}"`).join('、')} ${DEEDS[kind]}` : ''

/** Empty for the rules of joining and inviting and for the public display, which change without a word. */
export function profileTip(nick: string, change: GroupChange) {
  if (change.muteAllMembers !== undefined)
    return mutesAll(change.muteAllMembers) ? '本群已开启群成员禁言，只允许群主和管理员发言' : '本群已关闭群成员禁言'
  if (change.name) return `"${nick}" 修改了群聊名称为 "${change.name}"`
  if (change.notification) return `"${nick}" 修改了群公告`
  if (change.introduction) return `"${nick}" 修改了群介绍`
  return change.avatar ? `"${nick}" 修改了群头像` : ''
}

/** The line for a tip of the messaging service; empty where nothing is drawn. */
export const tipText = ({ operationType, operatorNick, memberList, newGroupProfile }: GroupTip) =>
  operationType === Tip.groupChanged
    ? profileTip(operatorNick || '未知', newGroupProfile)
    : memberTip(operationType, ...memberList.map(({ nick }) => nick || '未知'))
