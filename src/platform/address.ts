/**
 * Keeps the browser's history equal to the page stack. Going back is asynchronous there, so a change waits for the one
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
  open(line: Line, where: 'below' | 'above'): void
}

const UNKNOWN = -1

export function followStack(listener: Listener) {
  let wished: Line[] = []
  /** What the browser holds, from `base` on. */
  let held: Line[] = []
  /** The depth of the first page we know: a reload may leave older entries below it. */
  let base = (history.state as Mark | null)?.depth ?? 0
  let running = false
  let arrived: (() => void) | null = null

  const write = (how: 'pushState' | 'replaceState', { id, text }: Line, at: number) =>
    history[how]({ depth: base + at, id } satisfies Mark, '', `${location.pathname}${location.search}#${text}`)

  const go = (by: number) =>
    new Promise<void>(done => {
      arrived = done
      history.go(by)
    })

  async function follow() {
    while (wished !== held) {
      const target = wished
      let equal = 0
      while (held[equal] && held[equal]?.id === target[equal]?.id) equal++
      // The first line that differs is rewritten, since the lowest can't be left; those above it are left.
      const kept = Math.min(held.length, equal < target.length ? equal + 1 : equal)
      if (kept < held.length) await go(kept - held.length)
      target.forEach((line, at) => at >= equal && write(at < kept || at === 0 ? 'replaceState' : 'pushState', line, at))
      held = target
    }
    running = false
  }

  function popped(event: PopStateEvent) {
    if (arrived) {
      arrived()
      arrived = null
      return
    }
    const mark = event.state as Mark | null
    const text = location.hash.slice(1)
    const at = mark ? mark.depth - base : held.length
    if (at < 0) {
      base += at
      held = [{ id: UNKNOWN, text }]
      listener.open({ id: UNKNOWN, text }, 'below')
    } else if (at < held.length) {
      held = held.slice(0, at + 1)
      listener.back(at + 1)
    } else {
      held = [...held, ...Array.from({ length: at + 1 - held.length }, () => ({ id: UNKNOWN, text }))]
      listener.open({ id: mark?.id ?? UNKNOWN, text }, 'above')
    }
  }
  addEventListener('popstate', popped)

  return {
    /** The pages that are open now, lowest first. */
    set(lines: Line[]) {
      wished = lines
      if (running) return
      running = true
      void Promise.resolve().then(follow)
    },
    hasOlderEntries: () => base > 0,
    /** To what the browser holds below the lowest page. */
    leave: () => history.go(-held.length),
    stop() {
      wished = held
      removeEventListener('popstate', popped)
    },
  }
}
