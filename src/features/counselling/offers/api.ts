import { main, type Numeric } from '@/core/endpoints'
import type { PackageFields } from '@/features/counselling/publishing/api'

export const OfferKind = { service: 1, course: 2, package: 3, note: 4, reading: 5 } as const
export const ReviewState = { passed: 1, notReviewed: 2, rejected: 3, waiting: 4 } as const
export const ShelfState = { deleted: 0, on: 1, off: 2 } as const

/** Something that a counsellor has published. The package and reading forms take it as it is. */
export interface ReleaseRecord extends Omit<PackageFields, 'id'> {
  id: Numeric
  /** An `OfferKind`. */
  is_type: Numeric
  /** A `ReviewState`. */
  status?: Numeric
  /** A `ShelfState`. */
  is_self?: Numeric
  /** The discount in words. */
  typech?: string
  /** What the discount leaves to pay, in CNY. */
  price_now?: Numeric
  /** Of a service: its categories. Their names also stand in `class_id`. */
  class?: { title: string }[]
  cover_thumb?: string
  head_img?: string
  created_time?: string
  /** Of a service: 1 online, 2 in person. Of a course: its kind. */
  type?: Numeric
}

/** The member's own; `type` is an `OfferKind`, or 0 for all. */
export const ownOffers = main<
  { type: Numeric; page: number; num: number },
  { response_data: { lists: ReleaseRecord[]; count: Numeric } }
>('/Mysend/my_send_list')

export const ShelfStep = { takeOff: 1, putOn: 2, delete: 99 } as const

/** The offer's kind goes as `mode`; from a list of all kinds as `status`, with `mode` 0. */
export const changeShelf = main<{ mode: Numeric; status?: Numeric; types: number; object_id: Numeric }>(
  '/Mysend/my_send_status',
  { once: true },
)

/** In CNY: what a service costs whoever comes through a link that its counsellor has shared with it. */
export const setSharePrice = main<{ id: Numeric; share_price: string }>('/Subscribe/setSharePrice')
