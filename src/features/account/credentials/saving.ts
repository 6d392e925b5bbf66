import { succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { toast, type ToastOptions, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'

interface Ending extends Pick<ToastOptions, 'icon'> {
  done: string
  /** Stands before the server's words. */
  failed: string
  /** How many pages close. */
  backs?: number
}

/** Sends a form until it has been accepted once, says how it went, and leaves two seconds after a success. */
export function useSaving<Fields>(send: (fields: Fields) => Promise<Outcome>, { done, failed, backs, icon }: Ending) {
  const page = usePage()
  let saved = false

  return oneAtATime(async (fields: Fields) => {
    if (saved) return
    saved = succeeded(await withLoading('', send(fields)), { refused: reason => toast(failed + reason) })
    if (saved) {
      void toast(done, { icon })
      page.later(2000, () => page.close(backs))
    }
    return saved
  })
}
