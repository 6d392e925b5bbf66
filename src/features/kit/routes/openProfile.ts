import type { Numeric } from '@/core/endpoints'
import { pages } from '@/platform/pages'

export const PROFILE = '/pages/new_counsel/consult/consult_details'
export const SERVICE = '/pages/counsel/onlineCounsel/onlineCounselDetail'
export const PACKAGE = '/pages/set-meal/set-meal'

export const ON_CONSULTATIONS = { tab_index: 3 }
export const ON_COURSES = { tab_index: 4 }

/** Any member's profile, a counsellor's or not. */
export const openProfile = (member_id: Numeric | undefined, more: object = {}) => pages.open(PROFILE, { member_id, ...more })

/** One's own progress, or the rules of the levels. */
export const openLevels = (own?: boolean) => pages.open('/pages/new_counsel/consult/dj', { type: own ? 5 : 4 })
