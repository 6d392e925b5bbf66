import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { VoteActivityState } from './api'

export const VOTE = '/pages/vote/index-item'
export const MANAGEMENT = '/pages/vote/my/Activity-management/Activity-management'

/** The two ways in which the page of a vote shows one entry: to others, who vote for it, and to whom it belongs. */
export const toVoteFor = (entryId: Numeric | undefined) => ({ id: entryId, my_vote: 'my_vote' })
export const asOwn = (entryId: Numeric) => ({ id: entryId, activity_details: 'activity_details' })

export const isRunning = ({ is_live }: { is_live?: Numeric }) => same(is_live, VoteActivityState.running)

/** The words for the state of an activity that isn't running. */
export function stateName(state?: Numeric) {
  if (same(state, VoteActivityState.ended)) return '已结束'
  return same(state, VoteActivityState.missed) ? '未完成' : '已完成'
}
