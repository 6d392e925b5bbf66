import { live, type Numeric } from '@/core/endpoints'

/** Whoever shared the room counts as the viewer's referrer, unless they have one. */
export const bindSharer = live<{ from_id: Numeric }>('/Lives/Courseware/abc7')
