/** Messages and conversations. `say` and `sayInGroup` are for the other features of the server. */
import type { Numeric } from '@/core/endpoints'
import { unixNow } from '@/core/time'
import { isChainTip } from '@/features/chat/chains/rules'
import { TIP } from '@/features/kit/sending/cards'
import { withoutWords } from '@/features/kit/sending/quotes'
import { type Content, type History, ImCode, type ImMessage, Mark } from '@/platform/im/types'
import { settings } from '@/platform/settings'
import { areApart, BLOCKED_BY_YOURSELF } from '../world/account/blocks'
import { memberById } from '../world/account/members'
import { verdictOn } from '../world/live/admission'
import { isMuted, roomByNumber } from '../world/live/lives'
import { counsellorById } from '../world/counselling/counsellors'
import { isForgedReferral } from '../world/counselling/needs'
import { textsOf } from '../world/counselling/profileTexts'
import { returnGifts } from '../world/money/givenCoupons'
import { blockListOf, exists, fail, invalid, tell } from './accounts'
import {
  audienceOf,
  conversationOf,
  isRoom,
  isSeenBy,
  messagesOf,
  type Place,
  placeOf,
  placesOf,
  records,
  type Stored,
} from './records'
import { contentOf } from './seed'
import { conversationsFor, isChain, isOwn, isSendable, isSignal, messageFor, withUnheard } from './views'

/** The account in whose name the servers speak. */
export const { SYSTEM_ACCOUNT } = settings
const REVOKABLE_SECONDS = 120
/** Begins the ids that the server gives. Members can't use it: chats would drop a later message with the same id as a double. */
const OWN_IDS = 'server-'
/** What is left of a message that was revoked or burnt. */
const NOTHING: Content = { type: 'TIMTextElem', payload: { text: '' } }

const tellConversations = (userId: string) =>
  tell(userId, () => ({ news: 'conversations', conversations: conversationsFor(userId) }))

/** Delivers a message to all who may read it. With `kept` false, as in live rooms, it isn't stored. */
export function post(said: Omit<Stored, 'position' | 'time' | 'ID'> & { ID?: string }, { kept = true } = {}) {
  const position = ++records().position
  const message: Stored = { ID: OWN_IDS + position, ...said, position, time: unixNow() }
  if (kept) records().messages.push(message)
  const listed = kept && !isSignal(message) && !(message.kind === 'GROUP' && isRoom(records().groups.get(message.to)))
  for (const userId of audienceOf(message)) {
    const messages = () => [messageFor(message, userId)]
    if (!isOwn(message, userId)) tell(userId, () => ({ news: 'received', messages: messages(), position }))
    if (!listed) continue
    if (isOwn(message, userId)) tell(userId, () => ({ news: 'sent', messages: messages() }))
    placeOf(userId, conversationOf(message, userId)).listed = true
    tellConversations(userId)
  }
  return message
}

/** A business message: the record travels as JSON text. */
export const custom = (data: object, extension = ''): Content => ({
  type: 'TIMCustomElem',
  payload: { data: JSON.stringify(data), description: '', extension },
})

export const say = (from: Numeric, to: Numeric, what: string | Content) =>
  post({ kind: 'C2C', from: String(from), to: String(to), content: contentOf(what), mark: Mark.keep })

export const sayInGroup = (from: Numeric, groupID: string, what: string | Content) =>
  post(
    { kind: 'GROUP', from: String(from), to: groupID, content: contentOf(what), mark: Mark.keep },
    { kept: !records().groups.get(groupID)?.live },
  )

/** Fails for a group that doesn't exist; that of a live room has an error code of its own. */
export const gone = (id: string) => fail(roomByNumber(id) ? ImCode.roomGone : ImCode.noSuchGroup, '群不存在或已解散')

type Utterance = Pick<ImMessage, 'conversationType' | 'to'> & Partial<Pick<ImMessage, 'type'>>

