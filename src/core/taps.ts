/** Runs at most once in `ms`; the calls between are dropped. Made in a setup, each open page has its own. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => unknown, ms = 800) {
  let last: number | undefined
  return (...args: Args): unknown => {
    const now = Date.now()
    // A clock that was set back must not hold taps off.
    if (last !== undefined && now >= last && now - last <= ms) return
    const outcome = run(...args)
    last = now
    // Only so that the failure of what it started reaches the app's handler.
    if (outcome instanceof Promise) return outcome.then(() => {})
  }
}

/**
 * For a switch, or a control that takes its row away. After a quick answer the second half of a double tap would switch
 * back, or hit the row that has moved up.
 */
export const singleTap = <Args extends unknown[]>(run: (...args: Args) => unknown) => throttle(run, 500)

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
