/** A page test opens a route in the real page stack, against the local server, with the clock in its hands. */
import { bannersByType } from '@server/features/home/banners'
import { memberByMobile, recordOf, tokenOf } from '@server/world/account/members'
import { orders } from '@server/world/orders/orders'
import { resetWorld } from '@server/world/state'
import { expect, onTestFinished, vi } from 'vitest'
import { type Component, nextTick } from 'vue'
import { start } from '@/app/start'
import { toFen } from '@/core/money'
import { feedback } from '@/platform/feedback'
import { overlays } from '@/platform/overlays'
import { addScreens, backKey, pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { shell, stack } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { type Mood, type Replies, stubNetwork } from './network'
import { watchWhoIsTold } from './concerned'
import { stubPhone } from './phone'
import { watchRepeats } from './repeated'

export * from './members'

export interface Start {
  /** The mobile number of the member who is signed in. */
  as?: string
  mood?: Mood
  replies?: Replies
  /** What the phone's storage holds. */
  stored?: Record<string, unknown>
  /** The address's own arguments: `device`, `launcher`, `arguments`. */
  search?: Record<string, string>
  /** Changes the freshly seeded world before the app starts. */
  world?: () => void
}

/** Saturday, 7 March 2026, 10:00 in Beijing. */
export const NOW = Date.UTC(2026, 2, 7, 2)
/** Where `showPart` puts a component. */
const STAGE: Route = '/pages/customer_service/abc/abc'
const OUT_OF_REACH = '[inert], [hidden], [class*="-leave-active"], [style*="display: none"]'

const realTurn = setImmediate
const setHidden = (value: boolean) => Object.defineProperty(document, 'hidden', { value, configurable: true })
let stopApp = () => {}

function stubObservers() {
  let watched: { target: Element; tell(entries: object[]): void }[] = []
  class Observer {
    tell: (entries: object[]) => void
    constructor(tell: (entries: object[]) => void) {
      this.tell = tell
    }
    observe = (target: Element) => watched.push({ target, tell: this.tell })
    unobserve = (target: Element) => (watched = watched.filter(one => one.target !== target))
    disconnect = () => (watched = watched.filter(one => one.tell !== this.tell))
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  return () => watched.filter(({ target }) => !target.closest(OUT_OF_REACH))
}

/** What a person can reach, the topmost first: questions, then popups, then the page. */
function layers() {
  const page = stack.at(-1)?.frame.value
  const popups = [...(page?.querySelectorAll<HTMLElement>('.popup') ?? [])].sort((a, b) => +b.style.zIndex - +a.style.zIndex)
  const all = [...[...document.querySelectorAll('.overlay')].reverse(), ...popups, ...(page ? [page] : [])]
  return all.filter(layer => !layer.matches(OUT_OF_REACH))
}

const textOf = (node: Node): string =>
  node instanceof Element
    ? node.matches(OUT_OF_REACH)
      ? ''
      : [...node.childNodes].map(textOf).join('')
    : node.nodeType === Node.TEXT_NODE
      ? node.textContent!
      : ''
const tidy = (text: string) => text.replace(/\s+/g, ' ').trim()
const within = (root: Element, selector: string) =>
  [...root.querySelectorAll<HTMLElement>(selector)].filter(el => !el.closest(OUT_OF_REACH))
const visibleText = () =>
  tidy(
    layers()
      .filter(layer => !layer.matches('.popup'))
      .map(textOf)
      .join(' '),
  )

/** By text, label or placeholder. Of several, the `nth`; nested ones count once. */
function find(text: string, nth = 0) {
  const reads = (el: Element) =>
    [tidy(el.textContent ?? ''), el.getAttribute('aria-label'), el.getAttribute('placeholder'), el.getAttribute('alt')].includes(
      text,
    )
  for (const layer of layers()) {
    const all = within(layer, '*:not([role=dialog], [role=alertdialog])').filter(reads)
    const innermost = all.filter(el => !all.some(other => other !== el && el.contains(other)))
    const controls = innermost.filter(el => el.closest('button, a, label, input, select, textarea'))
    const found = (controls.length ? controls : innermost)[nth]
    if (found) return found
  }
  throw Error(`Nothing reads "${text}" here:\n${visibleText()}`)
}

/** Payment boxes that show another amount than the local server's order has. */
function wrongAmounts() {
  return within(document.body, '[data-order]').flatMap(box => {
    const order = orders().get(box.dataset.order!)
    const shown = /[\d.]+/.exec(box.textContent ?? '')?.[0]
    return order && toFen(shown) !== order.fen ? `The payment box shows ${shown} for an order of ${order.fen} fen` : []
  })
}

function touch(target: Element, type: string, clientY: number) {
  target.dispatchEvent(
    Object.assign(new Event(type, { bubbles: true, composed: true }), { touches: [{ clientX: 100, clientY }] }),
  )
}

/** `route` opens as a shared link does; without one the app starts on its launch page. */
export async function startApp(route?: Route, query: object = {}, o: Start = {}) {
  stopApp()
  vi.useFakeTimers({ now: NOW })
  const line = { mood: o.mood ?? 'normal', replies: { ...o.replies } }
  const network = stubNetwork(line)
  const nearTheEnd = stubObservers()

  const faults: string[] = []
  const spies = [
    ...stubPhone(),
    vi.spyOn(console, 'info').mockImplementation(() => {}),
    ...(['warn', 'error'] as const).map(level =>
      vi.spyOn(console, level).mockImplementation((...said: unknown[]) => {
        faults.push(
          said
            .slice(0, 2)
            .map(part => (part instanceof Error ? part.stack : String(part)))
            .join(' '),
        )
      }),
    ),
  ]

  const watches = [watchWhoIsTold, watchRepeats].map(watch => watch(text => faults.push(text)))
  localStorage.clear()
  sessionStorage.clear()
  resetWorld()
  // Without an advert the launch page goes on at once, and loads the home tab.
  if (!route) bannersByType()[3] = [{ thumb: '' }]
  o.world?.()
  const member = o.as ? memberByMobile(o.as) : undefined
  const login = member && { access_token: tokenOf(member), userInfo: recordOf(member), ishasLogin: '1' }
  for (const [key, value] of Object.entries({ ...login, ...o.stored })) storage.set(key, value)

  document.body.innerHTML = '<div id="app"></div>'
  history.replaceState(null, '', `/index.html?${new URLSearchParams(o.search)}${route ? `#${routeText(route, query)}` : ''}`)
  const { stop, fetchMap } = start('#app')
  void fetchMap()

  stopApp = () => {
    stopApp = () => {}
    stop()
    watches.reverse().forEach(end => end())
    network.cutSockets()
    setHidden(false)
    Object.assign(feedback, { toast: null, loading: null, working: [] })
    spies.forEach(spy => spy.mockRestore())
    vi.clearAllTimers()
    vi.useRealTimers()
    vi.unstubAllGlobals()
    expect(faults, 'errors and warnings in the console').toEqual([])
    expect([...network.unknownPaths], 'paths that the local server does not answer').toEqual([])
  }
  onTestFinished(() => stopApp())

  /** Until the requests, imports and renders that the last step set off have ended. */
  async function settle() {
    for (let calm = 0, sent = -1; calm < 2; sent = network.requests().length) {
      await vi.dynamicImportSettled()
      await vi.advanceTimersByTimeAsync(0)
      await new Promise(done => realTurn(done))
      await nextTick()
      calm = sent === network.requests().length ? calm + 1 : 0
    }
    faults.push(...wrongAmounts())
  }

  /** Time passes in steps, so that what a timer sets off can set the next timer. */
  async function wait(ms = 0) {
    await settle()
    const step = Math.max(100, Math.ceil(ms / 20))
    for (let left = ms; left > 0; left -= step) {
      await vi.advanceTimersByTimeAsync(Math.min(step, left))
      await settle()
    }
  }

  const step =
    <Args extends unknown[]>(act: (...args: Args) => unknown) =>
    async (...args: Args) => {
      await act(...args)
      await wait()
    }

  await wait()
  return {
    wait,
    find,
    /** A page that is waiting under its mask takes no taps, as on a phone. */
    tap: step((text: string, nth?: number) => {
      const target = find(text, nth)
      if (target.closest('.page[aria-busy=true]')) return
      ;(target.closest<HTMLElement>('button') ?? target).click()
    }),
    /** Into the field with this placeholder or label; for a list, the option with this value. */
    type: step((field: string, text: string, nth?: number) => {
      const found = find(field, nth)
      const input = (found.closest('label')?.querySelector('input, textarea, select') ?? found) as HTMLInputElement
      input.focus()
      input.value = text
      for (const type of ['input', 'change']) input.dispatchEvent(new Event(type, { bubbles: true }))
    }),
    back: step(backKey),
    tapMask: step(() => layers()[0]?.querySelector<HTMLElement>('.shade')?.click()),
    /** With any arguments: links from outside have any. */
    open: step((...given: [route: Route, query?: object, opening?: object]) => pages.open(...given)),
    scrollToEnd: step(() => nearTheEnd().forEach(({ target, tell }) => tell([{ target, isIntersecting: true }]))),
    pullDown: step(() => {
      const scroller = within(layers()[0]!, '[data-scroller]').at(-1)!
      touch(scroller, 'touchstart', 100)
      touch(scroller, 'touchmove', 400)
      touch(scroller, 'touchend', 400)
    }),
    /** The app goes to the back, or comes to the front again. */
    hide: step((hidden: boolean = true) => {
      setHidden(hidden)
      document.dispatchEvent(new Event('visibilitychange'))
    }),

    mood: (next: Mood) => void (line.mood = next),
    reply: (path: string, reply: Replies[string]) => void (line.replies[path] = reply),
    requests: network.requests,
    cutSockets: network.cutSockets,

    text: visibleText,
    all: (selector: string) => [...new Set(layers().flatMap(layer => within(layer, selector)))],
    toast: () => feedback.toast?.text,
    busy: () => !!feedback.loading || (feedback.working.length > 0 && !overlays.length),
    route: () => stack.at(-1)?.route,
    query: () => stack.at(-1)?.query,
    routes: () => stack.map(page => page.route),
    badge: (tab: number) => shell.badges[tab] ?? null,
  }
}

export type App = Awaited<ReturnType<typeof startApp>>

/** A component as a page of its own: `showPart(() => h(Countdown, { … }))`. */
export async function showPart(part: Component, o: Start = {}) {
  const app = await startApp(undefined, {}, o)
  addScreens({ [STAGE]: async () => ({ default: part }) })
  pages.relaunch(STAGE)
  await app.wait()
  return app
}
