/** The world lives in memory, in pieces that each file declares for itself. Every start seeds it the same way. */
let pieces = new Map<() => unknown, unknown>()
let seeding = 0
/** True while a piece is being seeded: what it starts with must not depend on who asks for it first. */
export const isSeeding = () => seeding > 0

/** Gives the way to one piece of the world; `seed` runs when it is first needed. */
export function state<T>(seed: () => T): () => T {
  return () => {
    if (!pieces.has(seed)) {
      seeding++
      try {
        pieces.set(seed, seed())
      } finally {
        seeding--
      }
    }
    return pieces.get(seed) as T
  }
}

/** For a test that compares the world before and after a step. */
export const everything = () => pieces.values()

export function resetWorld() {
  pieces = new Map()
}

const counter = state(() => ({ last: 10_000 }))
/** For new records of any kind; seeded ones stay below. */
export const nextId = () => ++counter().last

/**
 * New kinds of seeds take their ids from their area's range, each kind from a hundred of its own: while an article and a
 * member are both number 5, a request that sends the one for the other works by chance, and no test sees it.
 */
export const SEEDS_FROM = {
  account: 3100,
  stores: 3600,
  money: 4100,
  orders: 4600,
  content: 5100,
  assessments: 5600,
  counselling: 6100,
  points: 6600,
  courses: 7100,
  chat: 8100,
  promotion: 8600,
  memberships: 9100,
  live: 9600,
}

/** In seconds. */
export const DAY = 86_400
/** Unix seconds. */
export const daysAgo = (days: number) => Math.floor(Date.now() / 1000 - days * DAY)
/** On the morning of that day. */
export const tenOClock = (daysBack: number) => new Date(daysAgo(daysBack) * 1000).setHours(10, 0, 0, 0) / 1000

/** The end of so many days. A year ends on the date on which it began, also over a leap day. */
export function after(at: number, days: number) {
  const end = new Date(at * 1000)
  end.setFullYear(end.getFullYear() + Math.floor(days / 365))
  return Math.floor(end.getTime() / 1000 + (days % 365) * DAY)
}

/** What is valid until a date holds through that day. Unix seconds, as is `at`. */
export const endOfDay = (at: number) => new Date(at * 1000).setHours(23, 59, 59, 0) / 1000

/** The rows in turn, without end: for seeding many records from a few texts. */
export const cycle = <T>(rows: readonly T[], index: number) => rows[index % rows.length]!

/** Takes out of a list that the world keeps. */
export function drop<One>(list: One[], isGone: (one: One) => boolean) {
  for (const one of list.filter(isGone)) list.splice(list.indexOf(one), 1)
}
