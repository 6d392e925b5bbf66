/** What the chat window has written and messaging hasn't confirmed. It outlasts the window, but not the login. */
import { shallowReactive } from 'vue'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { emitter } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im, type ImMessage } from '@/platform/im'
import { deliver, type FromWindow, whyNotSent } from './send'

export interface Unsent {
  message: ImMessage
  failed: boolean
  /** How much of its file is uploaded. */
  percent?: number
}

/** By the message's `ID`. */
export const outbox = shallowReactive(new Map<string, Unsent>())
export const outboxNews = emitter<{ sent: [ImMessage]; failed: [ImMessage, error: unknown] }>()
events.on('login_ended', () => outbox.clear())

export function noteUnsent(id: string, change: Partial<Unsent>) {
  const unsent = outbox.get(id)
  if (unsent) outbox.set(id, { ...unsent, ...change })
}

/** Sends a message of the chat window, also one that has failed before. */
export async function post(message: ImMessage, fromWindow: FromWindow) {
  if (outbox.get(message.ID)?.failed === false) return
  outbox.set(message.ID, { message, failed: false })
  try {
    await handleLogin(currentMember())
    if (!outbox.has(message.ID)) return
    // What was written before messaging had logged in names no sender yet.
    const sent = await deliver({ ...message, from: message.from || im.userId }, fromWindow)
    outbox.delete(message.ID)
    outboxNews.emit('sent', sent)
  } catch (error) {
    // Only the confirmation may have been lost, and the history has shown the message since.
    if (!outbox.has(message.ID)) return
    noteUnsent(message.ID, { failed: true })
    void toast(whyNotSent(error))
    outboxNews.emit('failed', message, error)
  }
}
