import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface AiChatMessage {
  id?: Numeric
  /** 0: the member's question. 1: the assistant's reply. */
  isAi: Numeric
  content?: string
  /** In milliseconds, or a date with its time. */
  create_time?: Numeric
  head_img?: string
  nickname?: string
  member_id?: Numeric
}

export interface AiModelOption {
  name: string
  /** The id by which requests name it. */
  model: string
}

/** The server keeps a conversation for each model. The newest entry comes first. */
export const aiHistory = main<PageFields & { model: string }, { data: AiChatMessage[] }>('/AiQiniu/list')
export const aiModels = main<void, { data: AiModelOption[] }>('/AiQiniu/modelList')
export const clearAiHistory = main<{ model: string }>('/AiQiniu/clear')

/** Answers with an event stream; it takes `access_token`, `msg` and `model`. */
export const REPLY_PATH = '/AiQiniu/stream'
export const DEFAULT_MODEL = 'gemini-2.5-flash'
