/** The records as one user sees them. */
import type { Entry, SolitaireChain } from '@/features/chat/chains/api'
import { CALL_BEGINS, extractCallingInfoFromMessage, signalName } from '@/features/kit/sending/cards'
import { quoteIn } from '@/features/kit/sending/quotes'
import { isAboutCall } from '@/features/kit/sending/signalTexts'
import { same } from '@/platform/basics'
import {
  type Content,
  type Conversation,
  type GroupProfile,
  type ImMessage,
  Mark,
  SYSTEM_CONVERSATION,
} from '@/platform/im/types'
import { readJson } from '@/platform/routes'
import { profileOf } from './accounts'
import { conversationOf, type Group, isHeardIn, isNamedTo, messagesOf, placeOf, placesOf, records, type Stored } from './records'

const labels: Record<Exclude<Content['type'], 'TIMTextElem'>, string> = {
  TIMImageElem: '[图片]',
  TIMVideoFileElem: '[视频]',
  TIMSoundElem: '[语音]',
  TIMFaceElem: '[表情]',
  TIMFileElem: '[文件]',
  TIMCustomElem: '[自定义消息]',
  TIMGroupTipElem: '[群提示消息]',
  TIMSystemElem: '[群系统通知]',
}

export const isChain = (content: Content): content is Extract<Content, { type: 'TIMCustomElem' }> =>
  content.type === 'TIMCustomElem' && content.payload.data === 'wordChain'
/** Tips and notices come from the service, even to whoever caused them. */
const isFromService = ({ type }: Content) => type === 'TIMGroupTipElem' || type === 'TIMSystemElem'
export const isSendable = (content: Content) =>
  content.type === 'TIMTextElem' || (Object.hasOwn(labels, content.type) && !isFromService(content))
/** Meant for the app and not for its reader: no conversation shows, lists or counts it. */
export const isSignal = ({ kind, content }: Pick<Stored, 'kind' | 'content'>) =>
  kind === 'C2C' && content.type === 'TIMCustomElem' && !!signalName(content.payload)
/** A call leaves several messages, of which only its invitation is news. */
const isCallStep = ({ type, payload }: Content) =>
  type === 'TIMTextElem'
    ? isAboutCall(payload.text)
    : type === 'TIMCustomElem' && !['', CALL_BEGINS].includes(extractCallingInfoFromMessage({ payload }))
export const isOwn = (message: Stored, userId: string) => message.from === userId && !isFromService(message.content)

function chainIn(content: Content) {
  const chain = isChain(content) ? readJson<SolitaireChain>(content.payload.extension) : undefined
  return Array.isArray(chain?.join) ? { ...chain, join: chain.join.filter(Boolean) } : undefined
}
const withChain = (content: Content, chain: SolitaireChain) =>
  ({ ...content, payload: { ...content.payload, extension: JSON.stringify(chain) } }) as Content

/** A word chain without the entries of members whom this user doesn't hear in the group. */
export const heardOf = (chain: SolitaireChain, group: Group, userId: string): SolitaireChain => ({
  ...chain,
  join: chain.join.filter(({ member_id }) => isHeardIn(group, String(member_id), userId)),
})

function contentFor({ content, to }: Stored, userId: string) {
  const [chain, group] = [chainIn(content), records().groups.get(to)]
  if (group && content.type === 'TIMGroupTipElem') {
    const memberList = content.payload.memberList.filter(({ userID }) => isNamedTo(group, userID, userId))
    return { ...content, payload: { ...content.payload, memberList } }
  }
  return chain && group ? withChain(content, heardOf(chain, group, userId)) : content
}

/** Members change a word chain as they see it: the entries that are hidden from them are put back. */
export function withUnheard(written: Content, { content, to }: Stored, userId: string) {
  const [chain, before, group] = [chainIn(written), chainIn(content), records().groups.get(to)]
  if (!chain || !before || !group) return written
  const stays = ({ member_id }: Entry) =>
    !isHeardIn(group, String(member_id), userId) && !chain.join.some(one => same(one.member_id, member_id))
  return withChain(written, { ...chain, join: [...chain.join, ...before.join.filter(stays)] })
}

