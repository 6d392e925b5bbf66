import type { Numeric } from '@/core/endpoints'
import { shareLink } from '@/features/kit/sharing/links'
import { pages } from '@/platform/pages'

export const OVERVIEW = '/pages/home/components/appraisal/detailslist'

export const overviewLink = (id: Numeric | undefined) => shareLink(OVERVIEW, { id })
export const openResult = (id: Numeric | undefined) => pages.open('/pages/home/components/appraisal/reviewresults', { id })
