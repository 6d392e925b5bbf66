/** The messages of one open conversation: its pages, and what arrives, changes and is withdrawn meanwhile. */
import { shallowReactive } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { outbox, outboxNews } from '@/features/kit/sending/outbox'
import { quoteIn } from '@/features/kit/sending/quotes'
import { emitter } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im, type ImMessage, Mark } from '@/platform/im'
import { usePage } from '@/platform/pages'
import { type MessageRow, type MirrorRow, revokeRecord } from './api'
import { asWithdrawn, isMessage, notAmong, senderName, withNewest } from './rows'
import { usePages } from './scrolling'
import type { Source } from './sources'

const FROM_CHAIN_PAGE = 369369

export type ChatHistory = ReturnType<typeof useHistory>

export function useHistory(conversationID: string) {
  const page = usePage()
  const { on, emit } = emitter<{ wantsEnd: [] }>()
  const isHere = (message: ImMessage) => message.conversationID === conversationID && !message.fleeting
  const history = shallowReactive({
    conversationID,
    /** Oldest first. */
    rows: [] as MirrorRow[],
    /** The newest page has come. */
    loaded: false,
    isCompleted: false,
    busy: false,
    /** Why the page that was asked for last didn't come. */
    failure: '',
    on,
    toEnd: () => emit('wantsEnd'),
    newest,
    older,
    append,
    addUnsent,
    toLast,
    markRead,
    change,
    remove,
    revoke: oneAtATime(revoke, row => row.ID),
  })

  let source: Source | undefined
  let cursor: Numeric = ''
  let pageNum = 1
  const pages = usePages(() => history)
  let watched = true
  /** The rows include the newest message of the conversation. */
  let upToDate = false
  page.onShow(() => (watched = true))
  page.onHide(() => (watched = false))

  async function ask(from: Source, ...which: Parameters<Source['page']>) {
    const given = await pages.read(from.page(...which))
    if (!given) return
    for (const { ID } of given.rows) outbox.delete(ID)
    if (watched) from.pageRead(given.rows, !which[0])
    return given
  }

  async function newest(from = source) {
    if (!from) return
    source = from
    upToDate = false
    const settled = new Set(history.rows.filter(({ ID }) => !outbox.has(ID)).map(({ ID }) => ID))
    const given = await ask(from, '')
    if (!given) return
    const { rows, keptOlder } = withNewest(history.rows, given.rows, given.isCompleted, ({ ID }) => !settled.has(ID))
    const moved = rows.at(-1)?.ID !== history.rows.at(-1)?.ID || !history.loaded
    Object.assign(history, { rows, loaded: true })
    upToDate = true
    if (!keptOlder) [cursor, pageNum, history.isCompleted] = [given.cursor, 1, given.isCompleted]
    if (moved) history.toEnd()
  }

  async function older() {
    if (!source || !history.loaded || history.busy || history.isCompleted) return
    const given = await ask(source, cursor, pageNum + 1)
    if (!given) return
    cursor = given.cursor
    pageNum++
    Object.assign(history, { rows: [...notAmong(given.rows, history.rows), ...history.rows], isCompleted: given.isCompleted })
  }

  function append(...messages: MirrorRow[]) {
    const added = notAmong(messages, history.rows)
    if (!added.length) return
    history.rows = [...history.rows, ...added]
    history.toEnd()
  }

  /** Only once the member is known: before that, they may be another's. */
  function addUnsent() {
    append(...[...outbox.values()].map(({ message }) => message).filter(isHere))
  }

  /** A message that is sent again moves to the end, where the others read it. */
  function toLast(message: MirrorRow) {
    history.rows = history.rows.filter(({ ID }) => ID !== message.ID)
    append(message)
  }

  /** Only while the page shows the newest messages: else some that nobody has seen would be reported as read. */
  function markRead() {
    if (watched && upToDate && im.ready) void quietly(im.markRead(conversationID))
  }

  function change(id: string, next: (row: MessageRow) => MirrorRow) {
    history.rows = history.rows.map(row => (row.ID === id && isMessage(row) ? next(row) : row))
  }

  function remove(row: MessageRow) {
    history.rows = history.rows.filter(({ ID }) => ID !== row.ID)
    void quietly(im.remove(row.info ?? row))
  }

  const ownName = () => currentMember()?.nickname ?? ''

  async function revoke(row: MessageRow) {
    const where = row.conversationType === 'GROUP' ? ({ type: 1, group_id: row.to } as const) : ({ type: 2 } as const)
    if (!succeeded(await revokeRecord({ id: row.ID, param: JSON.stringify({ isRevoked: true }), ...where }))) return
    await im.revoke(row.info ?? row)
    change(row.ID, listed => asWithdrawn(listed, ownName()))
    void toast('撤回成功')
  }

  im.on('received', batch => {
    const arrivals = batch.filter(isHere)
    if (!source || !arrivals.length) return
    // What arrives under another page, or while the app is in the back, is read when the chat shows again.
    if (watched && upToDate) {
      markRead()
      source.arrivalsRead(arrivals)
    }
    append(...arrivals.filter(source.shows))
  })

  im.on('sent', batch => void (source && append(...batch.filter(isHere).filter(source.shows))))

  im.on('modified', batch => {
    for (const changed of batch.filter(isHere)) {
      const { isPeerRead, readReceiptInfo, payload, cloudCustomData } = changed
      const isChain = changed.type === 'TIMCustomElem' && changed.payload.data === 'wordChain'
      const news = {
        isPeerRead,
        readReceiptInfo,
        ...(isChain && { payload }),
        ...((cloudCustomData === Mark.burnt || quoteIn(changed)) && { cloudCustomData }),
      }
      change(changed.ID, row => ({ ...row, ...news }) as MessageRow)
    }
  })

  im.on('revoked', batch => {
    for (const { ID, nick, nameCard } of batch.filter(isHere))
      change(ID, row => asWithdrawn(row, nick || nameCard || (row.flow === 'out' ? ownName() : senderName(row))))
  })

  outboxNews.on(
    'sent',
    sent => isHere(sent) && change(sent.ID, row => ({ ...sent, isPeerRead: row.isPeerRead || sent.isPeerRead })),
  )
  events.on('updeta_datas', ({ message, online_in }) => online_in === FROM_CHAIN_PAGE && isHere(message) && append(message))

  return history
}
