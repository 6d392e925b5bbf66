import { PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { endLogin } from '@/platform/login'
import { openPages } from '@/platform/stack'
import { getTokenStorage, hasToken } from '@/platform/storage'
import { origins, type Outcome, UNREADABLE } from './endpoints'
import { logout, NotLoggedIn } from './session'

const NOT_LOGGED_IN = [113602, 113004, 113000]
const LOGIN_ENDS = 113603
const APP_CLOSES = 115000

/** Whether an answer is a success, without a toast: `code` 1; on the REST road and for `uncoded` endpoints, no `error_code`. */
export function isOk(answer: Outcome) {
  const { road, uncoded } = origins.get(answer) ?? {}
  if (road !== 'rest' && !(uncoded && answer.code == null)) return same(answer.code, 1)
  return same(answer.error_code ?? 0, 0) && !answer.error_msg && !same(answer.code, -9)
}

export const saysLoggedOut = (answer: Outcome) =>
  same(answer.code, -1) || NOT_LOGGED_IN.some(code => same(answer.error_code, code))

/** The server's words for a refusal. */
export const reasonOf = (answer: Outcome) => answer.error_msg || answer.msg || UNREADABLE

/** False when the member has signed in anew since the request left. */
const isAboutThisLogin = (answer: Outcome) => (origins.get(answer)?.token ?? getTokenStorage()) === getTokenStorage()

export interface Judging {
  /** Instead of dropping the expired token and asking for a sign-in. */
  loggedOut?: (answer: Outcome) => unknown
  /** Instead of the toast with the server's words. */
  refused?: (reason: string) => unknown
}

/** For an answer that says "not logged in": drops the token that has expired, then asks for a sign-in. */
export function signInAgain(answer: Outcome, ask: () => unknown = NotLoggedIn) {
  if (hasToken() && isAboutThisLogin(answer)) endLogin({ expired: true })
  ask()
}

/** The one judge of answers: true, or the person has been told. */
export function succeeded(answer: Outcome, { loggedOut, refused = toast }: Judging = {}) {
  if (isOk(answer)) {
    for (const page of openPages()) page.typed.accepted(origins.get(answer)?.sent)
    return true
  }
  if (saysLoggedOut(answer)) {
    if (loggedOut) loggedOut(answer)
    else signInAgain(answer)
    return false
  }
  refused(reasonOf(answer))
  if (same(answer.error_code, LOGIN_ENDS) && isAboutThisLogin(answer)) logout()
  if (same(answer.error_code, APP_CLOSES)) setTimeout(device.exit, 1500)
  return false
}

/** For what a screen loads on the side: no toast and no sign-in. */
export const SILENT: Judging = { loggedOut() {}, refused() {} }

/** For requests that nobody waits for: without a connection it gives `undefined` and says nothing. */
export async function quietly<T>(work: Promise<T>) {
  try {
    return await work
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
  }
}

/** A payload that should be a list; servers send null, "" or a record for an empty one. */
export const listOf = <Row>(payload: readonly Row[] | null | undefined): Row[] =>
  Array.isArray(payload) ? (payload as Row[]) : []
