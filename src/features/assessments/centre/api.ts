import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ReadingTypeEntry } from '@/features/assessments/evaluations/api'

export interface EvaluationClass {
  id: Numeric
  title: string
}

export interface EvaluationAd {
  img?: string
  url?: string
}

/** `txt1` and `txt2` are the title and the label under which the centre is shared. */
export const classList = main<void, { response_data: EvaluationClass[]; txt1: string; txt2: string }>('/Evaluation/class_list')

export const evaluationAds = main<void, { data: EvaluationAd[] }>('/Evaluation/ad')

export const readingTypes = main<PageFields & { keyword: string; classid: Numeric }, { data: ReadingTypeEntry[] }>(
  '/Evaluation/getAppraisalList',
)

export const popularKeywords = main<void, { response_data: { keyword: string }[] }>('/Evaluation/searchList')
