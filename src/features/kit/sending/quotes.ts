/** A text that quotes another message carries it in `cloudCustomData`, in place of its mark. */
import { type ImMessage, Mark } from '@/platform/im/types'
import { readJson } from '@/platform/routes'
import { wordsOf } from './signalTexts'

export type Quoted = Partial<
  Pick<ImMessage, 'ID' | 'from' | 'avatar' | 'nameCard' | 'nick' | 'type' | 'conversationType' | 'cloudCustomData'>
> & {
  payload?: object
}

interface QuoteEnvelope {
  type: 'quote'
  quoteMessage: Quoted
  /** The mark that the text would have had. */
  originalData: string
}

/**
 * The envelope with the quoted message. What that message quotes itself is left out: an answer to an answer would carry
 * all messages before it. So are the words of a message that burns after reading, as a quote never burns.
 */
export function quoting(quoted: Quoted, originalData: string) {
  const { ID, from, avatar, nameCard, nick, type, payload } = quoted
  const burns = quoted.conversationType === 'C2C' && quoted.cloudCustomData === Mark.burn
  const quoteMessage = { ID, from, avatar, nameCard, nick, type, payload: burns ? { text: '[阅后即焚]' } : payload }
  return JSON.stringify({ type: 'quote', quoteMessage, originalData } satisfies QuoteEnvelope)
}

const WITHDRAWN = { type: 'TIMTextElem', payload: { text: '消息已撤回' } } as const

interface Quoting {
  quoteMessage?: Quoted
  cloudCustomData?: string
}

function opened(text: string | undefined) {
  const envelope = readJson<Partial<QuoteEnvelope>>(text)
  return envelope?.type === 'quote' ? envelope.quoteMessage : undefined
}

/** The message that this one quotes. A row of the mirror keeps the message itself in `info`. */
export const quoteIn = ({ quoteMessage, cloudCustomData, info }: Quoting & { info?: Quoting }) =>
  quoteMessage ?? info?.quoteMessage ?? opened(info?.cloudCustomData) ?? opened(cloudCustomData)

export const quotedName = ({ nameCard, nick }: Quoted) => nameCard || nick || '未知'

export const quotedWords = ({ type, payload }: Quoted) =>
  type === 'TIMTextElem' ? wordsOf((payload as { text?: string } | undefined)?.text) : '[非文本消息]'

/** The mark of an answer, without the words that it quotes where their author has taken them back. */
export function withoutWords(mark: string | undefined, isRevoked: (id: string) => boolean) {
  const envelope = readJson<Partial<QuoteEnvelope>>(mark)
  const quoted = envelope?.type === 'quote' ? envelope.quoteMessage : undefined
  if (!quoted?.ID || !isRevoked(quoted.ID)) return mark
  return JSON.stringify({ ...envelope, quoteMessage: { ...quoted, ...WITHDRAWN } })
}
