import type { EarlierApplication } from '@/features/account/certification/api'
import { main, type Numeric } from '@/core/endpoints'

/** `editable`: a counsellor may change the profile texts. */
export const CertificationState = {
  none: 0,
  underReview: 1,
  passed: 2,
  refused: 3,
  editable: 6,
  feeDue: 7,
} as const

/** The ids of the two rows that lead to pages of their own, and not to the counsellors' form. */
export const RELATIVES = -1
export const PROFILE_TEXTS = -2

export interface CertificationItem {
  /** A `verif_type`, `RELATIVES` or `PROFILE_TEXTS`. */
  id: Numeric
  title?: string
  thumb?: string
  /** A `CertificationState`. */
  verif_status?: Numeric
  /** "relatives": applied for on a page of its own. */
  shop?: string
  /** Where a fee is due: its kind, and what the row says. */
  margin_type?: Numeric
  margin_title?: string
}

/** The latest application, whatever its kind. */
export interface CertificationApplication extends EarlierApplication {
  id_card_num?: string
  /** Both are sent back unchanged. */
  senior_certificate?: string
  number?: string
  refuse_list?: { refuse_description?: string }
}

export const certifications = main<void, { response_data: CertificationItem[]; info: CertificationApplication | '' }>(
  '/User/get_verif_info',
  { uncoded: true },
)

/** `is_status` */
export const RelativesState = { none: 0, underReview: 1, passed: 2, refused: 3, alsoPassed: 4 } as const
/** `notes` tells why it was refused. */
export const relativesStatus = main<void, { data: { is_status: Numeric; notes?: string } }>('/BelvStyle/applyForBelvStatus')
export const applyAsRelative = main('/BelvStyle/applyForBelv', { once: 'untilHeard' })

/** Code 0: something is missing that the certification centre can mend. */
export const applyAsMessenger = main('/Listen/listenerVerif')
