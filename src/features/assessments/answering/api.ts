import { main, type Numeric } from '@/core/endpoints'
import type { Question } from './questions'

export const questionList = main<{ id: Numeric }, { response_data: { lists: Question[] } }>('/Appraisal/question_list', {
  uncoded: true,
})

export interface AnswerSubmission {
  appraisal_id: Numeric
  /** The questions as they came, with their answers, as JSON text. */
  content: string
  cepin: number
  istype: Numeric
  /** The id under which the test was shared in a group, else 0. */
  chat_appraisal_id: Numeric
  /** The order of a test that was bought. */
  sn: string
}

export interface Submitted {
  submit_id: Numeric
  is_charge: Numeric
  appraisal: { id: Numeric; title?: string; thumb?: string }
}

export const submitAnswers = main<AnswerSubmission, Submitted>('/Evaluation/question_submit')
