/** Who is there, and on which order they talk: by this alone paid minutes pass, and a booked hour is kept or missed. */
import { isAboutCall } from '@/features/kit/sending/signalTexts'
import { presenceKey, toMember } from '@/features/kit/sending/targets'
import { beforeTimeEnds } from '../../frame'
import { records } from '../../messaging/records'
import { isPresent } from '../chat/presence'
import { endOf, ServicePlace, startOf } from '../counselling/calendar'
import { type Consultation, consultations, isUsable, useUp } from '../counselling/consultations'
import { comesFrom, mayCome } from '../counselling/lifetimes'
import { isInService, needOf, talkOn } from '../counselling/needs'
import type { Member } from '../account/members'
import { daysAgo, state } from '../state'
import { areTalking, isCalling } from './meetings'
import { orderFor, presentIn } from './rooms'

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

interface Meeting {
  talk: PaidTalk
  lasts(): boolean
  /** In ms. */
  countedUntil: number
}
/** By the two who are together. */
const meetings = state(() => new Map<string, Meeting>())

export const hasBegun = ({ booking }: Consultation) => !booking || startOf(booking) <= daysAgo(0)

/** Notes on which order two members talk, as an app reports it. An order that is over doesn't replace the one they talk on. */
export function talksOn(talk: PaidTalk, areTogether: () => boolean) {
  // A call about a visit, or before a booked hour, uses up nothing of the order.
  const isDue = !talk.order || (talk.order.place === ServicePlace.online && hasBegun(talk.order))
  if (!isDue || !talk.left() || !areTogether()) return
  // An order is in use from the first moment on: two who meet in the last second of a booked hour can still talk after it.
  if (talk.order) talk.order.usedAt = daysAgo(0)
  const two = [talk.client, talk.counsellor].sort().join(' ')
  const { countedUntil = Date.now() } = meetings().get(two) ?? {}
  meetings().set(two, { talk, lasts: areTogether, countedUntil })
}

/** In a call, or in the order's room. */
export const speaksOn = (talk: PaidTalk) => talksOn(talk, () => areTalking(talk.client, talk.counsellor, talk.order?.roomId))

/** Messages that an app sends by itself about a call don't count. */
const hasWritten = (me: number, other: number, since: number) =>
  records().messages.some(
    ({ kind, from, to, time, content: { type, payload } }) =>
      kind === 'C2C' &&
      from === String(me) &&
      to === String(other) &&
      time >= since &&
      type !== 'TIMCustomElem' &&
      !(type === 'TIMTextElem' && isAboutCall(payload.text)),
  )

/** Whether the two are together in the room of any order, such as that of the hour before. */
const areInOneRoom = (...two: [number, number]) =>
  consultations().some(order =>
    two.every(id => [order.clientId, order.counsellorId].includes(id) && presentIn(order).includes(String(id))),
  )

/** After another hour of the same two, they may only be saying goodbye: its own room apart, the next one's first minute is no proof. */
function countsFrom(order: Consultation) {
  const start = startOf(order.booking!)
  const follows = consultations().some(
    ({ clientId, counsellorId, booking, usedAt }) =>
      clientId === order.clientId && counsellorId === order.counsellorId && booking && endOf(booking) === start && usedAt,
  )
  return follows ? start + 60 : comesFrom(order)
}

/** Whether a member has come to a booked hour. Having the chat open isn't enough: they may be looking for the room. */
function isThere(order: Consultation, me: number, other: number) {
  if (presentIn(order).includes(String(me))) return true
  const since = countsFrom(order)
  if (since > daysAgo(0)) return false
  const writes =
    isPresent(me, presenceKey(me, toMember(other))) && hasWritten(me, other, Math.min(since, startOf(order.booking!)))
  // The room of the hour before closes by itself two minutes after its time is up, and that may have begun late.
  const stays = hasBegun(order) && since + 240 <= daysAgo(0) && areInOneRoom(me, other)
  return writes || isCalling(me, other) || stays
}

/** Runs before each request and each message on a socket: two who are still together have been so since the last run. */
beforeTimeEnds(() => {
  for (const [two, meeting] of meetings()) {
    const seconds = Math.floor((Date.now() - meeting.countedUntil) / 1000)
    meeting.countedUntil += seconds * 1000
    if (meeting.lasts()) meeting.talk.spend(seconds)
    else meetings().delete(two)
  }
  for (const order of consultations().filter(mayCome)) {
    const { came, clientId, counsellorId } = order
    for (const [me, other] of [
      [clientId, counsellorId],
      [counsellorId, clientId],
    ] as const)
      if (!came.has(me) && isThere(order, me, other)) came.set(me, daysAgo(0))
  }
})
