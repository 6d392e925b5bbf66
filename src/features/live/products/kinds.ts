/** The two kinds of live that one page sells: a class, which plays in a frame, and a show that an anchor has scheduled. */
import { isOk, quietly } from '@/core/answers'
import type { Numeric, Outcome } from '@/core/endpoints'
import { pushedLive, type ReservationRoad } from '@/features/live/scheduled/reservations'
import { CheckoutKind } from '@/features/money/checkout/purchase'
import { same } from '@/platform/basics'
import { hasToken } from '@/platform/storage'
import {
  cancelClassReservation,
  guestState,
  liveClassDetail,
  type LiveDetail,
  type LiveInfo,
  orderClass,
  orderScheduledLive,
  reservationState,
  reserveClass,
  scheduledLiveDetail,
  setConsent,
} from './api'
import { freeTypeOf } from './states'

export interface LiveOnSale extends LiveInfo, Omit<LiveDetail, keyof LiveInfo> {
  canReserve?: boolean
}

interface Answered extends Outcome {
  live?: LiveOnSale
}

export interface LiveKind {
  load(id: Numeric): Promise<Answered>
  checkout: CheckoutKind
  order: typeof orderClass
  payapi: string
  reservations: ReservationRoad
  agree(live_id: Numeric, status: 1 | 2): Promise<Outcome>
}

async function isGuest({ hdv_id = '', id = '' }: LiveInfo) {
  const answer = await quietly(guestState({ hdv_id, live_id: id }))
  return same(answer?.response_data?.hasWhite, 1)
}

const liveClassKind: LiveKind = {
  async load(id) {
    const reserving = hasToken() ? quietly(reservationState({ live_id: id })) : undefined
    const answer = await liveClassDetail({ id })
    const info = answer.response_data?.live_info
    if (!isOk(answer) || !info) return answer
    const free_type = await freeTypeOf(info, () => isGuest(info))
    const { is_anniu, is_yy } = (await reserving)?.data ?? {}
    return Object.assign(answer, { live: { ...info, free_type, canReserve: same(is_anniu, 1), is_appointment: is_yy } })
  },
  checkout: CheckoutKind.live,
  order: orderClass,
  payapi: '/Live/live_pay',
  reservations: {
    reserve: ({ id }) => reserveClass({ live_id: id }),
    cancel: ({ id }) => cancelClassReservation({ live_id: id }),
  },
  agree: (live_id, status) => setConsent({ live_id, status, type: 1 }),
}

const scheduledKind: LiveKind = {
  async load(id) {
    const answer = await scheduledLiveDetail({ appointment_id: id })
    const { data } = answer
    if (!data) return answer
    // Once it has begun, no start is left to remind of.
    return Object.assign(answer, { live: { ...data, id, title: data.appointment_title, canReserve: Number(data.times) > 0 } })
  },
  checkout: CheckoutKind.liveClass,
  order: orderScheduledLive,
  payapi: '/Jlive/pay_live',
  reservations: pushedLive,
  agree: (live_id, status) => setConsent({ live_id, status, type: 2 }),
}

/** `istype` 4 in an address names a scheduled live. */
export const kindOf = (istype: string | undefined) => (same(istype, 4) ? scheduledKind : liveClassKind)
