/** Toasts and the loading indicator. The questions, which are components, stand elsewhere, so that this module stays light. */
import { nextTick, shallowReactive } from 'vue'
import { launch } from './launch'
import type { Page } from './stack'

export interface ToastOptions {
  icon?: 'none' | 'success' | 'error'
  ms?: number
  /** Blocks taps while it shows. */
  mask?: boolean
  at?: 'center' | 'top' | 'bottom'
  /** True at this moment only: it isn't kept for the return to the app. */
  momentary?: boolean
}

/** The toast, the loading indicator and the requests under way, as the app's frame draws them. */
export const feedback = shallowReactive({
  toast: null as (ToastOptions & { text: string }) | null,
  loading: null as { text: string; mask?: boolean } | null,
  working: [] as { text: string; mask: boolean; page?: Page }[],
})

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Replaces the toast before it and the loading indicator, and outlives its page. Resolves when it is up. */
export function toast(text: string | undefined, o: ToastOptions = {}) {
  if (text) {
    clearTimeout(toastTimer)
    feedback.loading = null
    feedback.toast = { ...o, text: String(text) }
    toastTimer = setTimeout(() => (launch.isAway() && !o.momentary) || hideToast(), o.ms ?? 1500)
  }
  return nextTick()
}

// What was told while the app was at the back is read on the return. The step that its mask covered is long over.
launch.on('front', () => void (feedback.toast && toast(feedback.toast.text, { ...feedback.toast, mask: false })))

export function hideToast() {
  feedback.toast = null
}
