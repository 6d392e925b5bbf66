import { nextTick, shallowReactive } from 'vue'
import ActionSheet from './ActionSheet.vue'
import { PlatformError } from './basics'
import Modal from './Modal.vue'
import { overlay } from './overlays'
import { onLocalServer } from './settings'
import { type Page, stack } from './stack'

export interface ToastOptions {
  icon?: 'none' | 'success' | 'error'
  ms?: number
  /** Blocks taps while it shows. */
  mask?: boolean
  at?: 'center' | 'top' | 'bottom'
}

export interface ModalOptions {
  title?: string
  text?: string
  ok?: string
  /** false: one button. */
  cancel?: string | false
  okColor?: string
  cancelColor?: string
}

/** What the frame draws. */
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
    toastTimer = setTimeout(hideToast, o.ms ?? 1500)
  }
  return nextTick()
}

export function hideToast() {
  feedback.toast = null
}

export function loading(text = '', o: { mask?: boolean } = {}) {
  hideToast()
  feedback.loading = { text, ...o }
}

export function hideLoading() {
  feedback.loading = null
}

/** Shows the indicator until the work has settled, however it ends. Its mask blocks taps on the top page. */
export async function withLoading<T>(text: string, work: Promise<T>, { mask = true } = {}) {
  const mine = { text, mask, page: stack.at(-1) }
  feedback.working = [...feedback.working, mine]
  try {
    return await work
  } finally {
    feedback.working = feedback.working.filter(other => other !== mine)
  }
}

/** "dismissed" (the back key) is not a yes. */
export const modal = async (o: ModalOptions) => (await overlay<'ok' | 'cancel'>(Modal, o)) ?? 'dismissed'

/** For a question that is asked before a step: true only for its yes button. */
export const agrees = async (question: string | ModalOptions) =>
  (await modal(typeof question === 'string' ? { text: question } : question)) === 'ok'

export const actionSheet = (items: string[], title?: string) => overlay<number>(ActionSheet, { items, title })

/** Stands in for what only a phone or a vendor can do, by offering each possible answer. Never against real servers. */
export async function testSheet<T>(what: string, answers: Record<string, T>): Promise<T | null> {
  if (!onLocalServer()) throw new PlatformError('unavailable', `当前环境不支持${what}`)
  const chosen = await actionSheet(Object.keys(answers), `${what}（本地测试）`)
  return chosen === null ? null : (Object.values(answers)[chosen] as T)
}

export function hideKeyboard() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}
