/** The page stack as the frame that draws it sees it. Screens use `pages` and `usePage` of ./pages. */
import { type Component, type InjectionKey, markRaw, shallowReactive, shallowRef } from 'vue'
import { PlatformError } from './basics'
import { launch } from './launch'
import { type Anim, LAUNCH, pageTable, type Route, type WindowStyle } from './pageTable'
import { isTab, type Query, readRoute, routeText } from './routes'
import { hasToken } from './storage'
import { Typed } from './typed'

export type Screens = Partial<Record<string, () => Promise<{ default: Component }>>>

export interface PageEntry {
  route: Route
  query: Query
  /** What must not stand in the address. It is gone after a reload. */
  note: Record<string, unknown>
  /** How often the page was tapped. */
  taps: number
  /** The member whose token ran out under it: it waits, unseen, for their next sign-in. */
  keptFor?: number
  /** Shows its own sign-in, where it has one. */
  signIn?: () => unknown
  /** What a registration that begins here reports, besides who has shared the page. */
  invitation?: object
  /** The pages whose place this one has taken, the earliest first. */
  replaced: Pick<PageEntry, 'query' | 'invitation'>[]
  /** The page belongs to the sign-in, and outlasts logins. */
  spansLogins: boolean
}

export interface Motion {
  anim?: Anim
  ms?: number
}

export interface Hooks {
  show: () => unknown
  hide: () => void
  back: () => boolean | void
  pullDown: () => unknown
  scroll: (top: number) => void
  barButton: (index: number) => void
}

const WOULD_BE_LOST = '这里的内容还没有保存，离开后会丢失。'

export class Page implements PageEntry {
  private static last = 0
  readonly id = ++Page.last
  readonly route: Route
  readonly query: Query
  readonly note: Record<string, unknown>
  readonly address: string
  readonly style: WindowStyle
  readonly motion: Motion

  readonly view = shallowRef<Component>()
  readonly codeMissing = shallowRef(false)
  readonly title = shallowRef('')
  readonly frame = shallowRef<HTMLElement | null>(null)
  readonly scroller = shallowRef<HTMLElement | null>(null)
  /** The load and show hooks whose requests got no answer; the frame offers to run them again. */
  readonly unanswered = shallowReactive(new Set<() => unknown>())
  readonly hooks: { [K in keyof Hooks]: Set<Hooks[K]> } = {
    show: new Set(),
    hide: new Set(),
    back: shallowReactive(new Set()),
    pullDown: shallowReactive(new Set()),
    scroll: new Set(),
    barButton: new Set(),
  }
  readonly typed = new Typed()
  /** What else hasn't been saved: each gives the words of the question, while there is something. */
  readonly unfinished = shallowReactive(new Set<() => string | false>())
  /** Its login is over. Kept: it stands as it was, unseen. Emptied: nothing of it is left but its address. */
  readonly aside = shallowRef<'kept' | 'emptied'>()
  /** Rises whenever the page starts anew, which draws its view afresh. */
  readonly run = shallowRef(0)
  keptFor?: number
  signIn?: () => unknown
  invitation?: object
  replaced: PageEntry['replaced'] = []
  spansLogins = false
  /** Whether the page was in front during a login. A visitor's page that a refused sign-in merely covered was not. */
  knowsLogin = hasToken()
  /** Its first render is over, so its hooks have registered. */
  private mounted = false
  shown = false
  taps = 0

  constructor(route: Route, query: object = {}, { note = {}, ...motion }: Motion & { note?: object } = {}) {
    this.route = route
    this.address = routeText(route, query)
    this.query = readRoute(this.address).query
    this.note = { ...note }
    this.style = pageTable[route]
    this.motion = { anim: this.style.anim, ...motion }
    this.title.value = this.style.title ?? ''
    void this.fetchCode()
  }

  /** Whether the page starts anew by itself when a login has ended. */
  get servesVisitors() {
    return isTab(this.route) || this.route === LAUNCH
  }

  /** What is asked before the page is taken away; empty where nothing would be lost. */
  get farewell() {
    for (const words of this.unfinished) if (words()) return words() || ''
    return this.typed.isMuch ? WOULD_BE_LOST : ''
  }

  setAside(keptFor?: number) {
    if (this.spansLogins) return
    this.keptFor = this.servesVisitors || this.aside.value ? undefined : keptFor
    this.aside.value = this.keptFor ? 'kept' : 'emptied'
    if (this.keptFor) return this.hide()
    this.mounted = this.shown = false
    for (const key of Object.keys(this.note)) delete this.note[key]
    this.replaced = []
    this.typed.clear()
    this.title.value = this.style.title ?? ''
  }

  resume() {
    this.keptFor = this.aside.value = undefined
    if (stack.at(-1) === this) this.show()
  }

  startAnew() {
    this.setAside()
    this.run.value++
    this.knowsLogin = hasToken()
    this.aside.value = undefined
  }

  cameToTop() {
    if (this.aside.value === 'emptied' && (this.servesVisitors || hasToken())) this.startAnew()
    this.show()
  }

  async fetchCode() {
    this.codeMissing.value = false
    try {
      this.view.value = markRaw((await shell.screens[this.route]!()).default)
    } catch (error) {
      console.warn(`The code of ${this.route} did not arrive`, error)
      this.codeMissing.value = true
    }
  }

  async watched(hook: () => unknown) {
    this.unanswered.delete(hook)
    try {
      await hook()
    } catch (error) {
      if (error instanceof PlatformError && error.code === 'transport') this.unanswered.add(hook)
      else throw error
    }
  }

  tapped() {
    this.taps++
  }

  rendered() {
    this.mounted = true
    if (stack.at(-1) === this) this.show()
  }

  show() {
    // A page that comes to the top while the app is at the back shows once the app returns.
    if (!this.mounted || this.shown || this.aside.value || launch.isAway()) return
    this.shown = true
    this.knowsLogin ||= hasToken()
    for (const hook of [...this.hooks.show]) void this.watched(hook)
  }

  hide() {
    if (!this.shown) return
    this.shown = false
    for (const hook of [...this.hooks.hide]) hook()
  }
}

export const pageKey: InjectionKey<Page> = Symbol('page')

/** One tab or root page, and what lies above it. */
export const stack = shallowReactive<Page[]>([])
/** Tab pages stay alive while another tab is in front. */
export const tabPages = shallowReactive(new Map<Route, Page>())

export const openPages = () => [...tabPages.values(), ...stack.filter(page => !isTab(page.route))]

export const shell = shallowReactive({
  screens: {} as Screens,
  /** The motion with which a closing page leaves. */
  leaving: { anim: 'none' } as Motion,
  tabBarShown: true,
  badges: {} as Record<number, string | null>,
})
