import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { shareLink } from '@/features/kit/sharing/links'

/** The link by which others claim tickets out of a pack, each for the same scheduled live. */
export const claimLink = (pack: Numeric, appointment: Numeric) =>
  shareLink('/pages/min/chenh/hui-i', { from_member_id: currentMember()?.id, ziliaoid: pack, evu_id: appointment })
