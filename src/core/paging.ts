import { reactive, shallowReactive } from 'vue'
import { type Off, same } from '@/platform/basics'
import { type Judging, listOf, quietly, reasonOf, succeeded } from './answers'
import type { Numeric, Outcome, PageFields } from './endpoints'
import { judgingFor, NO_CONNECTION, type Remedy, remedyFor, renewAtLogin, showsRefusals } from './loading'

type Shows = (from: number, to: number) => boolean | undefined

export interface Paging<Row> {
  rows: Row[]
  /** The last page that arrived. */
  page: number
  /** The server's total, else the rows so far. */
  count: number
  /** new: nothing has arrived for this question yet. */
  state: 'new' | 'loading' | 'more' | 'end' | 'failed'
  failure: string
  /** What would help after a failure. */
  remedy: Remedy
  readonly empty: boolean
  /** The first page and those in view, one after the other, swapped in together: nobody loses their place. */
  again(): Promise<void>
  /** Whoever draws the list tells whether one of these rows is in view, or nearly so; without an answer, all are. */
  drawnBy(shows: Shows): Off
  /** The view has moved: what `again` has left out is read when it comes near. */
  moved(): void
  /** Page 1 replaces the rows when it arrives. */
  refresh(): Promise<void>
  /** A new question (filter, keyword): the old rows go at once. */
  reset(): Promise<void>
  more(): Promise<void>
  /** What failed last. */
  retry(): Promise<void>
  /** Takes a row out without asking the server. */
  drop(row: Row): void
}

type RowsIn<P> = P extends readonly (infer Row)[]
  ? Row
  : P extends { lists?: readonly (infer Row)[] } | { list?: readonly (infer Row)[] } | { data?: readonly (infer Row)[] }
    ? Row
    : never
/** The rows of an answer stand in `data` or `response_data`, or there under `lists`, `list` or `data`. */
export type RowOf<A> = RowsIn<NonNullable<A[keyof A & ('data' | 'response_data')]>>

export interface PagingOptions<A, Row, Num extends number | undefined = undefined> extends Judging {
  limit?: number
  /** Instead of `limit`, for an endpoint that reads the size of a page as `num`. */
  num?: Num
  /** Where the rows or the total stand somewhere else. */
  rows?: (answer: A) => readonly Row[] | null | undefined
  count?: (answer: A) => Numeric | null | undefined
  /** Where a success isn't `code` 1. */
  ok?: (answer: A) => boolean
  /** Everything arrives in one answer. */
  whole?: boolean
  /** Without a total, a page that isn't full is the last. Otherwise only an empty one is. */
  endsShort?: boolean
  /** The total tells how many pages there are, whatever each of them holds. */
  byPages?: boolean
}

interface Usual {
  data?: unknown
  response_data?: unknown
  count?: Numeric
}

function usualPlaces({ data, response_data, count }: Usual) {
  const payload = (data ?? response_data ?? []) as
    | unknown[]
    | (Partial<Record<'lists' | 'list' | 'data', unknown[]>> & { count?: Numeric })
  return Array.isArray(payload)
    ? { rows: payload, count }
    : { rows: payload.lists ?? payload.list ?? payload.data, count: count ?? payload.count }
}

type Asked<Num> = PageFields<Num extends number ? 'num' : 'limit'>

/**
 * A list that arrives in pages, for `PagedList`. It starts with `page.onLoad(list.again)` or `page.onShow(list.again)`.
 * One request at a time; the page number rises on success; the answer to an older question is dropped.
 */
