/** What the chat window has written and messaging hasn't confirmed. It outlasts the window, and an expired login. */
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
events.on('login_ended', () => [...outbox.keys()].forEach(id => noteUnsent(id, { failed: true })))
events.on('member_left', () => outbox.clear())

export function noteUnsent(id: string, change: Partial<Unsent>) {
  const unsent = outbox.get(id)
  if (unsent) outbox.set(id, { ...unsent, ...change })
}

const isOnItsWay = (id: string) => outbox.get(id)?.failed === false

/** Sends a message of the chat window, also one that has failed before. */
export async function post(message: ImMessage, fromWindow: FromWindow) {
  if (isOnItsWay(message.ID)) return
  // A file that was being chosen may come when the login is over.
  outbox.set(message.ID, { message, failed: !currentMember() })
  try {
    await handleLogin(currentMember())
    if (!isOnItsWay(message.ID)) return
    // What was written before messaging had logged in names no sender yet.
    const sent = await deliver({ ...message, from: message.from || im.userId }, fromWindow)
    outbox.delete(message.ID)
    outboxNews.emit('sent', sent)
  } catch (error) {
    // Only the confirmation may have been lost, and the history has shown the message since.
    // Or the login has ended: its member is told that.
    if (!isOnItsWay(message.ID)) return
    noteUnsent(message.ID, { failed: true })
    void toast(whyNotSent(error))
    outboxNews.emit('failed', message, error)
  }
}