/** Somebody's words are also kept from a member where a third one quotes them. */
function markFor({ to, mark = '' }: Stored, userId: string) {
  const [author, group] = [quoteIn({ cloudCustomData: mark })?.from, records().groups.get(to)]
  return author && group && !isHeardIn(group, author, userId) ? Mark.keep : mark
}

export function messageFor(message: Stored, userId: string): ImMessage {
  const { ID, kind, from, to, time, receipts, fleeting } = message
  const { nick, avatar } = profileOf(from)
  return {
    ...contentFor(message, userId),
    ID,
    conversationID: conversationOf(message, userId),
    conversationType: kind,
    from,
    to,
    flow: isOwn(message, userId) ? 'out' : 'in',
    time,
    nick,
    avatar,
    nameCard: (kind === 'GROUP' && records().groups.get(to)?.members.get(from)?.nameCard) || '',
    cloudCustomData: markFor(message, userId),
    isPeerRead: kind === 'C2C' && placeOf(to, `C2C${from}`).receiptUpTo >= message.position,
    isRevoked: !!message.revoked,
    isDeleted: false,
    needReadReceipt: !!receipts,
    readReceiptInfo: receipts && { unreadCount: [...receipts.values()].filter(read => !read).length },
    fleeting,
  }
}

/** A group's announcement is for those who are in it. */
export function groupFor(group: Group, userId: string): GroupProfile {
  const { live, admits, client, members, applicants, ...profile } = group
  const { role = '', nameCard = '' } = members.get(userId) ?? {}
  const notification = role || live ? profile.notification : ''
  const memberCount = [...members.keys()].filter(one => isNamedTo(group, one, userId)).length
  return { ...profile, notification, memberCount, selfInfo: { role, nameCard, waits: applicants.has(userId) } }
}

function summaryOf({ kind, content, mark, revoked }: Stored) {
  if (revoked) return '撤回了一条消息'
  // The list must not give away what is to be read once.
  if (kind === 'C2C' && content.type === 'TIMTextElem' && (!mark || mark === Mark.burnt))
    return mark ? '消息已销毁' : '[阅后即焚]'
  return content.type === 'TIMTextElem' ? content.payload.text : labels[content.type]
}

export function conversationFor(conversationID: string, userId: string): Conversation {
  const [, type, id = ''] = /^(C2C|GROUP)(.+)/.exec(conversationID) ?? []
  const group = type === 'GROUP' ? records().groups.get(id) : undefined
  const { readUpTo, pinned, muted } = placeOf(userId, conversationID)
  const messages = messagesOf(userId, conversationID).filter(one => !isSignal(one))
  const last = messages.at(-1)
  const counts = (one: Stored) =>
    !isOwn(one, userId) && !one.revoked && one.content.type !== 'TIMGroupTipElem' && !isCallStep(one.content)
  return {
    conversationID,
    type: type === 'C2C' || type === 'GROUP' ? type : SYSTEM_CONVERSATION,
    remark: '',
    userProfile: type === 'C2C' ? profileOf(id) : undefined,
    groupProfile: group && groupFor(group, userId),
    unreadCount: messages.filter(one => one.position > readUpTo && counts(one)).length,
    isPinned: !!pinned,
    messageRemindType: muted ? 'AcceptNotNotify' : 'AcceptAndNotify',
    lastMessage: { lastTime: last?.time ?? 0, messageForShow: last ? summaryOf(last) : '' },
  }
}

/** Pinned ones first, then the latest. */
export const conversationsFor = (userId: string) =>
  [...placesOf(userId)]
    .filter(([, place]) => place.listed)
    .map(([id]) => conversationFor(id, userId))
    .sort((a, b) => Number(b.isPinned) - Number(a.isPinned) || b.lastMessage.lastTime - a.lastMessage.lastTime)
