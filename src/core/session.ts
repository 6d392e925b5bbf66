import { toast } from '@/platform/feedback'
import { endLogin } from '@/platform/login'
import { pages } from '@/platform/pages'
import { type Arguments, LOGIN, type Route } from '@/platform/pageTable'
import { encrypt, givenIn, isTab, routeText } from '@/platform/routes'
import type { PageEntry } from '@/platform/stack'
import { hasToken, storage } from '@/platform/storage'
import type { Numeric } from './endpoints'
import type { UserInfo } from './member'
import { useInitdata } from './store'

/** The stored record of whoever is logged in. Reactive: a template or `computed` follows it. */
export function currentMember() {
  const record = storage.get<UserInfo | ''>('userInfo')
  return hasToken() && record && record.id ? record : undefined
}

export const setUserInfo = (record: UserInfo) => useInitdata().setUserInfo(record)

/** The pages that have led to the sign-in, each with its count of taps at that time. */
let ledToSignIn = new WeakMap<PageEntry, number>()

/** A new token never stands beside the record of the member before. */
export function setTokenStorage(token: string) {
  endLogin()
  ledToSignIn = new WeakMap()
  // 1: this phone is told when the member signs in on another.
  storage.set('ishasLogin', '1')
  storage.set('access_token', token)
}

export const logout = () => endLogin()

/** Who has shared a page, and what they invite to. */
function invitationOf({ query, invitation }: PageEntry['replaced'][number]) {
  const { from_member_id, share_id, from_id, from_user_id, uid, integral_tj_id, integral_id } = givenIn(query)
  const sharer = [from_member_id, share_id, from_id, from_user_id, uid].find(id => Number(id) > 0)
  return { from_member_id: sharer, integral_tj_id, integral_id, ...invitation }
}

/** The invitation that a registration reports: that of the newest shared page, even if another page has replaced it. */
function invitation() {
  const shared = pages
    .stack()
    .flatMap(page => [...page.replaced, page])
    .map(invitationOf)
    .findLast(one => one.from_member_id || one.integral_tj_id)
  return { ...shared, ...pages.stack().at(-1)?.invitation }
}

/**
 * Opens a page that leads back to the page on top, unless that is a tab, or waits for a member whose login has run out. `goback`
 * is the address of that page, by which it opens again if a reload has closed it.
 */
function openLeadingBack(route: Route, query?: object, note?: object) {
  const asker = pages.stack().at(-1)
  const leadsBack = asker && !isTab(asker.route) && !asker.keptFor
  const goback = leadsBack && routeText(asker.route, asker.query)
  return pages.open(route, { ...(leadsBack && { goback, ...invitation() }), ...query }, { note })
}

const REGISTRATION = '/pages/login/register'
export const openRegistration = (query?: object) => openLeadingBack(REGISTRATION, query)

/** The login page, or the sign-in that the page on top has itself. False where neither opens. */
export function openSignIn(query?: object, route: Route = LOGIN, note?: object) {
  const own = pages.stack().at(-1)?.signIn
  if (!own) return openLeadingBack(route, query, note)
  own()
  return true
}

/**
 * Says why, and opens the sign-in a moment later: once, however many requests were refused together. Whoever turns back from
 * there is asked again only after their next tap, or a page that asks whenever it shows could never be left. Whoever has gone to
 * another tab meanwhile isn't asked.
 */
export function askToSignIn(o: { text?: string; ms?: number; route?: Route; query?: object; note?: object } = {}) {
  const asker = pages.stack().at(-1)
  const atHand = !!asker?.signIn
  const { text = atHand ? '' : '未登录', ms = atHand ? 0 : 500, route, query, note } = o
  if (text) void toast(text)
  setTimeout(() => {
    const page = pages.stack().at(-1)
    const toOtherTab = page !== asker && isTab(page?.route ?? '') && isTab(asker?.route ?? '')
    if (!page || hasToken() || toOtherTab || page.route === (route ?? LOGIN) || ledToSignIn.get(page) === page.taps) return
    if (openSignIn(query, route, note)) ledToSignIn.set(page, page.taps)
  }, ms)
}

/** Does nothing while a token is stored. Kind 2 is an invitation: it leads to the registration. */
export function NotLoggedIn(kind?: number, from_member_id?: Numeric) {
  if (!hasToken()) askToSignIn(kind === 2 ? { route: REGISTRATION, query: { from_member_id } } : {})
}

/**
 * For a page that can't do without a login. It waits below the sign-in. `callbackUrl` is the JSON text of its `url` and its
 * arguments, by which it opens again if it has been closed.
 */
export function unloggedInCallback(callbackUrl: string) {
  if (!hasToken()) askToSignIn({ query: { callbackUrl } })
}

/** The member has signed in on another phone. What they were doing here waits for them. */
export function signedInElsewhere() {
  const text = '您的账号在其他设备登录'
  endLogin({ expired: true })
  // A toast is over before somebody comes back to the app.
  askToSignIn({ text, ms: 600, note: { why: text } })
}

/** Opens a page that only members see. Visitors sign in first, and are then led on to it without another tap. */
export function openAsMember<R extends Route>(route: R, query?: Arguments<R>, how: { text?: string; ms?: number } = {}) {
  if (hasToken()) return void pages.open(route as Route, query)
  askToSignIn({ ...how, query: { goback: 1, pages: encrypt(routeText(route, query)) } })
}

/** Before an action that needs a login: true, or the sign-in is on its way. */
export function signedIn() {
  NotLoggedIn()
  return hasToken()
}
