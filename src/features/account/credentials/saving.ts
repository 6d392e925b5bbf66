import { succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { toast, type ToastOptions, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'

export interface Ending extends Pick<ToastOptions, 'icon'> {
  done: string
  /** Stands before the server's words. */
  failed: string
  /** How many pages close. */
  backs?: number
  /** Instead of closing pages. */
  leave?: () => unknown
  /** From the success to leaving. */
  ms?: number
  /** The loading indicator's words. */
  busy?: string
}

/** Sends a form until it has been accepted once, says how it went, and leaves a moment after a success. */
export function useSaving<Fields>(send: (fields: Fields) => Promise<Outcome>, ending: Ending) {
  const { done, failed, backs, leave, icon, ms = 2000, busy = '' } = ending
  const page = usePage()
  let saved = false

  return oneAtATime(async (fields: Fields) => {
    if (saved) return
    saved = succeeded(await withLoading(busy, send(fields)), { refused: reason => toast(failed + reason) })
    if (saved) {
      void toast(done, { icon })
      page.later(ms, () => (leave ? page.isOnTop() && leave() : page.close(backs)))
    }
    return saved
  })
}
