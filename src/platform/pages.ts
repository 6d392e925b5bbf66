import { getCurrentInstance, inject, onMounted, onScopeDispose, watch } from 'vue'
import { followStack, SPARE } from './address'
import { endsWithScope, type Off } from './basics'
import { device } from './device'
import { launch } from './launch'
import { overlays } from './overlays'
import { type ArgumentName, type Arguments, HOME, LAUNCH, pageTable, type Route } from './pageTable'
import { isRoute, isTab, readJson, readRoute } from './routes'
import { agrees } from './feedback'
import { type Hooks, type Motion, Page, type PageEntry, openPages, pageKey, type Screens, shell, stack, tabPages } from './stack'
import { toast } from './toast'

type Opening = Motion & { note?: object }
/** What follows the route in a call: the query may be left out where the route needs no arguments. */
type Given<R extends Route> =
  Record<never, never> extends Arguments<R> ? [query?: Arguments<R>, o?: Opening] : [query: Arguments<R>, o?: Opening]
const AT_ONCE: Motion = { anim: 'none' }

let address: ReturnType<typeof followStack> | undefined
const top = () => stack.at(-1)

function make(route: Route, query: object, opening: Opening) {
  if (!isTab(route)) return new Page(route, query, opening)
  if (!tabPages.has(route)) tabPages.set(route, new Page(route, query, AT_ONCE))
  return tabPages.get(route)!
}

const leavesApp = (route: Route) => isTab(route) || route === LAUNCH

function wantsBackKey() {
  const lone = stack.length === 1 && top()
  if (!lone) return false
  const mayAsk = lone.hooks.back.size > 0 || lone.unfinished.size > 0 || lone.typed.begun.value
  return overlays.length > 0 || mayAsk || (!leavesApp(lone.route) && !!address?.hasNothingBelow())
}

function writeAddress() {
  const lines = stack.map(page => ({ id: page.id, text: page.address }))
  address?.set(wantsBackKey() ? [...lines, { ...lines[0]!, id: SPARE }] : lines)
  // The table's title, not the page's own: that may name a person, and browsers keep it in their history.
  document.title = [top()?.style.title, 'Quarnivox'].filter(Boolean).join(' - ')
}

/** Every change of the stack goes through here: hide and show follow from what the top was and is. */
function change(next: Page[], leaving = AT_ONCE) {
  const moved = top() !== next.at(-1)
  if (moved) top()?.hide()
  shell.leaving = leaving
  stack.splice(0, stack.length, ...next)
  writeAddress()
  if (moved) top()?.cameToTop()
  return true
}

function startOver(page: Page) {
  address?.dropOlderEntries()
  return change([page])
}

function startsMedia({ route, query }: Pick<PageEntry, 'route' | 'query'>) {
  const mark = pageTable[route].startsMedia
  return typeof mark === 'function' ? mark(query) : !!mark
}

const LEADS_NOWHERE = '该内容暂时无法打开'
const TALKS_ALREADY = '您正在直播或通话中，退出后才能进入另一个'

function follow(target: string, o: Opening, pushed?: boolean) {
  const { path, query } = readRoute(target)
  const route = /^\.\.?\//.test(path) ? new URL(path, `app://pages${top()?.route ?? '/'}`).pathname : path
  if (!isRoute(route)) return false
  if (startsMedia({ route, query }) && (!pushed || stack.some(startsMedia))) return false
  if (!isTab(route)) return push(route, query, o)
  const words = stack.map(page => page.farewell).find(Boolean)
  if (!words) return pages.switchTab(route)
  void mayLeave(words).then(yes => yes && pages.switchTab(route))
  return true
}

/** Asked once: a second back key answers the question. */
const mayLeave = (words: string) => agrees({ text: words, ok: '离开' })

const push = (route: Route, query: object, o: Opening) =>
  !isTab(route) && isRoute(route) && change([...stack, make(route, query, o)])

