import { type Judging, quietly, SILENT, succeeded } from '@/core/answers'
import { pause } from '@/core/time'
import { device } from '@/platform/device'
import { hasToken } from '@/platform/storage'
import type { enterPresence } from './api'

/** By chat, the last word on whether this tab shows it. */
const lastWords = new Map<string, { where: typeof enterPresence }>()

/**
 * Tells the server that this tab shows a chat, or no longer does. Paid minutes pass only in front of both, so it is said
 * until the server has taken it or the next word has come, even when the page is gone. Only the first try tells of a refusal.
 */
export async function tellPresence(where: typeof enterPresence, position: string): Promise<void> {
  const word = { where }
  lastWords.set(position, word)
  let judging: Judging | undefined
  let wait = 5000
  while (hasToken() && lastWords.get(position) === word) {
    const answer = await quietly(where({ position, tab: device.tab }))
    const last = lastWords.get(position)!
    // On a slow line this word may have arrived after the next one, which then has to be said again.
    if (last.where !== where) return tellPresence(last.where, position)
    if (answer && succeeded(answer, judging)) return
    judging = SILENT
    await pause(wait)
    // A server that refuses for good is asked more rarely.
    if (answer) wait = Math.min(wait * 2, 20_000)
  }
}
