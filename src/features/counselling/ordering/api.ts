import { main, type Numeric } from '@/core/endpoints'
import type { CheckoutItem } from '@/features/money/checkout/purchase'
import { ORDER_PAY } from '@/features/money/payment/api'

export const OfferKind = { service: 5, package: 6 } as const

/** A service or a package, as the order cards and the checkout popup read it. */
export interface OfferCard extends CheckoutItem {
  /** An `OfferKind`. */
  type_id?: Numeric
  tagarr?: { tag_name?: string }[]
}

export interface OfferedCourse {
  id?: Numeric
  project_type?: Numeric
  images?: string[]
  title?: string
  price?: Numeric
}

/** What an order came through. */
export interface Provenance {
  store_id?: Numeric
  /** The chosen coupon. */
  bargain_id?: Numeric
  small_shop_id?: Numeric
  /** Who shared the link, or who offered it in a room. */
  from_id?: Numeric
  sale_id?: Numeric
  zone?: Numeric
  is_share?: Numeric
  qingan_id?: Numeric
  listener_id?: Numeric
  article_id?: Numeric
  /** 2 from a live room's cart, 0 from a consultation room. */
  is_live?: number
  is_seckill?: Numeric
  /** 2: at the relatives' price. */
  caper_id?: 2
}

export interface SlotsOrdered {
  subscribe_id?: Numeric
  advisory_type: Numeric
  num: number
  ready_second: number
  str_date: string
  /** The slots, joined by commas. */
  detail: string
}

/** `price` is what is due, in fen; with `isprice` 1 nothing is. */
export type PlacedOrder = { response_data: { sn: string; price?: Numeric; isprice?: Numeric } }

export const { counselling: SERVICE_PAY, package: PACKAGE_PAY } = ORDER_PAY

/** Orders a booking where slots are given, else an instant consultation of `ready_second` seconds. With `medical` it is free. */
export const orderService = main<
  Partial<SlotsOrdered> & Provenance & { on_type?: Numeric; remarks?: number; medical?: Numeric },
  PlacedOrder
>('/Subscribe/create_order', { once: 'untilHeard' })

export const orderPackage = main<{ package_id?: Numeric; num: number } & Provenance, PlacedOrder>('/Package/create_order', {
  once: 'untilHeard',
})

export const Reminder = { booked: 1, callNow: 2, awaitsAcceptance: 3 } as const

/** Tells the counsellor of a paid order; `msg` is what to show the client. */
export const orderRemind = main<{ type: number; sn: Numeric }, { data: { sn: string; to_member_id: Numeric; phonenox: string } }>(
  '/Subscribe/orderRemind',
)

/** `CallPushRequest`: announces a paid call to who will be called. `id` 23: a client calls; 25: a counsellor does. */
export const callPush = main<{ member_id: Numeric; id: 23 | 25 }>('/Admin/getabc')