export function checkMaySpeak(me: string, { conversationType, to, type }: Utterance) {
  if (conversationType === 'C2C') {
    if (!exists(to)) fail(ImCode.noSuchUser, '用户不存在')
    if (blockListOf(to).includes(me)) fail(ImCode.blocked, '消息已被对方拒收')
    if (blockListOf(me).includes(to)) fail(ImCode.blocked, BLOCKED_BY_YOURSELF)
    return
  }
  const group = records().groups.get(to) ?? gone(to)
  const member = group.members.get(me) ?? fail(ImCode.noRight, '你不在该群中')
  // A live room's custom messages are signals, not words: who is muted there still gives, applies and hangs up.
  const room = type === 'TIMCustomElem' ? undefined : roomByNumber(to)
  // Before a show begins, whoever waits for it may talk.
  const writer = memberById(me)
  if (room?.show && writer && verdictOn(room, room.show.kind, writer).is !== 'granted') fail(ImCode.noRight, '进入直播后才能发言')
  if (isMuted(room, me) || (group.muteAllMembers && member.role === 'Member'))
    fail(ImCode.muted, 'you have been forbidden to speak')
}

/** A grey line looks like the service's own words: members can only send the one that tells of a word chain. */
const isForgedTip = ({ type, payload }: Content) =>
  type === 'TIMCustomElem' && payload.data === TIP && !isChainTip(String(payload.description))

function checkedContent(me: string, { type, payload, to }: ImMessage) {
  const content = { type, payload } as Content
  const isForged = () =>
    isForgedTip(content) || (content.type === 'TIMCustomElem' && isForgedReferral(me, to, content.payload.data))
  return !payload || !isSendable(content) || isForged() ? invalid('消息格式不正确') : content
}

export function send(me: string, message: ImMessage) {
  const { ID, to, cloudCustomData: mark, fleeting } = message
  if (!ID || String(ID).startsWith(OWN_IDS)) invalid('消息格式不正确')
  const before = records().messages.find(one => one.ID === ID)
  if (before) return before.from === me ? messageFor(before, me) : invalid('消息编号重复')
  checkMaySpeak(me, message)

  const kind = message.conversationType === 'C2C' ? 'C2C' : 'GROUP'
  const group = kind === 'GROUP' ? records().groups.get(to) : undefined
  const readers = audienceOf({ kind, from: me, to }).filter(
    userId => userId !== me && !(group?.client && userId === group.ownerID),
  )
  const receipts = message.needReadReceipt ? new Map(readers.map(userId => [userId, false])) : undefined
  const isFirst = kind === 'C2C' && !messagesOf(me, `C2C${to}`).length
  const sent = messageFor(
    post(
      { ID, kind, from: me, to, content: checkedContent(me, message), mark: withoutRevoked(mark), receipts, fleeting },
      { kept: !group?.live && !fleeting },
    ),
    me,
  )
  const counsellor = isFirst && counsellorById(to)
  const welcome = counsellor && textsOf(counsellor).welcome
  if (welcome) say(to, me, welcome)
  return sent
}

export function history(me: string, conversationID: string, cursor?: string, count?: number): History {
  const older = messagesOf(me, conversationID).filter(({ position }) => !cursor || position < Number(cursor))
  const page = older.slice(-(count || 15))
  return {
    messageList: page.map(one => messageFor(one, me)),
    nextReqMessageID: String(page[0]?.position ?? cursor ?? ''),
    isCompleted: page.length === older.length,
  }
}

export const missedSince = (me: string, position: number) =>
  records()
    .messages.filter(one => one.position > position && !one.revoked && !isOwn(one, me) && isSeenBy(one, me))
    .map(one => messageFor(one, me))

export const seenMessage = (me: string, id: string) =>
  records().messages.find(one => one.ID === id && isSeenBy(one, me)) ?? invalid('消息不存在')

function ownMessage(me: string, id: string) {
  const message = seenMessage(me, id)
  return isOwn(message, me) ? message : fail(ImCode.noRight, '只能操作自己的消息')
}

const isRevoked = (id: string) => records().messages.some(one => one.ID === id && one.revoked)
const withoutRevoked = (mark: string | undefined) => withoutWords(mark, isRevoked)

