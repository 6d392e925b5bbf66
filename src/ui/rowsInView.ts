import { onScopeDispose, type ShallowRef, watch } from 'vue'
import type { Paging } from '@/core/paging'

const NEAR = 300
const isNear = ({ top, bottom }: DOMRect) => top < innerHeight + NEAR && bottom > -NEAR
/** Where a row stands, or its group where that is far away: asking for the row itself would lay the group out. */
function placeOf(row: Element) {
  const around = row.parentElement!.getBoundingClientRect()
  return isNear(around) ? row.getBoundingClientRect() : around
}

/** Lets a list read again only those of its pages that are in view. `rows` gives a row's element. */
export function useRowsInView(
  list: () => Paging<unknown>,
  box: Readonly<ShallowRef<HTMLElement | null>>,
  rows: () => ((index: number) => Element | undefined) | null | undefined,
) {
  /** Whether some of these rows are in view, also while another page covers this one. Undefined while none are drawn. */
  function shows(from: number, to: number) {
    const row = box.value?.offsetHeight ? rows() : undefined
    if (!row) return undefined
    const [first, last] = [row(from), row(Math.min(to, list().rows.length) - 1)]
    if (!first || !last) return false
    return placeOf(first).top < innerHeight + NEAR && placeOf(last).bottom > -NEAR
  }

  watch(list, (now, _, onEnd) => onEnd(now.drawnBy(shows)), { immediate: true })
  watch(
    () => list().state,
    () => list().moved(),
    { flush: 'post' },
  )
  const scrolled = ({ target }: Event) => target instanceof Node && target.contains(box.value) && list().moved()
  document.addEventListener('scroll', scrolled, { capture: true, passive: true })
  onScopeDispose(() => document.removeEventListener('scroll', scrolled, { capture: true }))
}
