import { main, type Numeric, type PageFields } from '@/core/endpoints'

export const TaskType = { once: 1, daily: 2, weekly: 3, monthly: 4 } as const
export type TaskType = (typeof TaskType)[keyof typeof TaskType]

export interface PointsTask {
  task_id: Numeric
  /** A `TaskType`. */
  task_type: Numeric
  task_title?: string
  conent?: string
  icon?: string
  /** Completions so far, and how many are rewarded. */
  nums1?: Numeric
  nums?: Numeric
  /** The route where it is done. */
  targeturl?: string
}

export const pointsTasks = main<PageFields & { keywords: string }, { data: PointsTask[]; count: Numeric }>(
  '/IntegralAll/getTaskList',
)

/** `code` 1: an unopened box waits for the member. */
export const pointsGiftWaits = main('/IntegralAll/isOpenIntegralBox')
