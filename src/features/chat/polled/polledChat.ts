/** A plain text chat that does without messaging: it asks the server for news while it is in front. */
import { nextTick, shallowReactive } from 'vue'
import { type Judging, listOf, quietly, signInAgain, succeeded } from '@/core/answers'
import { passes } from '@/core/checks'
import { pushToMember } from '@/core/reports'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { type Off, same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { polledHistory, type PolledMessage, polledNews, sendPolled } from './api'

const PAGE_SIZE = 20
const POLL_EVERY = 3000
const PUSH_KIND = 9
const JUDGING: Judging = { loggedOut: answer => signInAgain(answer, () => toast('您未登录')) }

/** `scroller` holds the messages. */
export function usePolledChat(peer: string, scroller: () => HTMLElement | null) {
  const page = usePage()
  const chat = shallowReactive({
    /** Oldest first. */
    messages: [] as PolledMessage[],
    text: '',
    ended: false,
    busy: false,
    older,
    send: oneAtATime(send),
  })

  /** The messages added at the end. They shift the server's pages: the older ones repeat as many rows that are shown. */
  let added = 0
  let taken = 0
  let stopPolling: Off | undefined

  /** Changes the messages, and keeps the list `fromEnd` px from its end. */
  async function show(messages: PolledMessage[], fromEnd = 0) {
    chat.messages = messages
    await nextTick()
    const list = scroller()
    if (list) list.scrollTop = list.scrollHeight - fromEnd
  }

  async function older() {
    if (chat.ended || chat.busy) return
    chat.busy = true
    const shownBefore = taken + added
    const asked = Math.floor(shownBefore / PAGE_SIZE) + 1
    const answer = await polledHistory({ to_member_id: peer, page: asked, num: PAGE_SIZE }).finally(() => (chat.busy = false))
    const rows = succeeded(answer, JUDGING) ? listOf(answer.response_data?.list) : []
    const unseen = rows
      .slice(0, Math.max(0, rows.length - (shownBefore % PAGE_SIZE)))
      .filter(row => !chat.messages.some(({ id }) => same(id, row.id)))
    taken += unseen.length
    chat.ended = rows.length < PAGE_SIZE
    const { scrollHeight = 0, scrollTop = 0 } = scroller() ?? {}
    await show([...unseen, ...chat.messages], shownBefore ? scrollHeight - scrollTop : 0)
  }

  const append = (messages: Omit<PolledMessage, 'id'>[]) =>
    show([...chat.messages, ...messages.map(message => ({ ...message, id: `added-${++added}` }))])

  const poll = oneAtATime(async () => {
    const answer = await quietly(polledNews({ member_id: peer }))
    if (!answer || !succeeded(answer, JUDGING) || same(answer.response_data?.count, 0)) return
    await append(listOf(answer.response_data?.list).map(({ content, member_thumb }) => ({ type: 0, content, member_thumb })))
  })

  async function send() {
    const content = chat.text
    if (!passes([content, '请输入内容']) || !succeeded(await sendPolled({ to_member_id: peer, content }), JUDGING)) return
    // What was typed while it was on its way stays.
    if (chat.text.startsWith(content)) chat.text = chat.text.slice(content.length)
    void pushToMember(peer, PUSH_KIND)
    await append([{ type: 1, content, member_thumb: currentMember()?.head_img }])
  }

  page.onShow(() => {
    stopPolling?.()
    stopPolling = page.every(POLL_EVERY, poll)
    return older()
  })
  page.onHide(() => stopPolling?.())

  return chat
}
