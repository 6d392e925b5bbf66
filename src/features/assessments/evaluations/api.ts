import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { MemberStripRow } from '@/features/kit/people/api'

export interface EvaluationRecord {
  id: Numeric
  title?: string
  info?: string
  thumb?: string
  /** How many have taken it. */
  browse?: Numeric
  /** Fen. */
  price?: Numeric
  /** 2: it costs. */
  is_charge?: Numeric
  /** 0: it has no class. */
  class_id?: Numeric
  class_name?: string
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

/** `num` says the same as `limit`, and `keywords` as `keyword`. */
interface Wanted extends Partial<PageFields> {
  num?: number
  keyword?: string
  keywords?: string
  classid?: Numeric
  /** Asks for the tests of an activity; the reply then has its `title` and banner. */
  istype?: Numeric
  /** Asks for the recommended tests. */
  tuijian?: 1
}

export const evaluationList = main<
  Wanted,
  { response_data: { lists: EvaluationRecord[]; count: Numeric }; title: string; thumb: string }
>('/Evaluation/appraisal_list')
