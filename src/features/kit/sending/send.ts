/** The one road of every message into a chat: sent through messaging, recorded on the mirror, announced by a push. */
import { quietly, succeeded } from '@/core/answers'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { type LocalFile, PlatformError } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { im, ImCode, type ImMessage, Mark, type Target } from '@/platform/im'
import { chatPush, recordGroupMessage, recordPairMessage } from './api'
import type { ChatCustomMessage } from './cards'
import { CHAT } from './targets'

const TITLE = 'Quarnivox消息'
const SHARED_KINDS = ['share', 'coupon']

/** What only the chat window knows. */
export interface FromWindow {
  position: string
  groupName?: string
}

/** Asks for a notice to the receivers. Nobody waits for it. */
export function pushNotice(message: ImMessage, { position, groupName }: FromWindow = { position: 'chatsa' }) {
  const { to, from, nick, conversationID, conversationType } = message
  const inGroup = conversationType === 'GROUP'
  void quietly(
    chatPush({
      ...(inGroup ? { group_id: to } : { id: to }),
      title: (inGroup ? groupName : nick) || TITLE,
      content: '你收到了一条Quarnivox消息',
      force: true,
      position,
      open_url: `${CHAT}?conversationID=${inGroup ? conversationID : `C2C${from}`}`,
    }),
  )
}

function record(message: ImMessage) {
  const { ID, to, type, payload } = message
  const whole = JSON.stringify(message)
  if (message.conversationType !== 'GROUP') return recordPairMessage({ prams: whole })
  const shared = type === 'TIMCustomElem' && SHARED_KINDS.includes(payload.data)
  return recordGroupMessage({
    group_id: to,
    MsgType: type,
    MsgContent: JSON.stringify(payload),
    ID,
    info: shared ? undefined : whole,
  })
}

/**
 * Gives the message as it was sent, and rejects when it wasn't; sending it again never doubles it.
 * The chat window's push goes out before the send, that of any other page after it.
 */
export async function deliver(message: ImMessage, fromWindow?: FromWindow) {
  if (fromWindow) pushNotice(message, fromWindow)
  const sent = await im.send(message)
  void quietly(record(sent)).then(answer => answer && fromWindow && succeeded(answer))
  if (!fromWindow) pushNotice(sent)
  return sent
}

/** Why a message didn't go, in words for its author. An error that is neither a refusal nor a lost line is thrown again. */
export function whyNotSent(error: unknown) {
  if (!(error instanceof PlatformError)) throw error
  return error.code === ImCode.muted ? '已被禁言' : error.message || '发送失败'
}

/** What was never confirmed, by receiver and content: another try sends the same message, which arrives once. */
const unconfirmed = new Map<string, ImMessage>()
events.on('member_left', () => unconfirmed.clear())

/** Sends from any page but the chat window. Gives the sent message, or `undefined` once the person has been told why not. */
async function sendSurely(to: Target, content: unknown, write: () => ImMessage) {
  const member = currentMember()
  try {
    await handleLogin(member)
    const key = JSON.stringify([to, content])
    const message = unconfirmed.get(key) ?? write()
    unconfirmed.set(key, message)
    const sent = await deliver(message)
    unconfirmed.delete(key)
    return sent
  } catch (error) {
    const why = whyNotSent(error)
    // Who has been signed out meanwhile is told that.
    if (!member || currentMember()) void toast(why)
  }
}

/** Gives the sent card, or `undefined` once the person has been told why not. A card never burns. */
export const sendCard = (to: Target, card: ChatCustomMessage) =>
  sendSurely(to, card, () => im.custom(to, card, { mark: Mark.keep }))
export const sendPicture = (to: Target, file: LocalFile) =>
  sendSurely(to, file.path, () => im.file(to, 'image', file, { mark: Mark.keep }))
