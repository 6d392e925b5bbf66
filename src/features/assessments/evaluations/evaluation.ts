import type { Numeric } from '@/core/endpoints'
import { openAsMember } from '@/core/session'
import { same } from '@/platform/basics'
import { pages } from '@/platform/pages'
import type { EvaluationRecord } from './api'

/** Where a test is listed. It travels on to the test's page as `isType`. */
export const Listed = { inCentre: 0, toSend: 1, inActivity: 2, inGroup: 3 } as const

export const REPORT = '/pages/Personalreport/index'
export const PREVIEW = '/pages/result/index'
export const DETAIL = '/pages/Populardetails/index'

/** `cepin`: how the member came to a test. */
export const Came = { byLink: 9, fromChat: 11 } as const

export const openTest = (id: Numeric, more: { isType?: Numeric; from_member_id?: Numeric; sn?: string } = {}) =>
  pages.open(DETAIL, { id, ...more })

export const openPreview = (id: Numeric) => pages.open(PREVIEW, { id })

/** Opens a report: without `member_id` the member's own, without `submit_id` the latest. */
export const openReport = (which: { id: Numeric; submit_id?: Numeric; member_id?: Numeric; istype?: Numeric }) =>
  pages.open(REPORT, which)

export const openMyTests = () => openAsMember('/pages/Myevaluation/index')

export const costs = ({ is_charge }: { is_charge?: Numeric }) => same(is_charge, 2)

export const openEvaluation = ({ id }: EvaluationRecord, isType: Numeric = Listed.inCentre, from_member_id: Numeric = 0) =>
  same(isType, Listed.inGroup)
    ? pages.open('/pages/NewEvaluation/q-user/q-user', { chat_appraisal_id: id })
    : openTest(id, { isType, from_member_id })

export const takersText = (count: Numeric | undefined, evenNobody = false) =>
  Number(count) > 0 || evenNobody ? `已有${count ?? 0}人测过` : ''

export const NO_TESTS = '暂无测评'
