/** What client and service say to each other over the socket, as JSON. */
import type { Conversation, Groups, Im, ImMessage, ImProfile } from './types'

export interface Login {
  appId: number
  userId: string
  signature: string
  /** The tabs of one browser name the same device. */
  device: string
  tab: string
  /** A page at a computer that has its own sign-in: it ends no phone's login. */
  beside?: boolean
  /** After a cut line: the last `position` heard. What was missed since is told again. */
  since?: number
}

type AsInTheClient = Pick<
  Im,
  | 'send'
  | 'modify'
  | 'history'
  | 'markRead'
  | 'conversations'
  | 'conversation'
  | 'pin'
  | 'mute'
  | 'clear'
  | 'deleteConversation'
  | 'online'
  | 'profiles'
  | 'blocked'
  | 'updateProfile'
>
type GroupOperations = { [Name in Exclude<keyof Groups, 'watch'> as `groups.${Name}`]: Groups[Name] }

export interface Operations extends AsInTheClient, GroupOperations {
  login(login: Login): Promise<{ profile: ImProfile; conversations: Conversation[]; missed: ImMessage[]; position: number }>
  ping(): Promise<void>
  revoke(id: string): Promise<void>
  remove(id: string): Promise<void>
  sendReceipts(ids: string[]): Promise<void>
  readers(id: string, read: boolean): Promise<string[]>
}
export type Operation = keyof Operations
export type ResultOf<Name extends Operation> = Awaited<ReturnType<Operations[Name]>>

export interface Question {
  id: number
  operation: Operation
  /** An argument that was left out arrives as `null`. */
  args: unknown[]
}

export interface Reply {
  id: number
  result?: unknown
  error?: { code: number; message: string }
}

/** What the service says unasked. */
export type News =
  | { news: 'received'; messages: ImMessage[]; position: number }
  | { news: 'sent' | 'modified' | 'revoked'; messages: ImMessage[] }
  | { news: 'conversations'; conversations: Conversation[] }
  | { news: 'kickedOut' }
