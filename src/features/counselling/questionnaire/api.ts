import { live, type Numeric } from '@/core/endpoints'
import type { CounsellorServiceRow } from '@/features/counselling/counsellors/api'

/** How long the questionnaire may take. */
export interface ProblemType {
  type_id: Numeric
  type_title: string
}

export interface ProblemAnswer {
  answer_id: Numeric
  answer_title: string
  /** 1: chosen */
  selects: Numeric
}

export interface ProblemQuestion {
  type_id: Numeric
  problem_title: string
  /** The server's marker, which goes back with the answer. */
  sowhat: string
  answer: ProblemAnswer[]
}

export const problemTypes = live<void, { data: ProblemType[] }>('/Demand/DemandGuide/getProblemType')

/** The `code` after the last answer. */
export const COMPLETE = 2
/** Gives the next question; the first is asked for with `answer_id` 0 and an empty `sowhat`. */
export const nextQuestion = live<{ type_id: Numeric; answer_id: Numeric; sowhat: string }, { data: ProblemQuestion }>(
  '/Demand/DemandGuide/getProblemPaper',
)

export const recommendedServices = live<{ num: number }, { data: CounsellorServiceRow[] }>('/Demand/DemandGuide/getMyRecommend')
