import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { EvaluationRecord } from './api'

/** Where a test is listed. It travels on to the test's page as `isType`. */
export const Listed = { inCentre: 0, toSend: 1, inActivity: 2, inGroup: 3 } as const

export const openEvaluation = ({ id }: EvaluationRecord, isType: Numeric = Listed.inCentre, from_member_id: Numeric = 0) =>
  same(isType, Listed.inGroup)
    ? pages.open('/pages/NewEvaluation/q-user/q-user', { chat_appraisal_id: id })
    : pages.open('/pages/Populardetails/index', { id, isType, from_member_id })

export const takersText = (count: Numeric | undefined) => (Number(count) > 0 ? `已有${count}人测过` : '')
