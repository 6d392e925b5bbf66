import { main, type Numeric } from '@/core/endpoints'
import type { Question } from '@/features/assessments/answering/questions'

export interface EvaluationResult {
  member_thumb?: string
  member_name?: string
  created_time?: string
  title?: string
  score?: Numeric
  /** 1: it belongs with a counselling order, and has that layout. */
  qingan?: Numeric
  /** The analysis in words, and in pictures; the server sends 0 for none. */
  zanalysis?: string
  analysis?: string[]
  /** The full report as a document. */
  analysis_meixin?: '' | { report_url_local?: string }
  /** The pictures of the counselling layout, and the route that they open. */
  gfgf?: { src?: string }[]
  pages?: string
  /** A document for certified counsellors. */
  doc?: string
  question?: Question[]
}

export interface RecommendedCounsellor {
  id: Numeric
  head_img?: string
  nickname?: string
}

/** An id that isn't known is 0. */
export const evaluationResult = main<
  { appraisal_id: Numeric; member_id: Numeric; submit_id: Numeric; from_member_id: Numeric },
  { response_data: EvaluationResult }
>('/Evaluation/evaluation_results', { uncoded: true })

export const recommendedCounsellors = main<{ id: Numeric; member_id: Numeric }, { response_data: RecommendedCounsellor[] }>(
  '/Evaluation/recommendSubscribe',
)
