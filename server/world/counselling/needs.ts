/** Paid calls for help. Each is the detail of its order, and has that order's id. */
import type { ReferralMessage } from '@/features/counselling/needForm/api'
import { DemandState } from '@/features/counselling/needs/api'
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import { beforeAnswering } from '../../frame'
import { isOnline } from '../../messaging/accounts'
import { classOfConcern, concernTitle, type Counsellor, counsellors, countService, refreshHalls } from './counsellors'
import { isUsedUp, LIFETIMES, TO_FIND } from './lifetimes'
import { hasBlocked, hasBlockedForGood } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import { changed, everPaidOrdersOf, type Order, type OrderKind, paySeller, refund, refundPart } from '../orders/orders'
import { DAY, daysAgo, endOfDay } from '../state'

/** Moments are in Unix seconds; an id or a moment that doesn't apply is 0. */
export interface Need {
  /** A `DemandState`. */
  state: number
  counsellorId: number
  moods: string[]
  topicIds: number[]
  content: string
  grade: number
  seconds: number
  secondsLeft: number
  /** When its matching began last. */
  matchingSince: number
  claimedAt: number
  /** When some of its time was last spent. */
  usedAt: number
  /** The counsellors to whom its client's app offers it. */
  offeredTo?: number[]
}
export type NeedOrder = Order<Need>

export const TASK_CENTRE = '/pages/Questionnaire/TaskCenter/TaskCenter'
export const OWN_NEEDS = `${TASK_CENTRE}?is_type=0`
const MATCHING_SECONDS = DAY
const MOST_RECOMMENDED = 4

export const newNeed = (wish: Pick<Need, 'moods' | 'topicIds' | 'content' | 'grade' | 'seconds'>): Need => ({
  ...wish,
  state: DemandState.waiting,
  counsellorId: 0,
  secondsLeft: wish.seconds,
  matchingSince: 0,
  claimedAt: 0,
  usedAt: 0,
})

/** As notices call it. Its client may name no mood, but names what it is about. */
export const needTitle = ({ moods, topicIds }: Need) => (moods.length ? moods : topicIds.map(concernTitle)).join('、')

export const publishing: OrderKind<Need> = {
  isOwed: ({ detail: { state } }) => state !== DemandState.completed && state !== DemandState.refunded,
  paid({ detail }) {
    detail.matchingSince = daysAgo(0)
    refreshHalls()
  },
  refunded({ detail }) {
    detail.state = DemandState.refunded
    refreshHalls()
  },
  concerns: ({ detail }) => [
    { member: detail.counsellorId, page: `${TASK_CENTRE}?is_type=1`, did: `的需求“${needTitle(detail)}”` },
  ],
  page: () => OWN_NEEDS,
}

export const needs = () => everPaidOrdersOf(publishing)

export const needById = (id: unknown) => needs().find(need => same(need.id, id))
export const needsPublishedBy = (client: Member) => needs().filter(need => need.member === client.id)
export const needsClaimedBy = (counsellor: Member) => needs().filter(need => need.detail.counsellorId === counsellor.id)
/** Only its client finds it. */
export const ownNeed = (client: Member, id: unknown) => needsPublishedBy(client).find(need => same(need.id, id))
/** Only its two parties find it. */
export const needOf = (member: Member, sn: string) =>
  needs().find(need => need.sn === sn && [need.member, need.detail.counsellorId].includes(member.id))

/** With time left to talk, whichever of the two asks. */
export const needsInServiceBetween = (member: Member, peerId: unknown) =>
  needs().filter(
    need =>
      isInService(need) && need.detail.secondsLeft > 0 && needOf(member, need.sn) && same(otherPartyOf(need, member), peerId),
  )

export const otherPartyOf = (need: NeedOrder, member: Member) =>
  member.id === need.member ? need.detail.counsellorId : need.member

export const isWaiting = ({ detail }: NeedOrder) => detail.state === DemandState.waiting
export const isInService = ({ detail }: NeedOrder) => detail.state === DemandState.inService
export const matchingEnd = ({ detail }: NeedOrder) => detail.matchingSince + MATCHING_SECONDS
export const isOverdue = (need: NeedOrder) => isWaiting(need) && matchingEnd(need) < daysAgo(0)

/** Its client has paid for a counsellor of this grade, or a higher one. */
export const isGradedFor = (counsellor: Counsellor, { detail }: NeedOrder) => counsellor.grade >= detail.grade

