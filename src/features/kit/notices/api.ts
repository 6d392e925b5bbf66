import { live, main, type Numeric } from '@/core/endpoints'

export const cancelQuestionnairePrompt = live('/Demand/DemandGuide/cancelPopup')

export interface ProfileCompletion {
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  birthday?: string
  sex?: Numeric
}
export const completeProfile = live<ProfileCompletion>('/Demand/DemandGuide/setPerfectAccount')

export const openPointsGift = main<void, { integral: Numeric }>('/IntegralAll/openIntegralBox', { once: 'untilHeard' })

/** A bought package of on-site sessions. */
export interface WriteOffPackage {
  case_id: Numeric
  /** Sessions left. */
  zxtimes: Numeric
}

export interface WriteOffNotice {
  /** The id of the request to write sessions off. */
  id: Numeric
  /** 2 the member's request was agreed, 3 it was refused, else one for the member to decide */
  type?: Numeric
  /** The applicant and the package. */
  name?: string
  title?: string
  times?: Numeric
  remain?: Numeric
  /** Why it was refused. */
  remark?: string
}

export const writeOffNotices = main<void, { data: WriteOffNotice[] }>('/myorder/caseNotice')

export const applyForWriteOff = main<{ case_id?: Numeric; times: number }>('/myorder/caseWriteOffApply', { once: 'untilHeard' })

export const AGREE = 1

export const REFUSE = 2

/** `case_id` is the request's id here. `scene`: 1 from the notice box, 2 from the list of requests. */
export const decideWriteOff = main<{ case_id?: Numeric; type: typeof AGREE | typeof REFUSE; remark: string; scene: 1 | 2 }>(
  '/myorder/caseWriteOff',
  { once: 'untilHeard' },
)

/** What the answer to a publication says about points: `code` 1 where there are any, with `title` as the news of them. */
export interface PointsAward {
  code?: Numeric
  integral?: Numeric
  title?: string
}
