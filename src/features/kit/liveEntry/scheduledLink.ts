import type { Numeric } from '@/core/endpoints'
import { shareLink } from '@/features/kit/sharing/links'

export const MEETING = '/pages/live_broadcast/meeting_detail/meeting_detail'
export const SCHEDULED = { live_status: 2 }

/** A link to a scheduled live's own page, which also tells those whom the live doesn't admit how to get in. */
export const linkToScheduled = (open_id: Numeric | undefined, more: object = {}) =>
  shareLink(MEETING, { open_id, ...SCHEDULED, ...more })
