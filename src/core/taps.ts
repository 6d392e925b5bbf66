import { pages } from '@/platform/pages'

/** A clock that was set back must not hold taps off. */
const isWithin = (ms: number, since = Infinity) => Date.now() >= since && Date.now() - since <= ms

/** Runs at most once in `ms`; the calls between are dropped. Made in a setup, each open page has its own. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => unknown, ms = 800) {
  let last: number | undefined
  return (...args: Args): unknown => {
    const now = Date.now()
    if (isWithin(ms, last)) return
    const outcome = run(...args)
    last = now
    // The promise is handed on only so that a failure reaches the app's error handler.
    if (outcome instanceof Promise) return outcome.then(() => {})
  }
}

/** The longest time between the two halves of a double tap. */
const DOUBLE_TAP_MS = 500

/**
 * For a switch, or a control that takes its row away. The second half of a double tap would switch back, or hit the row that
 * has moved up: it is dropped, also where the answer comes late, between the two.
 */
export function singleTap<Args extends unknown[]>(run: (...args: Args) => unknown) {
  let answered: number | undefined
  return throttle((...args: Args) => {
    if (isWithin(DOUBLE_TAP_MS, answered)) return
    const outcome = run(...args)
    return outcome instanceof Promise ? outcome.finally(() => (answered = Date.now())) : outcome
  }, DOUBLE_TAP_MS)
}

/** For paying, ordering, publishing and sending: taps are ignored while one is under way. With `keyOf`, one for each row. */
export function oneAtATime<Args extends unknown[], T>(run: (...args: Args) => Promise<T>, keyOf?: (...args: Args) => unknown) {
  const underWay = new Set<unknown>()
  return async (...args: Args) => {
    const key = keyOf?.(...args)
    if (underWay.has(key)) return undefined
    underWay.add(key)
    try {
      return await run(...args)
    } finally {
      underWay.delete(key)
    }
  }
}

/**
 * Like `singleTap`, for a switch that many screens share: one step at a time for each target, and none right after a step that
 * gave something. A dropped tap gives `undefined`.
 */
export function oneSwitch<Args extends unknown[], T>(run: (...args: Args) => Promise<T>, keyOf?: (...args: Args) => unknown) {
  const shown = () => pages.stack().at(-1)
  let last: { key: unknown; page: unknown; at: number } | undefined
  return oneAtATime(async (...args: Args) => {
    const [key, page] = [keyOf?.(...args), shown()]
    if (last && last.key === key && last.page === page && isWithin(DOUBLE_TAP_MS, last.at)) return undefined
    const outcome = await run(...args)
    if (outcome) last = { key, page: shown(), at: Date.now() }
    return outcome
  }, keyOf)
}
