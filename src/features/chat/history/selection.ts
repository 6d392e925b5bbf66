import { type Ref, watch } from 'vue'
import { usePage } from '@/platform/pages'

/** In ms: a selection counts once it has rested, or soon after the finger has let go of it. */
const AT_REST = 600
const LET_GO = 100

export const clearSelection = () => document.getSelection()?.removeAllRanges()

function selectedIn(element: Element) {
  const selection = document.getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
  return range?.toString().trim() && element.contains(range.commonAncestorContainer) ? range.cloneRange() : undefined
}

/** Reports the text that is selected inside the element, and nothing when none is. */
export function useSelection(element: Readonly<Ref<Element | null>>, report: (selected?: Range) => void) {
  const page = usePage()
  watch(element, (within, _, onEnd) => {
    if (!within) return
    let cancel = () => {}
    const checkAfter = (ms: number) => () => {
      cancel()
      cancel = page.later(ms, () => report(selectedIn(within)))
    }
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('selectionchange', checkAfter(AT_REST), { signal })
    for (const end of ['touchend', 'mouseup']) document.addEventListener(end, checkAfter(LET_GO), { signal, capture: true })
    within.addEventListener('contextmenu', event => event.preventDefault(), { signal })
    onEnd(() => (cancel(), listening.abort()))
  })
}
