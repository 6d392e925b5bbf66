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

/** An app says on which order its member talks now. One that is over takes no other's place. */
export function talksOn(talk: PaidTalk, areTogether: () => boolean) {
  // Who calls about a visit, or an hour to come, has not had it.
  const isDue = !talk.order || (talk.order.place === ServicePlace.online && hasBegun(talk.order))
  if (!isDue || !talk.left() || !areTogether()) return
  // They talk from the first moment on: who has met in the last second of a booked hour has more than that hour.
  if (talk.order) talk.order.usedAt = daysAgo(0)
  const two = [talk.client, talk.counsellor].sort().join(' ')
  const { countedUntil = Date.now() } = meetings().get(two) ?? {}
  meetings().set(two, { talk, lasts: areTogether, countedUntil })
}

/** In a call, or in the order's room. */
export const speaksOn = (talk: PaidTalk) => talksOn(talk, () => areTalking(talk.client, talk.counsellor, talk.order?.roomId))

/** What an app says by itself about a call is no word. */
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

/** As in the room of the hour before, which isn't over yet. */
const areInOneRoom = (...two: [number, number]) =>
  consultations().some(order =>
    two.every(id => [order.clientId, order.counsellorId].includes(id) && presentIn(order).includes(String(id))),
  )

/** Who only parts from an hour has not come to the next one. */
const areParting = ({ booking, clientId, counsellorId }: Consultation) =>
  startOf(booking!) + 60 > daysAgo(0) &&
  consultations().some(
    one =>
      one.clientId === clientId && one.counsellorId === counsellorId && one.booking && endOf(one.booking) === startOf(booking!),
  )

/** In the order's room, with the other in any, or writing to them: who only has the chat open may be looking for the room. */
const isThere = (order: Consultation, me: number, other: number) =>
  presentIn(order).includes(String(me)) ||
  (!areParting(order) &&
    ((hasBegun(order) && areInOneRoom(me, other)) ||
      isCalling(me, other) ||
      (isPresent(me, presenceKey(me, toMember(other))) && hasWritten(me, other, comesFrom(order)))))

/** Each question and each word on a socket comes here first: who is together now has been so since the last one. */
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
