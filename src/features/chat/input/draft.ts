import { reactive, shallowRef } from 'vue'
import { type Quoted, quoting } from '@/features/kit/sending/quotes'
import { im, type ImMessage, type SendOptions, type Target } from '@/platform/im'

export const LONGEST_TEXT = 120

/** The text that is being written, with its quote and its mentions. */
export function useMessageDraft() {
  const mentions = new Set<string>()
  const draft = reactive({
    text: '',
    quote: shallowRef<Quoted>(),

    add(more: string) {
      if (draft.text.length + more.length <= LONGEST_TEXT) draft.text += more
    },
    mention({ from, nameCard, nick }: ImMessage) {
      draft.add(`@${nameCard || nick || '未知'} `)
      mentions.add(String(from))
    },
    /** Gives the draft as a message, and empties it. */
    take(to: Target, { mark = '', receipt }: SendOptions) {
      const message = im.text(to, draft.text, {
        mark: draft.quote ? quoting(draft.quote, mark) : mark,
        mentions: mentions.size ? [...mentions] : undefined,
        receipt,
      })
      Object.assign(draft, { text: '', quote: undefined })
      mentions.clear()
      return message
    },
  })
  return draft
}
