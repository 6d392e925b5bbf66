import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { EvaluationRecord } from '@/features/assessments/evaluations/api'

export interface GroupAnswer {
  member_id: Numeric
  nickname?: string
  head_img?: string
  addtime?: string
  appraisal_id: Numeric
  /** The id of the submission. */
  question_id: Numeric
}

export const shareInGroup = main<{ appraisal_id: Numeric; group_id: string }, { chat_appraisal_id: Numeric }>(
  '/GroupAppraisal/shareAppraisal',
)

/** A row's `id` is that of the share, not of the test. */
export const groupShareList = main<PageFields & { group_id?: string }, { data: EvaluationRecord[]; count: Numeric }>(
  '/GroupAppraisal/shareAppraisalList',
)

export const groupAnswerList = main<PageFields & { chat_appraisal_id?: Numeric }, { data: GroupAnswer[]; count: Numeric }>(
  '/GroupAppraisal/answerList',
)
