import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { MemberStripRow } from '@/features/counselling/counsellors/api'

export interface EvaluationRecord {
  id: Numeric
  title?: string
  info?: string
  thumb?: string
  /** How many have taken it. */
  browse?: Numeric
  /** Fen. */
  price?: Numeric
  /** What an activity says instead of the price. */
  price_txt?: string
  /** When it was shared in a group. */
  addtime?: string
}

export interface ReadingTypeEntry {
  id: Numeric
  title?: string
  content?: string
  img?: string
  count?: Numeric
  price?: Numeric
  /** The reading's first page. */
  url?: string
  /** The certification of those who interpret it. */
  verif_type?: Numeric
}

export const yellowVipList = main<PageFields & { type?: number }, { data: MemberStripRow[] }>('/YellowDiamond/getYellowVipList')

/** `tuijian` 1: the recommended ones. */
export const evaluationList = main<{ tuijian?: 1 }, { response_data: { lists: EvaluationRecord[] } }>(
  '/Evaluation/appraisal_list',
)
