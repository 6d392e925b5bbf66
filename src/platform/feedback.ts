import ActionSheet from './ActionSheet.vue'
import { PlatformError } from './basics'
import Modal from './Modal.vue'
import { overlay, overlays } from './overlays'
import { onLocalServer } from './settings'
import { stack } from './stack'
import { feedback, hideToast } from './toast'

export { feedback, hideToast, toast, type ToastOptions } from './toast'

export interface ModalOptions {
  title?: string
  text?: string
  ok?: string
  /** The second button's words; false leaves it out. */
  cancel?: string | false
  okColor?: string
  cancelColor?: string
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

/** Gives "dismissed" where the back key has closed it, which is not a yes. */
export const modal = async (o: ModalOptions) => (await overlay<'ok' | 'cancel'>(Modal, o)) ?? 'dismissed'

/** For a question that is asked before a step: true only for its yes button. */
export const agrees = async (question: string | ModalOptions) =>
  (await modal(typeof question === 'string' ? { text: question } : question)) === 'ok'

/**
 * Closes a question that has become pointless, without an answer. A notice stays until it is read, and a vendor's sheet, such as
 * that of a payment, isn't the app's to close.
 */
export function withdrawQuestion() {
  const shown = overlays.at(-1)
  if (shown?.view === Modal && (shown.props as ModalOptions).cancel !== false) shown.answer(null)
}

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