export function usePaging<A extends Outcome, Row = RowOf<A>, Num extends number | undefined = undefined>(
  ask: (page: Asked<Num>) => Promise<A>,
  o: PagingOptions<A, Row, Num> = {},
) {
  const limit = o.num ?? o.limit ?? 10
  const asked = (page: number): object => (o.num ? { page, num: limit } : { page, limit })
  let question = 0
  let lastAsked: [first: number, last: number, only?: Set<number>] = [1, 1]
  /** Rows that arrived, whether or not some were dropped since. */
  let arrived = 0
  /** A row has gone, so the server's later rows have moved up: its next page would skip one. */
  let shifted = false
  let shows: Shows | undefined
  /** Pages that `again` has left out. */
  const stale = new Set<number>()
  /** A page before the last wasn't full, so a row's place doesn't tell its page. */
  let uneven = !!o.byPages

  /** With `only`, the other pages keep their rows, also those after `last`. */
  async function load(first: number, last: number, only?: Set<number>) {
    const mine = ++question
    lastAsked = [first, last, only]
    list.state = list.page ? 'loading' : 'new'
    const before = first > 1 ? arrived : 0
    const fresh: Row[] = []

    for (let page = first; ; page++) {
      if (only && !only.has(page)) {
        fresh.push(...list.rows.slice(fresh.length, page * limit))
        continue
      }
      const answer = await quietly(ask(asked(page) as Asked<Num>))
      if (mine !== question) return
      if (!answer || !(o.ok?.(answer) || succeeded(answer, judgingFor(list, !list.rows.length, o)))) {
        list.failure = answer ? reasonOf(answer) : NO_CONNECTION
        list.remedy = remedyFor(answer)
        list.state = 'failed'
        return answered()
      }
      const usual = usualPlaces(answer as Usual)
      const batch = listOf(o.rows ? o.rows(answer) : (usual.rows as Row[]))
      const total = Number((o.count ? o.count(answer) : usual.count) ?? NaN)
      fresh.push(...batch)
      const reached = o.byPages ? page * limit : before + fresh.length
      const ended = o.whole || !batch.length || (Number.isNaN(total) ? o.endsShort && batch.length < limit : reached >= total)
      uneven ||= !ended && batch.length !== limit
      if (!ended && page < last) continue

      const rest = only && !ended ? list.rows.slice(page * limit) : []
      fresh.push(...rest)
      if (rest.length && fresh.length > total) fresh.length = total
      arrived = before + fresh.length
      shifted &&= first > 1 || rest.length > 0
      list.rows = first > 1 ? [...list.rows, ...fresh] : fresh
      list.page = rest.length ? Math.ceil(fresh.length / limit) : page
      list.count = Number.isNaN(total) ? arrived : total
      // Whether more follows the rest is asked when its end comes into view.
      list.state = ended || (rest.length && arrived >= total) ? 'end' : 'more'
      for (const old of stale) if (old > list.page || (only ? only.has(old) : old >= first)) stale.delete(old)
      return answered()
    }
  }

  const isShown = (page: number) => shows?.((page - 1) * limit, page * limit)

  /** The first page and those in view. Where it goes on to a new page, the one before may have lost rows to it, or won some. */
  function renew(last: number) {
    const missing = list.page * limit - list.rows.length
    if (uneven || missing < 0 || missing > limit) return load(1, last)
    const only = new Set([1])
    for (let page = 2; page <= last; page++) {
      if ((last > list.page && page >= list.page) || (isShown(page) ?? true)) only.add(page)
      else stale.add(page)
    }
    return load(1, Math.max(...only), only)
  }

  const list = reactive<Paging<Row>>({
    rows: [],
    page: 0,
    count: 0,
    state: 'new',
    failure: '',
    remedy: 'retry',
    get empty() {
      return !this.rows.length && this.page > 0
    },
    again: () => renew(Math.max(1, list.page)),
    drawnBy(by) {
      shows = by
      return () => void (shows === by && (shows = undefined))
    },
    moved() {
      if (!['more', 'end'].includes(list.state)) return
      const due = new Set([...stale].filter(isShown))
      if (due.size) void load(1, Math.max(...due), due)
    },
    refresh: () => load(1, 1),
    reset() {
      Object.assign(list, { rows: [], page: 0, count: 0 })
      return load(1, 1)
    },
    async more() {
      if (list.state !== 'more') return
      const next = list.page + 1
      await (shifted || stale.has(list.page) ? renew(next) : load(next, next))
    },
    retry: () => load(...lastAsked),
    drop(row) {
      list.rows = list.rows.filter(other => other !== row)
      shifted = true
    },
  }) as Paging<Row>
  const answered = renewAtLogin(list.again)
  return list
}

export interface TabbedPaging<Row> {
  names: string[]
  lists: Paging<Row>[]
  current: number
  /** The current tab's. */
  readonly list: Paging<Row>
  choose(index: number): void
  again(): Promise<void>
}

/**
 * One list for each tab, for `TabbedLists`. It starts at `first`, else at the first tab that holds something. Choosing a tab
 * loads it afresh, unless it was read beyond its first page.
 */
export function useTabbedPaging<
  Tab extends { name: string },
  A extends Outcome,
  Row = RowOf<A>,
  Num extends number | undefined = undefined,
>(
  tabs: readonly Tab[],
  ask: (tab: Tab, page: Asked<Num>) => Promise<A>,
  o: PagingOptions<A, Row, Num> & {
    first?: Numeric
    /** A tab that holds rows isn't asked for again. */
    keep?: boolean
  } = {},
) {
  /** Nobody has asked for the other tabs: none of them says why it refuses. */
  let looking = false
  const refused = o.refused && ((reason: string) => looking || o.refused!(reason))
  const lists = tabs.map(tab => usePaging(page => ask(tab, page), { ...o, refused }))
  lists.forEach(showsRefusals)
  const wanted = lists[Number(o.first || NaN)] || same(o.first, 0) ? Number(o.first) : undefined
  let settled = wanted !== undefined

  async function settle() {
    const { current, list } = tabbed
    if (settled || list.state === 'failed') return
    settled = true
    if (!list.empty) return
    looking = true
    await Promise.all(lists.map(other => other === list || other.again()))
    looking = false
    const filled = lists.findIndex(({ rows }) => rows.length)
    if (tabbed.current === current && filled >= 0) tabbed.current = filled
  }

  const tabbed: TabbedPaging<Row> = shallowReactive({
    names: tabs.map(tab => tab.name),
    lists,
    current: wanted ?? 0,
    get list() {
      return lists[this.current]!
    },
    choose(index: number) {
      settled = true
      if (index === tabbed.current) return
      tabbed.current = index
      if (o.keep ? !tabbed.list.rows.length : tabbed.list.page < 2) void tabbed.list.again()
    },
    async again() {
      await tabbed.list.again()
      await settle()
    },
  })
  return tabbed
}
