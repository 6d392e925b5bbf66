import { main, type Numeric } from '@/core/endpoints'
import type { CaseListItem } from '@/features/content/articles/api'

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
export const unlockCase = main<{ case_id: Numeric; pay_password: string }>('/Case/payCaseIntegral', { once: true })
