import { readJson } from '../routes'
import { createSocketIm } from './socketIm'
import type { Im, ImMessage } from './types'

export * from './types'

/**
 * The one place that chooses whose client speaks for the app. A second client serves the guests of a live page, as a tab of
 * its own: which chats this one shows is told by the first.
 */
export const createIm: (tab?: string) => Im = createSocketIm

export const im = createIm()

/** The record inside a one-to-one custom message that came in; `undefined` for any other message. */
export const incomingRecord = <T extends object>(message: ImMessage) =>
  message.conversationType === 'C2C' && message.flow === 'in' && message.type === 'TIMCustomElem'
    ? readJson<Partial<T>>(message.payload.data)
    : undefined
