import { ref } from 'vue'

/** In px: a shorter movement is a tap by an unsteady finger. */
const SLOP = 8

/**
 * Follows a finger or a mouse along one axis; `listeners` go on the element with `v-on`. Its `touch-action` must leave
 * that axis free, and a drag never ends in a click.
 */
export function useDrag(o: { enabled?(): boolean; vertical?(): boolean; released(by: number, ms: number): void }) {
  /** In px from where it began. */
  const by = ref(0)
  const held = ref(false)
  let from: PointerEvent | undefined
  let endedAt = -Infinity

  function end(event: PointerEvent) {
    if (from && held.value) {
      endedAt = event.timeStamp
      if (event.type === 'pointerup') o.released(by.value, event.timeStamp - from.timeStamp)
    }
    from = undefined
    held.value = false
    by.value = 0
  }

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (event.isPrimary && (o.enabled?.() ?? true)) from = event
    },
    pointermove(event: PointerEvent) {
      if (event.pointerId !== from?.pointerId || !event.buttons) return
      const [x, y] = [event.clientX - from.clientX, event.clientY - from.clientY]
      const [along, across] = o.vertical?.() ? [y, x] : [x, y]
      if (!held.value && Math.abs(along) < Math.max(SLOP, Math.abs(across))) return
      if (!held.value) (event.currentTarget as Element).setPointerCapture(event.pointerId)
      held.value = true
      by.value = along
    },
    // Left to the browser, a quick drag ends in a fling that moves nothing, and the next tap only stops that.
    touchmove(event: TouchEvent) {
      if (held.value && event.cancelable) event.preventDefault()
    },
    pointerup: end,
    pointercancel: end,
    clickCapture(event: MouseEvent) {
      if (event.timeStamp - endedAt < 50) event.stopPropagation()
    },
  }
  return { by, held, listeners }
}
