/** From the checkout popup's answer to an order request, or to the page on which its time is picked. */
import type { Numeric } from '@/core/endpoints'
import { BY_SLOT } from '@/features/money/checkout/kinds'
import type { CheckoutChoice } from '@/features/money/checkout/purchase'
import { same } from '@/platform/basics'
import type { Arguments, Route } from '@/platform/pageTable'
import type { OfferCard, Provenance } from './api'

/** How the member came to the page that orders, as its query tells it. */
export interface Origin extends Omit<Provenance, 'bargain_id' | 'article_id' | 'caper_id'> {
  article_details_id?: Numeric
  /** 1: in the relatives programme. */
  relatives?: Numeric
  /** 999: the free service for medical staff. */
  type_y?: Numeric
}

export const FREE_SERVICE = 999
export const SLOT_PAGE = '/pages/counsel/onlineCounsel/selectCounselTime-new'
export const BOOKING_FORM = '/pages/counsel/releaseCounsel/time'

/** One pass down the road: what was chosen, with which coupon and store. */
export interface Pass {
  item: OfferCard
  choice: CheckoutChoice
  origin: Origin
  store_id: Numeric
  bargain_id: Numeric
}

type To<R extends Route> = [route: R, query: Arguments<R>]

interface Road {
  /** The minutes that count as one in an order's `num`. */
  unit(item: OfferCard): number
  /** Milliseconds to read "支付成功"; without them the road ends with the payment. */
  endingAfter?: number
  provenance(origin: Origin): Provenance
  booking(pass: Pass): To<typeof SLOT_PAGE> | To<typeof BOOKING_FORM>
}

export const ownUnit = (item: OfferCard) => Number(item.ready_second) || 60
const scaleUnit = (item: OfferCard) => (same(item.hover_type, 2) ? 25 : 60)

export const modeOf = (item: OfferCard) => (same(item.type, 2) ? 2 : 1)
export const unitsOf = ({ item, choice }: Pass, unit: Road['unit']) => Math.floor((choice.num ?? 0) / unit(item))

/** Whether the service is free for medical staff alone. What is free for everybody is ordered as usual. */
const isForMedicalStaff = ({ item, origin }: Pass) => same(origin.type_y, FREE_SERVICE) && Number(item.price) > 0

/** The service that is free for medical staff is always booked, whatever was chosen. */
export const needsTime = (pass: Pass) => pass.choice.type === BY_SLOT || pass.choice.zixun_type !== 1 || isForMedicalStaff(pass)

function termsOf({ item, origin: { from_id }, store_id, bargain_id }: Pass) {
  return { member_id: item.member_id, subscribe_id: item.id, store_id, bargain_id, from_id }
}

/** As many slots as units were chosen. */
const slotsOf = (pass: Pass) => unitsOf(pass, ownUnit) || null

const onTheForm: Road['booking'] = pass => [
  BOOKING_FORM,
  { ...termsOf(pass), zixun_type: modeOf(pass.item), numge: slotsOf(pass) },
]

/** The slot page, which gets the way by which the member came and sends it with the order. */
const onTheGrid: Road['booking'] = pass => {
  const { type_y: _, ...way } = pass.origin
  const free = pass.choice.type !== BY_SLOT && isForMedicalStaff(pass)
  const what = free ? { type_type: FREE_SERVICE } : { numss: slotsOf(pass) }
  return [SLOT_PAGE, { ...way, ...termsOf(pass), type: modeOf(pass.item), ...what }]
}

const sharer: Road['provenance'] = ({ from_id }) => ({ from_id })

const opened: Road['provenance'] = origin => ({
  small_shop_id: origin.small_shop_id ?? 0,
  from_id: origin.from_id ?? '',
  zone: origin.zone ?? 0,
  listener_id: origin.listener_id ?? 0,
  article_id: origin.article_details_id ?? 0,
})

const roads = {
  detail: {
    unit: ownUnit,
    endingAfter: 1200,
    booking: onTheGrid,
    provenance: origin => ({
      ...opened(origin),
      is_share: origin.is_share ?? 0,
      qingan_id: origin.qingan_id ?? 0,
      caper_id: same(origin.relatives, 1) ? 2 : undefined,
    }),
  },
  package: { unit: ownUnit, provenance: opened, booking: onTheForm },
  profile: { unit: scaleUnit, endingAfter: 800, provenance: sharer, booking: onTheForm },
  chat: { unit: ownUnit, provenance: sharer, booking: onTheForm },
} satisfies Record<string, Road>

export type RoadName = keyof typeof roads
export const roadOf = (name: RoadName): Road => roads[name]
