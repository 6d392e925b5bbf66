import { onScopeDispose } from 'vue'

const WITHIN_MS = 300
const WITHIN_PX = 30

/**
 * Drops the second half of a double tap where the control that took the first is gone: it would hit what has come in its
 * place, such as “收藏” where “发送” was. Ends with the calling scope.
 */
export function dropStrayTaps() {
  let last: { control: Element | null; at: number; x: number; y: number } | undefined

  function tapped(event: MouseEvent) {
    const { target, detail, timeStamp: at, clientX: x, clientY: y } = event
    // A click by a key has no position, and its `detail` is 0.
    if (!detail || !(target instanceof Element)) return
    const isSecond = last && at - last.at < WITHIN_MS && Math.hypot(x - last.x, y - last.y) < WITHIN_PX
    if (isSecond && last?.control?.isConnected === false) {
      event.stopPropagation()
      event.preventDefault()
    }
    last = { control: target.closest('button, a'), at, x, y }
  }

  document.addEventListener('click', tapped, true)
  onScopeDispose(() => document.removeEventListener('click', tapped, true))
}
