import { main, type Numeric } from '@/core/endpoints'
import type { Question } from '@/features/assessments/answering/questions'
import type { EvaluationRecord } from '@/features/assessments/evaluations/api'
import type { PlacedOrder } from '@/features/assessments/testOrders/api'

export interface Appraisal extends EvaluationRecord {
  /** 0: not bought. */
  is_pay?: Numeric
  /** 1: each answer names the next question. */
  appraisal_type?: Numeric
}

/** The price is told here too: whoever came by a link hasn't seen the list that sells the test. */
export interface AppraisalOverview extends Pick<Appraisal, 'is_charge' | 'is_pay' | 'price'> {
  id: Numeric
  title?: string
  info?: string
  /** Its questions, and how many have taken it. */
  count?: Numeric
  browse?: Numeric
  tag?: string[]
  /** 1: the member has taken it. */
  is?: Numeric
}

export interface AppraisalResult {
  appraisal_id: Numeric
  title?: string
  created_time?: string
  analysis?: string
  question?: Question[]
}

export const appraisalList = main<{ page: number; num: number }, { response_data: { lists: Appraisal[]; count: Numeric } }>(
  '/Appraisal/appraisal_list',
)

export const appraisalOverview = main<{ id?: Numeric }, { response_data: AppraisalOverview }>('/Appraisal/appraisal_info', {
  uncoded: true,
})

export const orderAppraisal = main<{ appraisal_id: Numeric }, PlacedOrder>('/Appraisal/creatAppraisalOrder')

export const submitAppraisal = main<{ appraisal_id?: Numeric; content: string }>('/Appraisal/question_submit', {
  once: 'untilHeard',
})

export const appraisalResult = main<{ appraisal_id?: Numeric }, { response_data: AppraisalResult }>(
  '/Appraisal/evaluation_results',
  { uncoded: true },
)
