import { computed, reactive, shallowReactive } from 'vue'
import { type Off, same } from '@/platform/basics'
import { type Judging, listOf, quietly, reasonOf, succeeded } from './answers'
import type { Numeric, Outcome, PageFields } from './endpoints'
import { judgingFor, NO_CONNECTION, type Remedy, remedyFor, renewAtLogin, showsRefusals } from './loading'

type Shows = (from: number, to: number) => boolean | undefined

export interface Paging<Row> {
  readonly rows: Row[]
  /** The last page that arrived. */
  readonly page: number
  /** The server's total, else the rows so far. */
  count: number
  /** new: nothing has arrived for this question yet. */
  state: 'new' | 'loading' | 'more' | 'end' | 'failed'
  failure: string
  /** What would help after a failure. */
  remedy: Remedy
  readonly empty: boolean
  /** Reads the first page and those in view again, and replaces them together, so that nobody loses their place. */
  again(): Promise<void>
  /** `shows` tells whether one of these rows is in view, or nearly so. While nobody tells, all rows count as seen. */
  drawnBy(shows: Shows): Off
  /** For a view that has moved: reads the pages that `again` has left out, once they come near. */
  moved(): void
  /** Page 1 replaces the rows when it arrives. An empty list starts anew, with its loader. */
  refresh(): Promise<void>
  /** A new question (filter, keyword): the old rows go at once. */
  reset(): Promise<void>
  more(): Promise<void>
  /** Repeats the request that failed last. */
  retry(): Promise<void>
  /** These two add a first row, or drop one, without asking the server. */
  add(row: Row): void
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
  /** These two find the rows and the total in an answer that holds them in an unusual place. */
  rows?: (answer: A) => readonly Row[] | null | undefined
  count?: (answer: A) => Numeric | null | undefined
  /** Accepts a success that isn't `code` 1. */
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

/** An empty last page would hide the rows that come there later. Once it is dropped, it is asked for again. */
function dropEmptyEnd(pages: { rows: unknown[] }[]) {
  while (pages.length > 1 && !pages.at(-1)!.rows.length) pages.pop()
}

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
  let shows: Shows | undefined
  /** A row that goes or comes moves all after it: the pages are `stale` then, and read again when they are in view. */
  const held = reactive({ pages: [] }) as { pages: { rows: Row[]; stale?: boolean }[] }

  /** Reads these pages one after the other, and swaps them in together among the others. */
  async function load(numbers: number[], others = held.pages) {
    const mine = ++question
    list.retry = () => load(numbers, others)
    list.state = list.page ? 'loading' : 'new'
    const next = [...others]
    const rowsUpTo = (page: number) => next.slice(0, page).reduce((sum, { rows }) => sum + rows.length, 0)
    const reached = (page: number) => (o.byPages ? page * limit : rowsUpTo(page))
    let total = NaN
    let ended: boolean | undefined

    for (const page of numbers) {
      const answer = await quietly(ask(asked(page) as Asked<Num>))
      if (mine !== question) return
      if (!answer || !(o.ok?.(answer) || succeeded(answer, judgingFor(list, !list.rows.length, o)))) {
        list.failure = answer ? reasonOf(answer) : NO_CONNECTION
        list.remedy = remedyFor(answer)
        list.state = 'failed'
        return answered()
      }
      const usual = usualPlaces(answer as Usual)
      const rows = listOf(o.rows ? o.rows(answer) : (usual.rows as Row[]))
      total = Number((o.count ? o.count(answer) : usual.count) ?? NaN)
      next[page - 1] = { rows }
      const isLast = Number.isNaN(total) ? o.endsShort && rows.length < limit : reached(page) >= total
      ended = o.whole || !rows.length || isLast
      if (!ended) continue
      next.length = page
      break
    }
    // Earlier rows are gone, and the last page, which wasn't read again, has more rows than the total leaves for it.
    if (next.at(-1)?.stale && rowsUpTo(next.length) > total) next.at(-1)!.rows.splice(total - rowsUpTo(next.length))
    dropEmptyEnd(next)
    held.pages = next
    list.count = Number.isNaN(total) ? list.rows.length : total
    list.state = ended || reached(next.length) >= total ? 'end' : 'more'
    answered()
  }

  /** The numbers of the stale pages in view. `unknown`: whether they all count while nobody tells what is in view. */
  function due(unknown: boolean) {
    let to = 0
    return held.pages.flatMap(({ rows, stale }, index) => {
      const from = to
      to += rows.length
      return stale && (shows?.(from, to) ?? unknown) ? [index + 1] : []
    })
  }

  /** Spreads the rows over the pages anew. Each page but the last keeps its length, as on the server. */
  function hold(rows: Row[]) {
    const last = held.pages.at(-1)
    for (const page of held.pages) {
      page.stale = true
      page.rows = rows.splice(0, page === last ? Infinity : page.rows.length)
    }
    dropEmptyEnd(held.pages)
  }

  const list = reactive({
    rows: computed(() => held.pages.flatMap(({ rows }) => rows)),
    page: computed(() => held.pages.length),
    count: 0,
    state: 'new',
    failure: '',
    remedy: 'retry',
    empty: computed((): boolean => !list.rows.length && list.page > 0),
    again() {
      for (const page of held.pages) page.stale = true
      return load([...new Set([1, ...due(true)])])
    },
    drawnBy(by: Shows) {
      shows = by
      return () => void (shows === by && (shows = undefined))
    },
    moved() {
      const pages = due(false)
      if (pages.length && ['more', 'end'].includes(list.state)) void load(pages)
    },
    refresh: () => (list.rows.length ? load([1], []) : list.reset()),
    reset() {
      held.pages = []
      list.count = 0
      return load([1])
    },
    async more() {
      if (list.state === 'more') await load([...due(true), list.page + 1])
    },
    retry: () => load([1]),
    add: (row: Row) => hold([row, ...list.rows]),
    drop: (row: Row) => list.rows.includes(row) && hold(list.rows.filter(other => other !== row)),
  }) as Paging<Row>
  const answered = renewAtLogin(list.again)
  return list
}

export interface TabbedPaging<Row> {
  names: string[]
  lists: Paging<Row>[]
  current: number
  /** The list of the current tab. */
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
  /** True while the other tabs are searched for rows: nobody has asked for those, so their refusals aren't shown. */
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
