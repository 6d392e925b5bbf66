import type { Numeric } from '@/core/endpoints'
import { actor, type Refusal, refuse } from '../../frame'
import { daysAgo, isSeeding, state } from '../state'
import { setFollowing } from './follows'

const blocks = state(() => new Map([[1, new Set([6, 7])]]))

/** The ids of those whom a member has blocked. */
export function blockedBy(id: number) {
  if (!blocks().has(id)) blocks().set(id, new Set())
  return blocks().get(id)!
}

/** When each block began, by "blocker blocked"; Unix seconds. */
const since = state(() => new Map<string, number>())

/** Also ends following in both directions; lifting the block doesn't restore that. */
export function block(id: number, other: number) {
  blockedBy(id).add(other)
  for (const kind of ['member', 'shop'] as const) {
    setFollowing(id, other, false, kind)
    setFollowing(other, id, false, kind)
  }
  since().set(`${id} ${other}`, daysAgo(0))
}

export const hasBlocked = (one: unknown, other: unknown) => !!blocks().get(Number(one))?.has(Number(other))

/**
 * Whether a block stands between two members, whoever of them has set it. Everything through which one reaches the other asks
 * this, and so does every list that shows one to the other.
 */
export const areApart = (one: Numeric | undefined, other: Numeric | undefined) => hasBlocked(one, other) || hasBlocked(other, one)

/** Whether a block stands between a member and whoever makes the current request. The platform sees everybody. */
export const isHidden = (id: Numeric | undefined) => !isSeeding() && areApart(actor()?.id, id)
export const isShown = (id: Numeric | undefined) => !isHidden(id)

/** The number at which those who earn by a member can call them; empty where a block stands between the two. */
export const phoneOf = ({ id, mobile }: { id: number; mobile: string }) => (isShown(id) ? mobile : '')

/** For records that outlast a block, such as a tip or a copied article: they don't name somebody whom a block hides. */
export const nicknameOf = (member: { id: number; nickname: string } | undefined) =>
  isShown(member?.id) ? member?.nickname : '匿名用户'

/** A tap by mistake can be undone before it ends what the two have paid each other for. */
export const SECONDS_TO_UNBLOCK = 600
export const hasBlockedForGood = (one: number, other: number) =>
  hasBlocked(one, other) && (since().get(`${one} ${other}`) ?? 0) + SECONDS_TO_UNBLOCK < daysAgo(0)

export const REFUSED_BY_OTHER = '对方暂时不接受您的互动'
export const BLOCKED_BY_YOURSELF = '您已屏蔽对方，解除屏蔽后才能互动'
/** Why one member doesn't reach the other, in words for the first. */
export const whyApart = (one: Numeric, other: Numeric | undefined) =>
  hasBlocked(one, other) ? BLOCKED_BY_YOURSELF : hasBlocked(other, one) ? REFUSED_BY_OTHER : undefined

export function refusalTo(one: Numeric, other: Numeric | undefined) {
  const why = whyApart(one, other)
  return why ? refuse(why) : undefined
}

/** The refusal for a page that can't be shown: `gone`, or that the viewer has blocked one of its makers. */
export const goneFor = (viewer: { id: number } | undefined, gone: Refusal, ...makers: (number | undefined)[]) =>
  makers.some(maker => hasBlocked(viewer?.id, maker)) ? refuse(BLOCKED_BY_YOURSELF) : gone
