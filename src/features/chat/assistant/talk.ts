/** The conversation with the assistant: its history, one question at a time, and the reply that grows. */
import { shallowReactive } from 'vue'
import { listOf, reasonOf, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { renewAtLogin } from '@/core/loading'
import { currentMember, signedIn } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { usePages } from '@/features/chat/history/scrolling'
import { emitter, PlatformError, same } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { addressOf, http } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { getTokenStorage, storage } from '@/platform/storage'
import { aiHistory, type AiChatMessage, clearAiHistory, DEFAULT_MODEL, REPLY_PATH } from './api'
import { replyReader } from './replyStream'

const PAGE_SIZE = 20
const QUESTIONS_A_VISIT = 100_000
const MODEL_KEY = 'ai_model'

export type TalkEntry = AiChatMessage & { ID: string }

export const isReply = (entry?: AiChatMessage) => same(entry?.isAi, 1)

export function useTalk() {
  const { on, emit } = emitter<{ wantsEnd: [] }>()
  const toEnd = () => emit('wantsEnd')
  let made = 0
  /** An entry changes by itself: while a reply grows, nothing but its own row is drawn. */
  const entryOf = (message: AiChatMessage): TalkEntry =>
    shallowReactive({ ...message, ID: message.id == null ? `here ${++made}` : String(message.id) })

  const talk = shallowReactive({
    model: storage.get<string>(MODEL_KEY) || DEFAULT_MODEL,
    /** How the last reply that was asked for stands. */
    reply: 'none' as 'none' | 'running' | 'failed',
    rows: [] as TalkEntry[],
    /** A question waits for its reply, so no other can be asked. Once that has failed, another can. */
    get pending(): boolean {
      return this.reply === 'running' || (this.reply === 'none' && this.rows.length > 0 && !isReply(this.rows.at(-1)))
    },
    loaded: false,
    isCompleted: false,
    busy: false,
    failure: '',
    on,
    newest,
    older,
    ask,
    answer,
    clear: oneAtATime(clear),
    choose,
  })

  /** Rises with each new or emptied conversation, so that a late reply to an earlier one is dropped. */
  let conversation = 0
  const pages = usePages(() => talk)
  let questionsLeft = QUESTIONS_A_VISIT

  function begin() {
    conversation++
    pages.forget()
    Object.assign(talk, { rows: [], reply: 'none', loaded: false, isCompleted: false, busy: false, failure: '' })
  }

  async function page(number: number) {
    const answer = await aiHistory({ page: number, limit: PAGE_SIZE, model: talk.model })
    // The list shows the reason.
    if (!succeeded(answer, { refused() {} })) throw new PlatformError('refused', reasonOf(answer))
    return listOf(answer.data)
  }

  /** Newest first. */
  async function load(number: number) {
    const rows = await pages.read(page(number))
    if (rows) talk.isCompleted = rows.length < PAGE_SIZE
    return rows
  }

  const answered = renewAtLogin(newest)

  async function newest() {
    begin()
    const rows = await load(1)
    answered()
    if (!rows) return
    Object.assign(talk, { rows: rows.map(entryOf).reverse(), loaded: true })
    toEnd()
    // The last question may have been left before its reply came.
    if (talk.pending) void answer()
  }

  async function older() {
    if (!talk.loaded || talk.busy || talk.isCompleted) return
    // What was said here meanwhile has moved the server's pages on. Questions without a whole reply may not have reached it.
    const answered = talk.rows.filter((row, index) => isReply(row) || isReply(talk.rows[index + 1]))
    const shown = answered.length - (talk.reply !== 'none' && isReply(talk.rows.at(-1)) ? 2 : 0)
    const rows = await load(Math.floor(shown / PAGE_SIZE) + 1)
    const known = new Set(talk.rows.map(({ ID }) => ID))
    const unseen = rows?.slice(shown % PAGE_SIZE).filter(({ id }) => !known.has(String(id)))
    if (unseen?.length) talk.rows = [...unseen.map(entryOf).reverse(), ...talk.rows]
  }

  /** True when the question is on its way. */
  function ask(content: string) {
    const mayAsk = passes(
      [questionsLeft > 0, '免费次数已用完'],
      [!talk.pending, 'Ai 正在回复中不能发送'],
      [content.trim(), '请输入你的问题'],
    )
    if (!mayAsk || !signedIn()) return false
    questionsLeft--
    const { head_img, nickname, id: member_id } = currentMember() ?? {}
    talk.rows = [...talk.rows, entryOf({ isAi: 0, content, create_time: Date.now(), head_img, nickname, member_id })]
    void answer()
    return true
  }

  /** Asks for the reply to the last question, and removes what there is of one that broke off. */
  async function answer() {
    if (talk.reply === 'running') return
    const mine = conversation
    if (isReply(talk.rows.at(-1))) talk.rows = talk.rows.slice(0, -1)
    talk.reply = 'running'
    toEnd()

    let reply: TalkEntry | undefined
    let refused = false
    const reader = replyReader({
      text(piece) {
        if (mine !== conversation) return
        if (reply) return void (reply.content += piece)
        reply = entryOf({ isAi: 1, content: piece, create_time: Date.now() })
        talk.rows = [...talk.rows, reply]
      },
      refused(outcome) {
        refused = true
        if (mine === conversation) succeeded(outcome)
      },
    })
    const form = { access_token: getTokenStorage(), msg: talk.rows.at(-1)?.content ?? '', model: talk.model }
    try {
      await http.stream({ url: addressOf('main', REPLY_PATH), form, onText: reader.read })
      reader.close()
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      refused = true
      if (mine === conversation) void toast('网络请求失败')
    }
    if (mine === conversation) talk.reply = reply && !refused ? 'none' : 'failed'
  }

  async function clear() {
    if ((await modal({ title: '确认要清空聊天记录？', text: '本操作不可撤销' })) !== 'ok') return
    if (!succeeded(await withLoading('', clearAiHistory({ model: talk.model })))) return
    begin()
    Object.assign(talk, { loaded: true, isCompleted: true })
    void toast('清空成功', { icon: 'success' })
  }

  function choose(model: string) {
    storage.set(MODEL_KEY, model)
    if (model === talk.model) return
    talk.model = model
    void newest()
  }

  usePage().onLoad(newest)
  return talk
}

export type Talk = ReturnType<typeof useTalk>
