/** What members do for Davoder. Each deed is counted where it is done; the tasks page shows the counts. */
import { formatTime } from '@/core/time'
import { TaskType } from '@/features/points/tasks/api'
import type { Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import type { Member } from '../account/members'
import { accountsOf } from '../account/persons'
import { DAY, daysAgo, state } from '../state'
import { movePoints } from './ledger'
import { SIGN_IN_POINTS } from './signIns'

interface Task {
  id: number
  type: TaskType
  title: string
  /** The name of a mingcute icon. */
  icon: string
  points: number
  /** How often it is rewarded in its period. */
  times: number
  /** Where it is done. */
  at: string
}

const task = (
  id: number,
  type: TaskType,
  title: string,
  icon: string,
  [points, times]: [number, number],
  at: Route,
  query = {},
) => ({
  ...{ id, type, title, icon, points, times },
  at: routeText(at, query),
})
const MIRAVEL = '/pages/home/index'

/** The app closes all pages for 33 to 35, which lead to a tab or the home of lives, and shows no count for 26. */
const tasks = {
  'sign in': task(1, TaskType.daily, '每日签到', 'calendar-2', [SIGN_IN_POINTS, 1], '/pages/home/sign-in/index'),
  'share article': task(33, TaskType.daily, '分享文章', 'share-forward', [5, 1], MIRAVEL),
  comment: task(34, TaskType.daily, '发表评论', 'chat-3', [2, 3], MIRAVEL),
  watch: task(35, TaskType.daily, '观看直播10分钟', 'live', [10, 1], '/pages/live_broadcast/index/index'),
  'share live': task(2, TaskType.daily, '分享直播', 'video', [10, 1], '/pages/live/liveDetail/index', { open_id: 2 }),
  'share test': task(3, TaskType.daily, '分享测评', 'list-check', [5, 1], '/pages/NewEvaluation/index'),
  publish: task(4, TaskType.daily, '发布文章', 'quill-pen', [10, 1], '/pages/min/yisuse/writeArticle', { istype: 2 }),
  offer: task(5, TaskType.weekly, '发布服务或课程', 'store-2', [10, 3], '/pages/min/release/index'),
  archive: task(6, TaskType.once, '完善咨询档案', 'user-heart', [10, 1], '/pages/min/Order_center/daiok', { tit: 1 }),
  invite: task(26, TaskType.once, '邀请好友注册', 'user-add-2', [20, 100], '/pages/min/invited'),
} satisfies Record<string, Task>
export type Deed = keyof typeof tasks

const periods: Record<TaskType, () => string | number> = {
  [TaskType.once]: () => '',
  [TaskType.daily]: () => formatTime(daysAgo(0)),
  // 1 January 1970 was a Thursday.
  [TaskType.weekly]: () => Math.floor((Date.parse(formatTime(daysAgo(0))) / 1000 / DAY + 3) / 7),
  [TaskType.monthly]: () => formatTime(daysAgo(0)).slice(0, 7),
}
const keyOf = (id: number, deed: Deed) => `${id}:${deed}:${periods[tasks[deed].type]()}`
const done = state(() => new Map([['201:archive:', 1]]))
const timesDone = (member: Member, deed: Deed) =>
  accountsOf(member).reduce((sum, id) => sum + (done().get(keyOf(id, deed)) ?? 0), 0)

/** Counts a deed and credits what its task gives for it: 0 once the task is complete. */
export function earn(member: Member, deed: Deed) {
  const { points, times, title } = tasks[deed]
  const before = timesDone(member, deed)
  if (before >= times) return 0
  const key = keyOf(member.id, deed)
  done().set(key, (done().get(key) ?? 0) + 1)
  movePoints(member, points, title)
  return points
}

export const tasksOf = (member: Member) =>
  (Object.keys(tasks) as Deed[]).map(deed => ({ ...tasks[deed], done: timesDone(member, deed) }))

/** The points in each member's unopened box. */
export const pointsGifts = state(() => new Map([[1, 20]]))
