import { nextTick, ref, watch } from 'vue'
import type { VirtualizerHandle } from 'virtua/vue'
import { type Off, PlatformError } from '@/platform/basics'

/** In px. */
const NEAR_END = 40
const NEAR_TOP = 400

/** What a `HistoryList` shows. */
export interface Scrollback<Row extends { ID: string }> {
  /** Oldest first. A list is replaced, not changed. */
  rows: Row[]
  /** The newest page has come. */
  loaded: boolean
  isCompleted: boolean
  busy: boolean
  /** Why the page that was asked for last didn't come. */
  failure: string
  newest(): unknown
  older(): unknown
  on(event: 'wantsEnd', fn: () => unknown): Off
}

/** Reads the pages of a conversation. Only the answer to the latest request counts. */
export function usePages(into: () => Pick<Scrollback<{ ID: string }>, 'busy' | 'failure'>) {
  let question = 0
  return {
    /** Gives nothing when the request has failed, or when a later one has followed it. */
    async read<Page>(page: Promise<Page>) {
      const mine = ++question
      Object.assign(into(), { busy: true, failure: '' })
      const given = await page.catch((error: unknown) => {
        if (error instanceof PlatformError) return error
        throw error
      })
      if (mine !== question) return
      Object.assign(into(), { busy: false, failure: given instanceof PlatformError ? given.message : '' })
      if (!(given instanceof PlatformError)) return given
    },
    forget: () => void question++,
  }
}

/** Keeps the list at its end until the reader scrolls up, and asks for older pages before they reach the top. */
export function useScrolling<Row extends { ID: string }>(
  history: Scrollback<Row>,
  scroller: () => HTMLElement | null,
  list: () => VirtualizerHandle | null,
) {
  /** The rows that were added last stand at the top, before the others. */
  const shift = ref(false)
  let atEnd = true
  let lastOffset = 0

  async function toEnd() {
    atEnd = true
    await nextTick()
    list()?.scrollToIndex(history.rows.length - 1, { align: 'end' })
  }

  function scrolled(offset: number) {
    const { scrollHeight = 0, clientHeight = 0 } = scroller() ?? {}
    // Rows that grow move the end away too: only a move upwards is the reader's.
    if (scrollHeight - clientHeight - offset < NEAR_END) atEnd = true
    else if (offset < lastOffset) atEnd = false
    if (offset < NEAR_TOP && offset < lastOffset && !history.failure) void history.older()
    lastOffset = offset
  }

  watch(
    () => history.rows,
    (rows, before) => (shift.value = rows[0]?.ID !== before[0]?.ID && rows.at(-1)?.ID === before.at(-1)?.ID),
    { flush: 'sync' },
  )
  history.on('wantsEnd', toEnd)

  return { shift, scrolled, resized: () => void (atEnd && toEnd()) }
}