function announce(news: 'modified' | 'revoked', message: Stored) {
  for (const userId of audienceOf(message).filter(one => isSeenBy(message, one))) {
    tell(userId, () => ({ news, messages: [messageFor(message, userId)] }))
    tellConversations(userId)
  }
}

/** Takes a message back, however old it is. Answers that quote it lose the quoted words too. */
export function withdraw(message: Stored) {
  Object.assign(message, { revoked: true, content: NOTHING })
  returnGifts(message.from)
  announce('revoked', message)
  for (const answer of records().messages) {
    const mark = withoutRevoked(answer.mark)
    if (mark === answer.mark) continue
    answer.mark = mark
    announce('modified', answer)
  }
}

export function revoke(me: string, id: string) {
  const message = ownMessage(me, id)
  if (message.revoked) return
  if (unixNow() - message.time > REVOKABLE_SECONDS) invalid('消息已超过撤回时间')
  withdraw(message)
}

/** Only a one-to-one message that was sent to burn. */
export function burn(me: string, id: string) {
  const message = seenMessage(me, id)
  if (message.mark === Mark.burnt) return
  if (message.kind !== 'C2C' || message.mark) fail(ImCode.noRight, '该消息不能销毁')
  Object.assign(message, { mark: Mark.burnt, content: NOTHING })
  announce('modified', message)
}

function reword(me: string, message: Stored, written: Content) {
  const content = withUnheard(written, message, me)
  if (JSON.stringify(content) === JSON.stringify(message.content)) return
  if (message.kind !== 'GROUP' || ![message.content, content].every(isChain)) {
    ownMessage(me, message.ID)
    // Else an old message would carry new words past a block or a muting.
    checkMaySpeak(me, { conversationType: message.kind, to: message.to })
  }
  if (message.revoked || message.mark === Mark.burnt) invalid('消息不存在')
  message.content = content
  announce('modified', message)
}

/** A message's words are its sender's, but a word chain is the whole group's. Its mark changes only by burning. */
export function modify(me: string, changed: ImMessage) {
  const message = seenMessage(me, changed.ID)
  if (changed.cloudCustomData === Mark.burnt) burn(me, changed.ID)
  else reword(me, message, checkedContent(me, { ...changed, to: message.to }))
  return messageFor(message, me)
}

export function remove(me: string, id: string) {
  ;(seenMessage(me, id).removedBy ??= []).push(me)
  tellConversations(me)
}

function readUpTo(me: string, conversationID: string, position: number) {
  const place = placeOf(me, conversationID)
  place.readUpTo = Math.max(place.readUpTo, position)
  const isNews = (one: Stored) =>
    one.kind === 'C2C' && one.from !== me && one.position > place.receiptUpTo && one.position <= position
  const read = messagesOf(me, conversationID).filter(isNews)
  const peer = read[0]?.from
  if (!peer || areApart(me, peer)) return
  place.receiptUpTo = position
  tell(peer, () => ({ news: 'modified', messages: read.map(one => messageFor(one, peer)) }))
}

export function markRead(me: string, conversationID?: string) {
  for (const id of conversationID ? [conversationID] : placesOf(me).keys()) readUpTo(me, id, records().position)
  tellConversations(me)
}

/** One message, and with it those before it. */
export function markSeen(me: string, message: Stored) {
  readUpTo(me, conversationOf(message, me), message.position)
  tellConversations(me)
}

export function sendReceipts(me: string, ids: string[]) {
  for (const message of records().messages.filter(one => ids.includes(one.ID) && one.receipts?.get(me) === false)) {
    message.receipts?.set(me, true)
    tell(message.from, () => ({ news: 'modified', messages: [messageFor(message, message.from)] }))
  }
}

export const readers = (me: string, id: string, read: boolean) =>
  [...(ownMessage(me, id).receipts ?? [])].filter(([, has]) => has === read).map(([userId]) => userId)

export function changePlace(me: string, conversationID: string, change: Partial<Place>) {
  Object.assign(placeOf(me, conversationID), change)
  tellConversations(me)
}

/** For this user alone. */
export const clear = (me: string, conversationID: string) => changePlace(me, conversationID, { clearedUpTo: records().position })
