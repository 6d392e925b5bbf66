import { reactive, ref, shallowRef } from 'vue'
import { quietly } from '@/core/answers'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { PlatformError, same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { im, ImCode, type ImMessage, type ImProfile, type RoomEvent } from '@/platform/im'
import { readJson } from '@/platform/routes'
import { settings } from '@/platform/settings'
import { recordRoomMessage, type RoomRecord } from './api'

export const Notice = { open: 3, present: 4, offer: 5, renewed: 9 } as const
const NOTICE_KIND = 'the_user'
const HISTORY_PAGE = 15

export interface RoomChatRow {
  id: string
  userName: string
  /** For an offer, the item's id and type joined by an underscore. */
  content: string
  /** "anchor": tagged as the counsellor's. */
  cmd?: 'anchor'
  msg_type: 'system' | 'user'
  /** An offer. */
  anniu?: 1
}

interface Listener {
  /** Somebody else has come into the room. */
  joined(member: ImProfile): void
  renewed(sn: string): void
}

const systemRow = (id: string, userName: string, content: string): RoomChatRow => ({ id, userName, content, msg_type: 'system' })

/** What is said in a room's group: its chat, its offers, and the notices by which the pages keep in step. */
export function useRoomMessages(roomId: string, record: () => Partial<RoomRecord>, listener: Listener) {
  const group = { type: 'GROUP', id: roomId } as const
  const welcome = reactive(systemRow('welcome', '小Quarni', '欢迎进入咨询室。'))
  const rows = ref([welcome])
  /** The others who read along. */
  const readers = shallowRef<ImProfile[]>([])
  let older: { cursor?: string } | undefined = {}

  async function loadReaders() {
    const members = await quietly(im.groups.members(roomId))
    if (members) readers.value = members.filter(({ userID }) => userID !== im.userId)
  }

  function addText(id: string, { userID, nick }: Omit<ImProfile, 'avatar'>, content: string) {
    if (same(userID, settings.serviceAccount)) return rows.value.push(systemRow(id, 'Quarnivox', content))
    const cmd = same(userID, record().to_member_id) ? 'anchor' : undefined
    rows.value.push({ id, userName: nick, content, cmd, msg_type: 'user' })
  }

  const addOffer = (id: string, userName: string, content: string) =>
    rows.value.push({ id, userName, content, cmd: 'anchor', msg_type: 'user', anniu: 1 })

  function heardNotice({ id, from, extension }: RoomEvent & { kind: 'custom' }) {
    const { type, txt } = readJson<{ type: unknown; txt: unknown }>(extension) ?? {}
    const sells = [record().to_member_id, record().from_id].some(seller => same(seller, from.userID))
    if (same(type, Notice.renewed)) listener.renewed(String(txt))
    if (same(type, Notice.offer) && sells) addOffer(id, from.nick, String(txt))
  }

  im.groups.watch(roomId, event => {
    if (event.kind === 'text') addText(event.id, event.from, event.text)
    if (event.kind === 'notice') rows.value.push(systemRow(event.id, 'Quarnivox', event.data))
    if (event.kind === 'custom' && event.data === NOTICE_KIND) heardNotice(event)
    if (event.kind !== 'entered' && event.kind !== 'left') return
    void loadReaders()
    const joined = event.kind === 'entered'
    rows.value.push(systemRow(event.id, event.from.nick, joined ? '进入咨询室' : '离开咨询室'))
    if (joined && event.from.userID !== im.userId) listener.joined(event.from)
  })

  // Who has come while the line was cut, as by a phone that slept, is told by no event.
  im.on('ready', loadReaders)

  /** The message as it was sent, or nothing. */
  async function send(message: ImMessage) {
    try {
      const sent = await im.send(message)
      void quietly(
        recordRoomMessage({ group_id: roomId, MsgType: sent.type, MsgContent: JSON.stringify(sent.payload), ID: sent.ID }),
      )
      return sent
    } catch (error) {
      if (!(error instanceof PlatformError)) throw error
      if (error.code === ImCode.muted) void toast('已被禁言')
    }
  }

  const notify = (type: number, txt: string) =>
    send(im.custom(group, { data: NOTICE_KIND, extension: JSON.stringify({ txt, type }) }))
  const ownName = () => currentMember()?.nickname ?? ''

  return {
    rows,
    readers,
    loadReaders,
    notify,
    welcome: (text: string) => void (welcome.content = text),
    /** A line that only this end sees. */
    tell: (text: string) => void rows.value.push(systemRow(`own ${rows.value.length}`, '小Quarni', text)),

    /** These two give true when it has been sent. */
    say: oneAtATime(async (text: string) => {
      const sent = await send(im.text(group, text))
      if (sent) addText(sent.ID, { userID: sent.from, nick: ownName() }, text)
      return !!sent
    }),
    offer: oneAtATime(async (reference: string) => {
      const sent = await notify(Notice.offer, reference)
      if (sent) addOffer(sent.ID, ownName(), reference)
      return !!sent
    }),

    loadOlder: oneAtATime(async () => {
      const page = older && (await quietly(im.history(`GROUP${roomId}`, older.cursor, HISTORY_PAGE)))
      if (!page) return
      older = page.isCompleted ? undefined : { cursor: page.nextReqMessageID }
      const texts = page.messageList.flatMap(({ ID, nick, type, payload }): RoomChatRow[] =>
        type === 'TIMTextElem' && !rows.value.some(row => row.id === ID)
          ? [{ id: ID, userName: nick, content: payload.text, msg_type: 'user' }]
          : [],
      )
      rows.value.unshift(...texts)
    }),
  }
}
