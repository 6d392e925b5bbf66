/** One open chat: who it is with, what it shows, and the way out for what is written in it. */
import { onScopeDispose, shallowReactive } from 'vue'
import { SILENT } from '@/core/answers'
import { knownMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { currentMember, signedIn } from '@/core/session'
import { unixNow } from '@/core/time'
import { useHistory } from '@/features/chat/history/history'
import { systemSource } from '@/features/chat/history/sources'
import { useBlocking } from '@/features/kit/people/blocking'
import { outboxNews, post } from '@/features/kit/sending/outbox'
import { presenceKey, targetOf } from '@/features/kit/sending/targets'
import { PlatformError, same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { type Conversation, im, ImCode, type ImMessage, SYSTEM_CONVERSATION, SystemNote } from '@/platform/im'
import { pages, usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import { enterPresence, leavePresence } from './api'
import { BARRED, useGroup } from './group'
import { usePair } from './pair'
import { tellPresence } from './presence'

const CONVERSATIONS = '/TUIKit/TUI-Conversation/conversation/conversation'
const ENDINGS: Partial<Record<number, keyof typeof BARRED>> = {
  [SystemNote.expelled]: 'removed',
  [SystemNote.dismissed]: 'disbanded',
}

export type Chat = ReturnType<typeof useChat>

export function useChat() {
  const page = usePage<'/TUIKit/TUI-Chat/chat'>()
  const { conversationID = '', isTarot, type = 0 } = page.query
  const to = targetOf(conversationID)
  const isSystem = conversationID === SYSTEM_CONVERSATION
  const history = useHistory(conversationID)
  const pair = to?.type === 'C2C' ? usePair(to.id, type, history) : undefined
  const group = to?.type === 'GROUP' ? useGroup(to.id, same(isTarot, 1), history) : undefined

  const chat = shallowReactive({
    to,
    history,
    pair,
    group,
    quota: (pair ?? group)?.quota,
    blocking: pair && useBlocking(to?.id),
    exists: !!to || isSystem,
    isService: !!pair && same(to?.id, settings.serviceAccount),
    conversation: undefined as Conversation | undefined,
    title() {
      const { remark, userProfile, groupProfile } = chat.conversation ?? {}
      if (isSystem) return '通知'
      if (chat.conversation) return pair ? remark || userProfile?.nick || '未知' : groupProfile?.name || '群聊'
      // Without a connection, the history still tells who a pair's peer is.
      return (pair && history.rows.findLast(row => row.flow === 'in')?.nick) || ''
    },
    /** A counsellor with a client, or the owner in their group. */
    isHost: (): boolean => pair?.certified ?? same(chat.conversation?.groupProfile?.ownerID, currentMember()?.id),
    send(message: ImMessage) {
      chat.quota?.spend()
      return deliver(message)
    },
    resend: (message: ImMessage) => deliver({ ...message, time: unixNow() }),
    /** A chat that a link has opened has no page below it. */
    leave: () => (pages.stack().length > 1 ? page.close() : page.isOnTop() && pages.replace(CONVERSATIONS)),
  })

  function deliver(message: ImMessage) {
    history.toLast(message)
    return post(message, { position: position(), groupName: chat.conversation?.groupProfile?.name })
  }

  const position = () => (to ? presenceKey(currentMember()?.id ?? '', to) : '')
  let shown = false
  /** Where the server was told that this chat is shown. */
  let told = ''
  /** Messaging had no connection when the chat was loaded, or at some time since. */
  let behind = false

  async function loadProfile() {
    try {
      chat.conversation = await im.conversation(conversationID)
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      group?.refused(error)
      if (error.code !== ImCode.noSuchUser) return
      void toast('用户不存在')
      page.later(350, chat.leave)
    }
  }

  async function loadFromMessaging() {
    await handleLogin(currentMember())
    behind = !im.ready
    await loadProfile()
    if (shown && to) void tellPresence(enterPresence, (told = position()))
    await (isSystem ? history.newest(systemSource()) : group?.load(chat.conversation?.groupProfile))
  }

  async function load() {
    history.addUnsent()
    await Promise.all([pair?.load(), loadFromMessaging()])
    // A pair's history may be read before messaging is connected: what arrives between the two is missing from it.
    const last = history.rows.at(-1)?.time ?? 0
    if (pair && history.loaded && Number(chat.conversation?.lastMessage.lastTime) > last) await history.newest()
    history.markRead()
  }

  page.onShow(async () => {
    shown = chat.exists && signedIn()
    if (shown && (await knownMember(SILENT))) await load()
  })

  function hidden() {
    if (told) void tellPresence(leavePresence, told)
    told = ''
    shown = false
  }
  page.onHide(hidden)
  onScopeDispose(hidden)

  // A renewed connection brings what has arrived meanwhile, but no other changes to messages; a first one brings nothing.
  im.on('notReady', () => (behind = true))
  im.on('ready', () => behind && shown && load())

  function ended(how: keyof typeof BARRED) {
    if (!page.isOnTop()) return
    void toast(BARRED[how])
    page.later(600, () =>
      pages.stack().at(-2)?.route === CONVERSATIONS ? page.close() : page.isOnTop() && pages.replace(CONVERSATIONS),
    )
  }

  im.on('received', async messages => {
    if (!group) return
    for (const { type, payload } of messages) {
      const how = type === 'TIMSystemElem' && same(payload.groupProfile?.groupID, to?.id) && ENDINGS[payload.operationType]
      if (how) return ended((group.barred = how))
    }
    // Any tip may mean another name, another role, or silence.
    if (!messages.some(one => one.conversationID === conversationID && one.type === 'TIMGroupTipElem')) return
    await loadProfile()
    await group.loadStanding(chat.conversation?.groupProfile)
  })
  outboxNews.on('failed', (message, error) => message.conversationID === conversationID && group?.refused(error))

  return chat
}
