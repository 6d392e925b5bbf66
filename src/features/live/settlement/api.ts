import { live, type Numeric } from '@/core/endpoints'
import type { QrCodes } from '@/features/promotion/referrals/api'

/** Pictures of whoever shared something with the buyer; those of the platform for 0. */
export const sharerCodes = live<{ from_id: Numeric }, { data: QrCodes }>('/Lives/Courseware/abc9')
