import { ref } from 'vue'
import { toast, type ToastOptions, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { reasonOf, succeeded } from './answers'
import { type Check, passes } from './checks'
import type { Outcome } from './endpoints'
import { oneAtATime } from './taps'

export interface SavingOptions<Args extends unknown[] = [], A = Outcome> extends Pick<ToastOptions, 'icon' | 'mask'> {
  checks?: (...fields: Args) => Check[]
  /** The loading indicator's words. */
  busy?: string
  /** What an answer must hold besides its code to count as a success. */
  proof?: (answer: A) => unknown
  /** Stands before the server's words for a refusal. */
  failed?: string
  /** Runs as soon as the server has accepted. */
  accepted?: (answer: A, ...fields: Args) => unknown
  /** What is said after a success; otherwise the server's words. */
  done?: string
  /** Milliseconds from the success to leaving, or a rule for them by the answer. With `mask`, the toast blocks taps so long. */
  ms?: number | ((answer: A) => number)
  /** How many pages close. */
  backs?: number
  /** Instead of closing pages, and only while this one is on top. */
  leave?: () => unknown
}

/**
 * Sends a form until it has been accepted once, says how it went, and leaves a moment after a success. `save` gives true
 * for a success. A `send` that gives no answer has sent nothing, and has said why.
 */
export function useSaving<Args extends unknown[], A extends Outcome>(
  send: (...fields: Args) => Promise<A | undefined>,
  o: SavingOptions<Args, NoInfer<A>> = {},
) {
  const { busy = '', failed = '', icon, mask } = o
  const page = usePage()
  const saved = ref(false)

  const save = oneAtATime(async (...fields: Args) => {
    if (saved.value || !passes(...(o.checks?.(...fields) ?? []))) return false
    const answer = await withLoading(busy, send(...fields))
    const refused = (reason: string) => toast(failed + reason)
    if (!answer || !succeeded(answer, { refused })) return false
    if (o.proof && !o.proof(answer)) return (refused(reasonOf(answer)), false)
    saved.value = true
    o.accepted?.(answer, ...fields)
    const ms = typeof o.ms === 'function' ? o.ms(answer) : (o.ms ?? 1000)
    void toast(o.done ?? answer.msg, { icon, ...(mask && { mask, ms }) })
    page.laterIfOnTop(ms, () => (o.leave ? o.leave() : page.close(o.backs)))
    return true
  })
  return { save, saved }
}
