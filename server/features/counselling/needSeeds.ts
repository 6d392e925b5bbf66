import { DemandState } from '@/features/counselling/needs/api'
import { NEIGHBOUR_IDS } from '@server/world/account/townsfolk'
import { type Need, newNeed, publishing } from '@server/world/counselling/needs'
import { feeFor, NEED_TIERS } from '@server/world/counselling/needTiers'
import { seedOrders } from '@server/world/orders/orders'
import { cycle, daysAgo } from '@server/world/state'

export const SeededNeed = { inService: 7001, completed: 7002, refunded: 7003, overdue: 7004, alsoOverdue: 7005, open: 7010 }

/** Moods, topics, story. */
const TROUBLES: [string[], number[], string][] = [
  [['失眠'], [1], '连着两周凌晨三点醒来，之后就再也睡不着，白天什么都做不进去。'],
  [['疲惫', '焦虑'], [4, 1], '换了新的部门，每天都担心自己做不好，下班了也停不下来。'],
  [['难过', '孤独'], [2], '分开三个月了，以为已经好了，昨天路过那家店还是哭了。'],
  [['烦躁', '内疚'], [3, 1], '孩子一写作业我就忍不住发火，事后又特别后悔。'],
  [['委屈'], [5, 6], '总是不会拒绝别人，答应了又难受，想学着说不。'],
  [['迷茫'], [6, 4], '快三十岁了，不知道自己真正想要什么，想找个人聊一聊。'],
]

function seed(id: number, member: number, days: number, trouble: number, own: Partial<Need> = {}) {
  const [moods, topicIds, content] = cycle(TROUBLES, trouble)
  const tier = cycle(NEED_TIERS, trouble)
  const seconds = cycle([3600, 3600, 7200], trouble)
  const detail = { ...newNeed({ moods, topicIds, content, grade: tier.id, seconds }), matchingSince: daysAgo(days), ...own }
  if (detail.counsellorId) detail.claimedAt = daysAgo(days - 0.01)
  const status = detail.state === DemandState.refunded ? ('refunded' as const) : ('paid' as const)
  return { id, member, days, status, kind: publishing, title: '发布需求', fen: feeFor(tier.price_list[0]!, seconds), detail }
}

/** Not the client: their order list would ask about this need after each booking, as if the booking had failed. */
const OVERDUE_OWNER = 5

seedOrders(() => [
  seed(SeededNeed.inService, 1, 2, 1, { state: DemandState.inService, counsellorId: 3 }),
  seed(SeededNeed.completed, 1, 12, 4, { state: DemandState.completed, counsellorId: 2, secondsLeft: 0 }),
  seed(SeededNeed.refunded, 1, 20, 5, { state: DemandState.refunded }),
  seed(SeededNeed.overdue, OVERDUE_OWNER, 3, 0),
  seed(SeededNeed.alsoOverdue, OVERDUE_OWNER, 2, 1, { moods: ['工作压力'] }),
  ...Array.from({ length: 11 }, (_, index) =>
    seed(SeededNeed.open + index, cycle(NEIGHBOUR_IDS, index), 0.02 + index * 0.05, index + 2),
  ),
])