/** Each gives false, and does nothing, for a route that the table lacks or that is of the wrong kind. */
export const pages = {
  /** For a tap: where nothing can be opened, a toast says so. */
  open<R extends Route>(route: R, ...[query, o = {}]: Given<R>) {
    const opened = push(route, query ?? {}, o)
    if (!opened) void toast(LEADS_NOWHERE)
    return opened
  },

  replace<R extends Route>(route: R, ...[query, o = {}]: Given<R>) {
    if (isTab(route) || !isRoute(route)) return false
    const page = make(route, query ?? {}, { ...AT_ONCE, ...o })
    const left = top()
    if (left) page.replaced = [...left.replaced, { query: left.query, invitation: left.invitation }]
    return change([...stack.slice(0, -1), page])
  },

  /** Closes every page, the tabs too. */
  relaunch(route: Route, query: object = {}) {
    if (!isRoute(route)) return false
    tabPages.clear()
    return startOver(make(route, query, AT_ONCE))
  },

  switchTab: (route: Route) => isTab(route) && isRoute(route) && startOver(make(route, {}, AT_ONCE)),

  /**
   * Ready-made text from a server, a message, a push or a code. "./" and "../" start from the top page.
   * Another member may have written it: only a push opens a page that starts media, and never over another such page.
   * A tap on a link that leads nowhere is told so, but not a link that nobody has tapped (`quiet`).
   */
  go(target: unknown, { pushed, quiet = pushed, ...o }: Opening & { pushed?: boolean; quiet?: boolean } = {}): boolean {
    const opened = typeof target === 'string' && follow(target, o, pushed)
    if (!opened && target && !quiet) void toast(pushed && stack.some(startsMedia) ? TALKS_ALREADY : LEADS_NOWHERE)
    return opened
  },

  back(delta = 1, o: Motion = {}) {
    if (stack.length > 1) change(stack.slice(0, Math.max(1, stack.length - delta)), { anim: top()?.motion.anim, ...o })
  },

  /** The last is the top. */
  stack: (): readonly PageEntry[] => stack,

  tabBadge(index: number, text: string | null) {
    shell.badges = { ...shell.badges, [index]: text }
  },

  tabBar(shown: boolean) {
    shell.tabBarShown = shown
  },
}

/** The topmost thing first: a question or sheet, then the page's newest handler that says true. */
function backHandled() {
  const question = overlays.at(-1)
  question?.answer(null)
  const page = top()?.aside.value ? undefined : top()
  return !!question || [...(page?.hooks.back ?? [])].reverse().some(hook => hook() === true) || asksFirst(page)
}

function asksFirst(page: Page | undefined) {
  const words = page?.farewell
  if (words) void mayLeave(words).then(yes => yes && top() === page && leaveTop())
  return !!words
}

function leaveLastPage() {
  if (address?.hasOlderEntries() || leavesApp(top()?.route ?? HOME)) address?.leave()
  else pages.switchTab(HOME)
}

function leaveTop() {
  if (stack.length > 1) pages.back()
  else leaveLastPage()
}

/** The phone's back key and a bar's arrow. */
export function backKey() {
  if (!backHandled()) leaveTop()
}

/** A reload, or the tab's end. The browser asks in its own words. It takes a call for leaving, too, though nothing is left. */
function beforeUnload(event: Event) {
  if (!device.handsOver && openPages().some(page => page.farewell)) event.preventDefault()
}

export function addScreens(screens: Screens) {
  shell.screens = { ...shell.screens, ...screens }
}

/**
 * Until the map of all pages has come, every route opens and fetches it: a slow or lost map makes no tap dead.
 * Gives the way to fetch the map before a page needs it.
 */
export function expectScreens(first: Screens, load: () => Promise<Screens>) {
  const fetchMap = async () => void (shell.screens = { ...(await load()), ...first })
  const waiting = (route: string) => () => fetchMap().then(() => shell.screens[route]!())
  shell.screens = { ...Object.fromEntries(Object.keys(pageTable).map(route => [route, waiting(route)])), ...first }
  return fetchMap
}

/** Opens the page that an address names, or the home tab where that is no route. */
function openAddress(text: string, where: 'below' | 'above') {
  const { path, query } = readRoute(text)
  if (!isRoute(path)) return pages.switchTab(HOME)
  const page = make(path, query, AT_ONCE)
  return isTab(path) ? startOver(page) : change(where === 'below' ? [page] : [...stack, page])
}

/** Opens the first page and follows the browser's history, until the calling scope ends. */
export function startPages() {
  address = followStack({
    back(count) {
      if (backHandled()) writeAddress()
      else if (stack.length > 1) pages.back(Math.max(1, stack.length - count))
      else leaveLastPage()
    },
    open: openAddress,
  })
  watch(wantsBackKey, writeAddress)
  launch.on('back', () => top()?.hide())
  launch.on('front', () => top()?.show())
  addEventListener('beforeunload', beforeUnload)

  openAddress(location.hash.slice(1) || LAUNCH, 'below')

  onScopeDispose(() => {
    address?.stop()
    removeEventListener('beforeunload', beforeUnload)
    device.handsOver = false
    stack.length = overlays.length = 0
    tabPages.clear()
    Object.assign(shell, { screens: {}, badges: {}, tabBarShown: true })
  })
}

