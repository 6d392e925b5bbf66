import type { Numeric } from '@/core/endpoints'
import { shareLink } from '@/features/kit/sharing/links'

export const MEETING = '/pages/live_broadcast/meeting_detail/meeting_detail'
export const SCHEDULED = { live_status: 2 }

/** To a scheduled live's own page. Whom it doesn't admit finds it in no list: that page says how to get in. */
export const linkToScheduled = (open_id: Numeric | undefined, more: object = {}) =>
  shareLink(MEETING, { open_id, ...SCHEDULED, ...more })