/** What its client is told while it waits. */
export const waitingWords = (need: NeedOrder) =>
  counsellors().some(one => one.id !== need.member && isGradedFor(one, need) && isOnline(one.id))
    ? '已通知咨询师，有人接单会马上告诉您'
    : '现在没有咨询师在线，有人接单会马上告诉您。您可以随时结束匹配，费用全额退回。'

/** Counsellors who are online come first, then those whose field it is. */
function counsellorsFor(need: NeedOrder) {
  const { member, detail } = need
  const fits = ({ id, classId }: Counsellor) =>
    (isOnline(id) ? 2 : 0) + Number(detail.topicIds.map(classOfConcern).includes(classId))
  return counsellors()
    .filter(one => one.id !== member && isGradedFor(one, need) && fits(one))
    .sort((a, b) => fits(b) - fits(a))
    .slice(0, MOST_RECOMMENDED)
    .map(({ id }) => id)
}

/** What its client's app is to send to the counsellors who suit it. */
export function referralsOf(need: NeedOrder): ReferralMessage[] {
  const { content, grade } = need.detail
  if (!isWaiting(need)) return []
  return (need.detail.offeredTo ??= counsellorsFor(need)).map(id => ({
    RecommendedIM: 2,
    member_id: id,
    id: need.id,
    gradetype: grade,
    title: needTitle(need.detail),
    content,
    order_price: need.fen,
    head_img: memberById(need.member)!.head_img,
  }))
}

/** A referral opens a dialog in the system's name, with a price: only the client sends it, and only as it was given. */
export function isForgedReferral(from: string, to: string, data: string) {
  const sent = readJson<ReferralMessage>(data)
  if (!same(sent?.RecommendedIM, 2)) return false
  const need = needById(sent!.id)
  return (
    !need ||
    !same(need.member, from) ||
    !referralsOf(need).some(given => same(given.member_id, to) && JSON.stringify(given) === data)
  )
}

/** In fen. */
export const thankMoneyOf = ({ joined = [] }: NeedOrder) => joined.reduce((sum, { fen }) => sum + fen, 0)

/** A call has used some of its time. */
export function talkOn(need: NeedOrder, seconds: number) {
  if (!isInService(need) || seconds <= 0) return
  const secondsLeft = Math.max(0, need.detail.secondsLeft - Math.floor(seconds))
  Object.assign(need.detail, { secondsLeft, usedAt: daysAgo(0) })
}

export function finishNeed(need: NeedOrder, why = '') {
  need.detail.state = DemandState.completed
  countService(need.detail.counsellorId, need.detail.seconds)
  paySeller(need, memberById(need.detail.counsellorId)!, { title: '需求收益', fen: need.fen + thankMoneyOf(need) })
  const title = needTitle(need.detail)
  changed(need, { buyer: `${why}您的需求“${title}”已完成，可以去评价了。`, others: `需求“${title}”已完成，收益已到账。` })
}

function giveBack(need: NeedOrder, reason: string) {
  refund(need)
  changed(need, { buyer: `需求“${needTitle(need.detail)}”${reason}，费用已原路退回。` })
}

/** The part that ending it gives back: all if unused; else nothing, or what is left if the counsellor has blocked the client. */
export function partBack({ member, detail: { usedAt, counsellorId, secondsLeft, seconds } }: NeedOrder) {
  if (!usedAt) return 1
  return hasBlocked(counsellorId, member) ? secondsLeft / seconds : 0
}

export function endNeed(need: NeedOrder) {
  const part = partBack(need)
  if (part === 1) return giveBack(need, '未能进行')
  if (!part) return finishNeed(need)
  refundPart(need, part)
  const { seconds, secondsLeft } = need.detail
  Object.assign(need.detail, { seconds: seconds - secondsLeft, secondsLeft: 0 })
  finishNeed(need, '咨询师无法继续为您服务，未使用部分的费用已原路退回。')
}

/** Time ends a need as it ends a consultation. */
beforeAnswering(() => {
  for (const need of needs()) {
    const { matchingSince, claimedAt, counsellorId } = need.detail
    if (isWaiting(need) && matchingSince + TO_FIND.need < daysAgo(0)) giveBack(need, '暂时没有咨询师领取')
    const isOver = endOfDay(claimedAt + LIFETIMES.need.days * DAY) < daysAgo(0)
    if (isInService(need) && (isOver || isUsedUp(need.detail) || hasBlockedForGood(counsellorId, need.member))) endNeed(need)
  }
})
