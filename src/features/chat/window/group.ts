/** What only a group's chat has: the viewer's standing in it, and for a card reading its order and quota. */
import { shallowReactive } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { completeReading } from '@/features/assessments/readingOrders/api'
import { agreesToFinish } from '@/features/assessments/readingOrders/finishing'
import { ReadingKind } from '@/features/assessments/readingOrders/material'
import { mutesAll } from '@/features/chat/groups/tips'
import { readingHistory } from '@/features/chat/history/api'
import type { ChatHistory } from '@/features/chat/history/history'
import { groupSource, readingSource } from '@/features/chat/history/sources'
import { type PlatformError, same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { type GroupProfile, im, ImCode } from '@/platform/im'
import { settings } from '@/platform/settings'
import { readingOrder, type TarotGroupOrder } from './api'
import { useQuota } from './quota'

/** Why the viewer can't write, as the input's place tells it. */
export const BARRED = { disbanded: '群组已解散', removed: '你被移出了群聊', muted: '禁言中' }

const BY_CODE: Partial<Record<string, keyof typeof BARRED>> = {
  [ImCode.noSuchGroup]: 'disbanded',
  [ImCode.noRight]: 'removed',
  [ImCode.muted]: 'muted',
}

export function useGroup(group_id: string, openedAsReading: boolean, history: ChatHistory) {
  const isViewer = (id: unknown) => same(id, currentMember()?.id)
  const group = shallowReactive({
    quota: useQuota((): string => (group.isOver ? '订单已结束' : '发送次数已用完')),
    isOver: false,
    barred: undefined as keyof typeof BARRED | undefined,
    isTarot: openedAsReading,
    order: undefined as TarotGroupOrder | undefined,
    isClient: () => isViewer(group.order?.member_id),
    showsKeywords: () => !group.isClient() && same(group.order?.appraisal_id, ReadingKind.tarot),
    isCompletable: () => group.isClient() && same(group.order?.is_affirm, 1),
    /** Messaging has refused something for this group. */
    refused: (error: unknown) => void (group.barred = BY_CODE[(error as PlatformError).code] ?? group.barred),
    load,
    loadStanding,
    complete: oneAtATime(complete),
  })

  async function loadStanding(profile: GroupProfile | undefined) {
    const found = await im.groups.members(group_id, { userIds: [im.userId] }).catch(group.refused)
    if (found) group.barred = found[0]?.role === 'Member' && mutesAll(profile?.muteAllMembers) ? 'muted' : undefined
  }

  async function loadReading() {
    const [order, quota] = await Promise.all([
      quietly(readingOrder({ group_id })),
      quietly(readingHistory({ group_id, record_id: '', limit: 1 })),
    ])
    if (order && succeeded(order)) group.order = order.data
    if (!quota || !succeeded(quota)) return
    // A reading whose replies are used up is over, unless its client can still complete the order.
    group.isOver = same(group.order?.is_affirm, 0) && same(quota.count, 0)
    group.quota.set(group.isClient() ? undefined : quota.count)
  }

  // The client may cancel or finish it while the counsellor writes.
  keepCurrent(async () => {
    if (group.order) await loadReading()
  })

  // The counsellor's first answer lets the client finish it.
  im.on('received', messages => {
    const answered = messages.some(one => one.conversationID === history.conversationID)
    if (answered && group.isClient() && !group.isCompletable()) void loadReading()
  })

  const hears = (sender: string) => group.isClient() || same(sender, group.order?.member_id)

  async function load(profile: GroupProfile | undefined) {
    // The address in a push or a shared link doesn't say that the group is for a card reading.
    group.isTarot ||= same(profile?.ownerID, settings.readingAccount)
    if (group.isTarot) await loadReading()
    await Promise.all([
      history.newest(group.isTarot ? readingSource(group_id, hears) : groupSource(group_id)),
      loadStanding(profile),
    ])
  }

  async function complete() {
    const { order } = group
    if (!order || !(await agreesToFinish())) return
    if (!succeeded(await withLoading('', completeReading({ group_id, order_id: order.id })))) return
    group.order = { ...order, is_affirm: 0 }
    void toast('订单已完成')
  }

  return group
}
