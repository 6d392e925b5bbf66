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

/** By the two ids, in Unix seconds. */
const since = state(() => new Map<string, number>())

/** Neither follows the other any more, which lifting it doesn't bring back. */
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
 * The one question on every road on which a member reaches another, and of every list that shows one to the other. It holds
 * both ways: who has blocked somebody doesn't reach them either.
 */
export const areApart = (one: Numeric | undefined, other: Numeric | undefined) => hasBlocked(one, other) || hasBlocked(other, one)

/** The same about whoever asks for what is happening now. Nobody is hidden from the platform. */
export const isHidden = (id: Numeric | undefined) => !isSeeding() && areApart(actor()?.id, id)
export const isShown = (id: Numeric | undefined) => !isHidden(id)

/** Whoever earns by a member can call them, but not past a block. */
export const phoneOf = ({ id, mobile }: { id: number; mobile: string }) => (isShown(id) ? mobile : '')

/** In what stays past a block: a copy of an article, a tip. */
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

/** Why a page can't be shown. What somebody has made isn't gone for whoever has blocked them. */
export const goneFor = (viewer: { id: number } | undefined, gone: Refusal, ...makers: (number | undefined)[]) =>
  makers.some(maker => hasBlocked(viewer?.id, maker)) ? refuse(BLOCKED_BY_YOURSELF) : gone
