/** Burn-after-reading, on the side of who receives. */
import { onScopeDispose, reactive } from 'vue'
import { listOf, quietly } from '@/core/answers'
import { currentMember } from '@/core/session'
import { im, Mark } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { readJson } from '@/platform/routes'
import { storage } from '@/platform/storage'
import { editRecord, type MessageRow } from './api'
import type { ChatHistory } from './history'

/** The longest text that reads for 10, 20, 30 and 40 seconds. */
const LENGTHS = [20, 40, 80, 120]

export function readingSeconds(message: MessageRow) {
  const length = message.type === 'TIMTextElem' ? message.payload.text?.length : 0
  return length ? 10 * (1 + LENGTHS.filter(most => length > most).length) : 60
}

export type BurnState = 'unopened' | 'reading' | 'burnt'

export function useBurning(history: ChatHistory) {
  const page = usePage()
  const key = `Chat_${currentMember()?.id}_${history.conversationID}`
  const saved = listOf(readJson<{ ID: string; js: number }[]>(storage.get<string>(key))).filter(entry => entry?.js >= 0)
  /** The seconds left of each message that is being read. */
  const left = reactive(new Map(saved.map(({ ID, js }) => [ID, Number(js)])))

  function save() {
    if (left.size) storage.set(key, JSON.stringify([...left].map(([ID, js]) => ({ ID, js }))))
    else storage.remove(key)
  }

  const burning = reactive({
    left,
    /** No reading time passes while the chat is covered. */
    running: true,

    stateOf({ ID, conversationType, flow, cloudCustomData }: MessageRow): BurnState | undefined {
      if (conversationType !== 'C2C') return undefined
      if (cloudCustomData === Mark.burnt) return 'burnt'
      if (flow === 'in' && cloudCustomData === Mark.burn) return left.has(ID) ? 'reading' : 'unopened'
    },
    open: (message: MessageRow) => void left.set(message.ID, readingSeconds(message)),
    end(message: MessageRow) {
      const burnt = { cloudCustomData: Mark.burnt }
      left.delete(message.ID)
      history.change(message.ID, row => ({ ...row, ...burnt }))
      void quietly(im.modify({ ...(message.info ?? message), ...burnt }))
      void quietly(editRecord({ id: message.ID, param: JSON.stringify(burnt) }))
    },
  })

  page.onShow(() => (burning.running = true))
  page.onHide(() => {
    burning.running = false
    save()
  })
  onScopeDispose(save)
  return burning
}
