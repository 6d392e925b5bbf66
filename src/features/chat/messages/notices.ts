import type { ImMessage } from '@/platform/im/types'

export type Notice = (ImMessage & { type: 'TIMSystemElem' })['payload']

const REMINDING: Partial<Record<string, string>> = { AcceptNotNotify: '已设为免打扰', AcceptAndNotify: '已取消免打扰' }

/** Empty for a kind that has no words. */
export function parseGroupSystemNotice({ operationType, groupProfile, messageRemindType, userDefinedField }: Notice) {
  const group = groupProfile?.name || ''
  const reminding = REMINDING[messageRemindType ?? '']
  const texts: Partial<Record<number, string>> = {
    1: ` 申请加入群聊：${group}`,
    2: `成功加入群聊：${group}`,
    3: `申请加入群聊：${group} 被拒绝`,
    4: `被移出群聊：${group}`,
    5: `群聊："${group}" 已解散`,
    6: `成功创建群聊: "${group}"`,
    7: `成功加入群聊：${group}`,
    8: `成功退出群组：${group}`,
    9: `设置你为群聊 "${group}" 的管理员`,
    10: `取消了你在 "${group}" 群聊的管理员身份`,
    20: reminding && `群聊："${group}" ${reminding}`,
    255: `自定义群系统通知: ${userDefinedField ?? ''}`,
  }
  return texts[operationType] ?? ''
}
