/** Who the messaging service knows, and the lines on which it reaches them. */
import type { Numeric } from '@/core/endpoints'
import { PlatformError } from '@/platform/basics'
import type { News } from '@/platform/im/protocol'
import { ImCode, type ImProfile, type OwnProfile } from '@/platform/im/types'
import { md5 } from '@/platform/md5'
import { type Line, refuse } from '../frame'
import { blockedBy } from '../world/account/blocks'
import { memberById } from '../world/account/members'
import { state } from '../world/state'

interface Account {
  profile: OwnProfile
  /** Of the latest login; empty before the first. */
  device: string
  /** The lines of the open tabs, one for each; `tab` is the id that the tab has given itself. */
  lines: Set<Line & { tab?: string }>
}

const accounts = state(() => new Map<string, Account>())

export function accountOf(userId: string) {
  if (!accounts().has(userId)) accounts().set(userId, { profile: {}, device: '', lines: new Set() })
  return accounts().get(userId)!
}

export function fail(code: number, message: string): never {
  throw new PlatformError(code, message)
}

export const invalid = (message: string) => fail(ImCode.invalid, message)

/** Runs `work` for an endpoint of the mirror: an error of the messaging service becomes the endpoint's refusal. */
export function refusing<T>(work: () => T) {
  try {
    return work()
  } catch (error) {
    if (error instanceof PlatformError) return refuse(error.message)
    throw error
  }
}

/** Those whose messages a user refuses. */
export const blockListOf = (userId: string) => [...blockedBy(Number(userId))].map(String)

/** It ends with the member's logins. A guest, who is no member, can be issued one too. */
export const signatureOf = (userId: string) => md5(`local messaging ${userId} ${memberById(userId)?.logins}`)

export const exists = (userId: string) => !!(memberById(userId) || accountOf(userId).device)
/** Members who have done the first-login guide have used the app before this start. */
export const hasSignedIn = (userId: string) => !!(memberById(userId)?.guided || accountOf(userId).device)
/** Whether a tab of the member is connected. It takes some seconds to notice a tab that has just opened or vanished. */
export const isOnline = (userId: Numeric) => accountOf(String(userId)).lines.size > 0

export function profileOf(userID: string): ImProfile {
  const { nick, avatar } = accountOf(userID).profile
  const member = memberById(userID)
  return { userID, nick: String(member?.nickname ?? nick ?? ''), avatar: String(member?.head_img ?? avatar ?? '') }
}

/** `news` is worked out only for somebody who listens. */
export function tell(userId: string, news: () => News) {
  if (!isOnline(userId)) return
  const text = JSON.stringify(news())
  accountOf(userId).lines.forEach(line => line.send(text))
}
