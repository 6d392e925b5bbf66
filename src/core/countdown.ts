/** Countdowns by the clock: a hidden tab's timers doze, and those of a busy phone come late. */
import { reactive } from 'vue'
import type { Off } from '@/platform/basics'
import { type ThisPage, usePage } from '@/platform/pages'

/** Tells the whole seconds until `end`, at once and whenever one has passed. The last that it tells is 0. */
export function countDown({ later }: Pick<ThisPage, 'later'>, end: number, tell: (secondsLeft: number) => unknown): Off {
  let stop: Off = () => {}
  function tick() {
    const ms = Math.max(0, end - Date.now())
    if (ms) stop = later(ms % 1000 || 1000, tick)
    tell(Math.ceil(ms / 1000))
  }
  tick()
  return () => stop()
}

/** Counts the seconds down to `over`. `start` begins it, also anew, and it ends with its page. */
export function useCountdown(over?: () => unknown) {
  const page = usePage()
  let end = 0
  let stop: Off = () => {}

  const countdown = reactive({
    left: 0,
    running: false,
    start(seconds: number) {
      end = Date.now() + seconds * 1000
      countdown.running = true
      follow()
    },
    /** `left` stays as it is. */
    stop() {
      stop()
      countdown.running = false
    },
  })

  function follow() {
    stop()
    if (!countdown.running) return
    stop = countDown(page, end, left => {
      countdown.left = left
      if (left) return
      countdown.running = false
      over?.()
    })
  }

  page.onShow(follow)
  return countdown
}

export type RunningCountdown = ReturnType<typeof useCountdown>
