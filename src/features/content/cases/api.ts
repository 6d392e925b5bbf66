import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { CaseListItem } from '@/features/content/articles/api'
import type { PointsAward } from '@/features/kit/notices/api'
import type { Work } from '@/features/content/works/api'

export interface CaseDetail extends CaseListItem {
  member_id?: Numeric
  member?: CaseListItem['member'] & { avatar_frame?: string }
  /** 1: the viewer follows the author. */
  is_follow?: Numeric
  case_content?: string
  /** 1: unlocked. Until then the three sections below stay on the server. */
  is_buy?: Numeric
  case_diagnosis?: string
  case_analysis?: string
  case_opinion?: string
  /** What unlocking costs, in points. */
  integral?: Numeric
  is_likes?: Numeric
  is_saves?: Numeric
  shares?: Numeric
  /** For its editor: the category, and the ids of its tags joined by commas. */
  case_type?: Numeric
  case_tags?: string
}

export const CaseUse = { viewing: 1, editing: 2 } as const
export const caseInfo = main<{ case_id: Numeric; type: number }, { data: CaseDetail }>('/Case/caseInfoV1')

export const NO_PIN = 3
/** `integral` is the price that its reader has seen. */
export const unlockCase = main<{ case_id: Numeric; pay_password: string; integral: Numeric }>('/Case/payCaseIntegral', {
  once: true,
})

/** The states of a case, whose codes differ from those of an article. */
export const CaseStatus = { published: 1, rejected: 2 } as const
export const myCases = main<
  PageFields & PageFields<'num'> & { type: 2; status: Numeric; case_type: 1 },
  { data: Work[]; count: Numeric }
>('/Case/caseListV1')
export const deleteCase = main<{ case_id?: Numeric; id: Numeric }>('/Case/caseDel', { once: 'untilHeard' })

/** The causes stand in `case_diagnosis`, the measures in `case_analysis`, the outcome in `case_opinion`. */
export interface CaseToSave {
  case_id?: Numeric
  case_type?: Numeric
  case_title: string
  /** Addresses joined by commas. */
  case_img: string
  /** Ids joined by commas. */
  case_tags: string
  /** What reading it costs, in points. */
  integral: Numeric
  case_content: string
  case_diagnosis: string
  case_analysis: string
  case_opinion: string
}
export const addCase = main<CaseToSave, { intdata: PointsAward }>('/Case/caseAddV1', { once: 'untilHeard' })
export const editCase = main<CaseToSave, { intdata: PointsAward }>('/Case/caseEditV1')
