/**
 * How long a paid consultation lasts, by its kind. The lists, the chat and the room ask here what is usable, and
 * `consultationSteps.ts` ends what nobody else has ended. docs/servers.md says the same in words.
 */
import { OrderRefundState as Refund, OrderUseState as Use } from '@/features/orders/records/codes'
import { DAY, daysAgo, endOfDay } from '../state'
import { type Booking, endOf, ServicePlace, startOf } from './calendar'
import type { Consultation } from './consultations'

interface Lifetime {
  /** Days from its payment, the last one included. A booking has its hour instead, and a privilege its months. */
  days?: number
  /** Seconds for a counsellor who accepts by hand. A booking is accepted before its hour or not at all. */
  toAccept?: number
  /** What becomes of it where nobody has used it by then. */
  unused: 'refunded' | 'finished'
}

export const LIFETIMES = {
  linkMic: { days: 30, unused: 'refunded' },
  instant: { days: 30, toAccept: 1800, unused: 'refunded' },
  /** Of cards and the like, answered in a group. */
  reading: { days: 30, unused: 'refunded' },
  package: { days: 365, unused: 'refunded' },
  /** The price is for the counsellor's company in those months, whether or not the two talk. */
  privilege: { unused: 'finished' },
  /** Counted from the day on which a counsellor accepts it. */
  need: { days: 30, unused: 'refunded' },
  /** If only the client stays away, it is finished instead: the counsellor has kept the hour free. */
  booked: { toAccept: DAY, unused: 'refunded' },
  /** Nobody measures whether two meet in a studio. A client who stood before a closed door asks for an after-sale. */
  inPerson: { toAccept: DAY, unused: 'finished' },
} satisfies Record<string, Lifetime>

/** What a package is sold with. */
export const PACKAGE_TERM = `有效期${LIFETIMES.package.days}天`

/** After so many seconds a paid order that has no counsellor is refunded: one in the pool, and a need. */
export const TO_FIND = { pool: 3 * DAY, need: 7 * DAY }

type Kind = Pick<Consultation, 'serviceId' | 'packageId' | 'place' | 'booking' | 'withPrivilege'>

export function lifetimeOf({ serviceId, packageId, place, booking, withPrivilege }: Kind): Lifetime {
  if (withPrivilege) return LIFETIMES.privilege
  if (packageId) return LIFETIMES.package
  if (!serviceId) return LIFETIMES.linkMic
  if (!booking) return LIFETIMES.instant
  return LIFETIMES[place === ServicePlace.offline ? 'inPerson' : 'booked']
}

/** For so long a talk whose time has run out may still be renewed. */
const RENEWABLE_SECONDS = 600

/** Unix seconds. An hour that has begun already can only be accepted at once. */
export function acceptanceEnds(kind: Kind, from: number) {
  const { toAccept = 0 } = lifetimeOf(kind)
  if (!kind.booking) return from + toAccept
  const start = startOf(kind.booking)
  return start > from ? Math.min(from + toAccept, start) : Math.min(from + LIFETIMES.instant.toAccept, endOf(kind.booking))
}

export const validityEnds = (kind: Kind, paidAt: number) => endOfDay(paidAt + (lifetimeOf(kind).days ?? 0) * DAY)

/** Who has met late in a booked hour has the rest of that day for the minutes that are left. */
const hourEnds = (booking: Booking, hasDay: boolean) => (hasDay ? endOfDay(endOf(booking) - 1) : endOf(booking))

/** Unix seconds. */
export function usableUntil({ booking, validUntil, use, usedAt, place, resumedUntil }: Consultation) {
  const hasDay = use !== Use.unused || !!usedAt || place === ServicePlace.offline
  return Math.max(booking ? hourEnds(booking, hasDay) : validUntil, resumedUntil)
}

/** Whether the two talk, or have done so until a moment ago. */
export const isRunning = ({ usedAt }: Consultation) => usedAt + RENEWABLE_SECONDS >= daysAgo(0)

const EARLY_SECONDS = 900
/** For so long a client has to wait for the counsellor of a booked hour. */
export const MINUTES_AWAITED = 10

/** Unix seconds: from a little before a booked hour on, being there counts as coming to it. */
export const comesFrom = ({ booking }: Consultation) => (booking ? startOf(booking) - EARLY_SECONDS : Infinity)
export const mayCome = (order: Consultation) => comesFrom(order) <= daysAgo(0) && usableUntil(order) >= daysAgo(0)

/** By when the counsellor has to come. An hour can be bought while it runs: nobody has to come before that. */
export const awaitedUntil = ({ acceptedAt }: Consultation, booking: Booking) =>
  Math.min(Math.max(startOf(booking), acceptedAt) + MINUTES_AWAITED * 60, endOf(booking))

/** Whether the counsellor hasn't come in time. Coming later changes nothing: the client may have been asked whether to leave. */
export function isStoodUp(order: Consultation, booking: Booking) {
  const latest = awaitedUntil(order, booking)
  return latest <= daysAgo(0) && (order.came.get(order.counsellorId) ?? Infinity) >= latest
}

/** Nobody measures a visit: it is over with its hour. */
export const isVisited = ({ booking, place }: Consultation) =>
  !!booking && place === ServicePlace.offline && endOf(booking) <= daysAgo(0)

/** From 0 to 1. Of a privilege it is the part of its days that is left, however much the two have talked. */
export function unusedPart(order: Consultation) {
  const { withPrivilege, paidAt, validUntil, seconds, secondsLeft } = order
  if (withPrivilege) return (Math.max(0, Math.ceil((validUntil - daysAgo(0)) / DAY)) * DAY) / (validUntil - paidAt)
  return isVisited(order) ? 0 : secondsLeft / seconds
}

export const isUsedUp = ({ secondsLeft, usedAt }: Pick<Consultation, 'secondsLeft' | 'usedAt'>) =>
  !secondsLeft && !!usedAt && usedAt + RENEWABLE_SECONDS < daysAgo(0)

/** Whether its money goes back if it stays unused. Not for a visit: nobody measures what takes place in a studio. */
export const comesBack = (order: Consultation) =>
  order.use === Use.unused &&
  order.refund !== Refund.underReview &&
  order.place === ServicePlace.online &&
  lifetimeOf(order).unused === 'refunded'

/** What time has made of a paid one; nothing while it may still be used or renewed. */
export function endedBy(order: Consultation) {
  // A privilege is company for its months, also when all its minutes are talked.
  const isTalked = isUsedUp(order) && !order.withPrivilege
  if (!isTalked && usableUntil(order) >= daysAgo(0)) return undefined
  const missed = !!order.booking && !isStoodUp(order, order.booking) && !order.came.has(order.clientId)
  return order.use !== Use.unused || missed ? 'finished' : lifetimeOf(order).unused
}
