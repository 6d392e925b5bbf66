import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'

/** A live plays on under other pages, until something else is to be heard there. It is back when the viewer is. */
export function useGivingWay(stop: () => unknown, resume: () => unknown) {
  const page = usePage()
  let silent = false
  events.on('sound_taken', () => {
    if (page.isOnTop() || silent) return
    silent = true
    stop()
  })
  page.onShow(() => {
    if (silent) resume()
    silent = false
  })
}