/** The page that a component stands in. Hooks and timers end with the component. */
export function usePage<R extends Route = Route>() {
  const page = inject(pageKey)!
  const cleanups = new Set<Off>()
  let ended = false
  onScopeDispose(() => {
    ended = true
    cleanups.forEach(off => off())
  })

  function kept(cleanup: Off): Off {
    const off = () => {
      cleanup()
      cleanups.delete(off)
    }
    if (ended) cleanup()
    else cleanups.add(off)
    return off
  }

  function hook<K extends keyof Hooks>(moment: K, fn: Hooks[K]) {
    const all = page.hooks[moment] as Set<Hooks[K]>
    all.add(fn)
    return endsWithScope(kept(() => all.delete(fn)))
  }

  return {
    route: page.route,
    query: page.query as { readonly [Name in ArgumentName<R>]?: string },
    note: page.note,
    /** A record or list that the opener handed over: in the note, else as JSON in the address. */
    handed: <T extends object>(name: string) => (page.note[name] as T | undefined) ?? readJson<T>(page.query[name]),
    /** Like `handed`, for a text or a number. */
    handedText: (name: string) => (page.note[name] == null ? page.query[name] : String(page.note[name])),
    isOnTop: () => top() === page,
    /** For the pages of the sign-in, which begin and end logins themselves. Any other goes with its login. */
    spanLogins: () => void (page.spansLogins = true),
    /** For a page with a sign-in of its own: it takes the login page's place for as long as this page is on top. */
    signInHere: (show: () => unknown) => void (page.signIn = show),
    /** For a page by which members invite others: what they invite to, as arguments of the registration. */
    invitesTo: (invitation: object) => void (page.invitation = invitation),

    /** Runs now. When its promise ends without an answer, the frame offers to run it again. */
    onLoad(fn: () => unknown) {
      kept(() => page.unanswered.delete(fn))
      void page.watched(fn)
    },
    /** After the first render, and whenever the page comes to the front; watched like `onLoad`. */
    onShow(fn: () => unknown) {
      // A part that appears later still hears that its page is showing.
      if (page.shown && getCurrentInstance()) onMounted(() => page.watched(fn))
      kept(() => page.unanswered.delete(fn))
      return hook('show', fn)
    },
    onHide: (fn: Hooks['hide']) => hook('hide', fn),
    /** Asked before the back key closes the page. A handler that gives true has dealt with the key, and the page stays. */
    onBack: (fn: Hooks['back']) => hook('back', fn),
    /** For what is entered without text fields: `words` gives the back key's question, or false while there is none. */
    asksToLeave: (words: () => string | false) => void (page.unfinished.add(words), kept(() => page.unfinished.delete(words))),
    /** A file was stored for this page's form: until a server accepts it there, it counts as a field that was filled in. */
    holdsFile: (address: string) => page.typed.uploaded(address),
    /** The turning mark at the top goes when the handler's promise settles. */
    onPullDown: (fn: Hooks['pullDown']) => hook('pullDown', fn),
    onScroll: (fn: Hooks['scroll']) => hook('scroll', fn),
    onBarButton: (fn: Hooks['barButton']) => hook('barButton', fn),

    setTitle: (text: string) => void (page.title.value = text),
    /** To a position in px, or to the element that a selector names. */
    scrollTo(to: number | string, ms = 300) {
      const behavior = ms ? 'smooth' : 'instant'
      if (typeof to === 'number') page.scroller.value?.scrollTo({ top: to, behavior })
      else page.scroller.value?.querySelector(to)?.scrollIntoView({ behavior })
    },

    /** Back, but only while this page is on top: who has left already must not lose a second page. */
    close(delta = 1) {
      if (top() !== page) return
      if (stack.length > 1) pages.back(delta)
      // Opened by a link, or reloaded: there is no page below it, and a finished form must not stay as a dead one.
      else if (!leavesApp(page.route)) leaveLastPage()
    },
    /** Runs at once, or when the page comes to the front again. With `seen` it waits also while the app is at the back. */
    whenOnTop(fn: () => unknown, { seen = false } = {}) {
      if (top() === page && (page.shown || !seen)) return void fn()
      const off: Off = hook('show', () => (off(), fn()))
    },
    later(ms: number, fn: () => unknown): Off {
      const timer = setTimeout(() => (off(), fn()), ms)
      const off = kept(() => clearTimeout(timer))
      return off
    },
    /** For a step that leads on: whoever has gone somewhere else by then stays there. */
    laterIfOnTop(ms: number, fn: () => unknown): Off {
      return this.later(ms, () => top() === page && fn())
    },
    every(ms: number, fn: () => unknown): Off {
      const timer = setInterval(fn, ms)
      return kept(() => clearInterval(timer))
    },
  }
}

export type ThisPage = ReturnType<typeof usePage>
