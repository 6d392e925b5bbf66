/**
 * Keeps the browser's history equal to the page stack. Moving is asynchronous there, so a change waits for the one
 * before it, and only the newest wish counts.
 */

/** One history entry: its page's number and its route. */
export interface Line {
  id: number
  text: string
}
interface Mark {
  depth: number
  id: number
}
interface Listener {
  /** The browser went back; `count` lines are left. */
  back(count: number): void
  /** It went forward or to a typed address (above), or to an entry from before a reload (below). */
  open(text: string, where: 'below' | 'above'): void
}

/** A second entry for a lone page: without it the browser's back key would leave before the app hears of it. */
export const SPARE = -1
const MOVE_TAKES_AT_MOST = 1000

export function followStack(listener: Listener) {
  const start = history.state as Mark | null
  /** The depth of the entry that the browser stands on. */
  let at = start?.depth ?? 0
  /** The depth of the lowest page: a reload may leave older entries below it. */
  let base = start?.id === SPARE ? at - 1 : at
  const firstInTab = history.length === at + 1
  /** By depth, the entries written since the app started. */
  const held: (Line | undefined)[] = []
  let wished: Line[] = []
  /** Where the back key has just come from. */
  let cameFrom = 0
  let running = false
  let arrived: (() => void) | undefined

  async function go(to: number) {
    const from = at
    await new Promise<void>(done => {
      const timer = setTimeout(done, MOVE_TAKES_AT_MOST)
      arrived = () => (clearTimeout(timer), done())
      history.go(to - at)
    })
    arrived = undefined
    // Browsers keep some fifty entries, and say nothing of a move beyond them.
    if (at === from) held[(at = to)] = undefined
  }

  async function follow() {
    for (;;) {
      const differs = wished.findIndex((line, index) => base + index > at || held[base + index]?.id !== line.id)
      const top = base + wished.length - 1
      // A refused back key is undone by going forward: after an entry pushed without a tap, Chrome's key skips the whole app.
      const refused = Math.min(top, cameFrom)
      cameFrom = 0
      // Goes back no further than the first line that differs, and rewrites it: below the lowest page the app would be left.
      const to = refused > at ? refused : Math.min(at, differs < 0 ? top : base + differs)
      if (!wished.length || (to === at && differs < 0)) return
      if (to === at) write(base + differs)
      else await go(to)
    }
  }

  function write(depth: number) {
    const line = (held[depth] = wished[depth - base]!)
    const how = depth > at ? 'pushState' : 'replaceState'
    history[how]({ depth, id: line.id } satisfies Mark, '', `${location.pathname}${location.search}#${line.text}`)
    at = depth
  }

  function set(lines: Line[]) {
    wished = lines
    if (running) return
    running = true
    void Promise.resolve().then(async () => {
      try {
        await follow()
      } finally {
        running = false
      }
    })
  }

  function popped(event: PopStateEvent) {
    const mark = event.state as Mark | null
    const text = location.hash.slice(1)
    const from = at
    // An address that is typed has no mark; typed again, it takes its own entry's place.
    at = mark?.depth ?? (text === held[at]?.text ? at : at + 1)
    if (!mark) held[at] = undefined

    if (arrived) arrived()
    else if (at < base) {
      base = at
      listener.open(text, 'below')
    } else if (at < from) {
      cameFrom = from
      listener.back(at + 1 - base)
    } else if (at > from && mark?.id !== SPARE) listener.open(text, 'above')
    else set(wished)
  }
  addEventListener('popstate', popped)

  return {
    /** The pages that are open now, lowest first. */
    set,
    hasOlderEntries: () => base > 0,
    /** The pages that open next take the place of the history entries from before a reload. */
    dropOlderEntries: () => void (base = 0),
    hasNothingBelow: () => firstInTab && !base,
    /** Leaves the app for what the browser holds below the lowest page. */
    leave: () => history.go(base - 1 - at),
    stop() {
      wished = []
      removeEventListener('popstate', popped)
    },
  }
}
