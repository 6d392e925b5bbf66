import { ref } from 'vue'
import { succeeded } from '@/core/answers'
import { type Check, passes } from '@/core/checks'
import type { Outcome } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { toast, type ToastOptions, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'

interface Submission {
  checks(): Check[]
  /** Without an answer nothing was sent, and the member has been told why. */
  send(): Promise<Outcome | undefined>
  busy?: string
  done: string
  icon?: ToastOptions['icon']
  /** The confirmation blocks taps until the form goes. */
  mask?: boolean
  /** How long the confirmation can be read before the form goes. */
  ms?: number
  leave?(): unknown
}

/** A form that writes to the platform. It keeps its values on a refusal, and once accepted it can't be sent again. */
export function useSubmission({ checks, send, busy = '', done, icon = 'success', mask, ms = 1000, leave }: Submission) {
  const page = usePage()
  const sent = ref(false)

  const submit = oneAtATime(async () => {
    if (sent.value || !passes(...checks())) return
    const answer = await withLoading(busy, send())
    if (!answer || !succeeded(answer)) return
    sent.value = true
    void toast(done, { icon, ...(mask && { mask, ms }) })
    page.later(ms, leave ?? page.close)
  })
  return { submit, sent }
}

/** A feedback form's own words for each field that is left empty. With them, a message of any length will do. */
export type Lacking = Record<'content' | 'name' | 'mobile', string>

export const saysEnough = (content: string): Check => [content.trim() && content.length >= 5, '内容不少于5字！']
