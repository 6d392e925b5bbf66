/** Paid minutes pass by one clock, the server's, and only while both parties are there. */
import { type Consultation, isUsable, useUp } from '../counselling/consultations'
import { isInService, needOf, talkOn } from '../counselling/needs'
import type { Member } from '../account/members'
import { daysAgo, state } from '../state'
import { orderFor } from './rooms'

/** What two members talk on: a consultation order, or a need in service. */
export interface PaidTalk {
  client: number
  counsellor: number
  /** Seconds. */
  left(): number
  spend(seconds: number): void
  order?: Consultation
}

/** As `orderFor`, for needs too. */
export function paidTalk(member: Member, sn: string): PaidTalk | undefined {
  const need = needOf(member, sn)
  if (need)
    return {
      client: need.member,
      counsellor: need.detail.counsellorId,
      left: () => (isInService(need) ? need.detail.secondsLeft : 0),
      spend: seconds => talkOn(need, seconds),
    }
  const order = orderFor(member, sn)
  return (
    order && {
      client: order.clientId,
      counsellor: order.counsellorId,
      left: () => (isUsable(order) ? order.secondsLeft : 0),
      spend: seconds => void useUp(order, seconds),
      order,
    }
  )
}

/** By the two parties, in ms. */
const spentUntil = state(() => new Map<string, number>())

/**
 * Both ends report the seconds of one talk, from each of their windows, again and again: spends what is new of them.
 * `together`: the last moment at which both were there, in ms.
 */
export function spend(talk: PaidTalk, reported: number, together: number) {
  // They talk from the first moment on: who has met in the last second of a booked hour has more than that hour.
  if (talk.order && talk.left() && Date.now() - together < 1000) talk.order.usedAt = daysAgo(0)
  const pair = `${talk.client} ${talk.counsellor}`
  const from = Math.max(spentUntil().get(pair) ?? 0, together - reported * 1000)
  const seconds = Math.round((together - from) / 1000)
  if (!(seconds > 0)) return
  spentUntil().set(pair, from + seconds * 1000)
  talk.spend(seconds)
}
