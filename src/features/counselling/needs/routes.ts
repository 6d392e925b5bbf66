import { listOf, quietly } from '@/core/answers'
import { pages } from '@/platform/pages'
import { DemandListType, type DemandRecord, DemandState, needList } from './api'

export const TASK_CENTRE = '/pages/Questionnaire/TaskCenter/TaskCenter'

/** The `is_type` of a card or a page: who looks at the need. */
export const Viewer = { client: 0, counsellor: 1 } as const

const MOST_IN_SERVICE = 100

/** Whether the member is the client or the counsellor of this need: a call doesn't say, and a counsellor can be either. */
export async function viewerOf(sn: string) {
  const serving = await quietly(
    needList({ type: DemandListType.claimed, status: DemandState.inService, page: 1, limit: MOST_IN_SERVICE }),
  )
  return listOf(serving?.data).some(need => need.sn === sn) ? Viewer.counsellor : Viewer.client
}

export const openClaimedNeeds = () => pages.open(TASK_CENTRE, { is_type: Viewer.counsellor })

export const openNeed = (info: DemandRecord, is_type: number) =>
  pages.open('/pages/Questionnaire/TaskCenter/Task-item', { is_type }, { note: { info } })
