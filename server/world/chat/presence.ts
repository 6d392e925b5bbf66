/** Who has which chat open. */
import type { Numeric } from '@/core/endpoints'
import { presenceKey, toMember } from '@/features/kit/sending/targets'
import { accountOf, isOnline } from '../../messaging/accounts'
import { refreshScreensOf } from '../../messaging/pushes'
import { areApart } from '../account/blocks'
import { state } from '../state'

/** Two members between whom a block stands look offline to each other. */
export const isSeenOnline = (by: Numeric, userId: string) => isOnline(userId) && !areApart(by, userId)

/** The tabs that show a chat, by "member chat". Some may be closed: a tab doesn't report that. */
const showing = state(() => new Map<string, Set<string>>())

const tabsOf = (userId: Numeric, position: string) => {
  const key = `${userId} ${position}`
  if (!showing().has(key)) showing().set(key, new Set())
  return showing().get(key)!
}

export const enter = (userId: Numeric, position: string, tab: string) => void tabsOf(userId, position).add(tab)
export const leave = (userId: Numeric, position: string, tab: string) => void tabsOf(userId, position).delete(tab)

/** A tab that has a new line says anew which chat it shows: without one, its word of having left a chat may be lost. */
export const forgetTab = (userId: string, tab: string) =>
  showing().forEach((tabs, key) => key.startsWith(`${userId} `) && tabs.delete(tab))

export const isPresent = (userId: Numeric, position: string) =>
  [...accountOf(String(userId)).lines].some(({ tab = '' }) => tabsOf(userId, position).has(tab))

/** A member has come online or gone: whoever has the chat with them open sees it. */
export function tellWatchers(userId: string) {
  for (const key of showing().keys()) {
    const [watcher = '', position = ''] = key.split(' ')
    if (watcher !== userId && position === presenceKey(watcher, toMember(userId)) && isPresent(watcher, position))
      refreshScreensOf(watcher)
  }
}
