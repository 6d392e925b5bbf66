import { ref } from 'vue'
import { usePage } from '@/platform/pages'

/** The whole seconds left of `startTime`. Every tick reads the clock, since a hidden tab's timers doze. */
export function useCountDown(startTime: number, finished: () => void) {
  const page = usePage()
  const end = Date.now() + startTime * 1000
  const left = ref(startTime)
  let stop = () => {}

  function tick() {
    stop()
    if (left.value <= 0) return
    const ms = Math.max(0, end - Date.now())
    left.value = Math.ceil(ms / 1000)
    if (ms) stop = page.later(ms % 1000 || 1000, tick)
    else finished()
  }

  tick()
  page.onShow(tick)
  return left
}
