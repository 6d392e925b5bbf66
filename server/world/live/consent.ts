/** Who may send into an interactive show is agreed on by messages: the server reads them as the rooms do. */
import { CallType, decode, decodeInvite, LinkMicRole } from '@/features/live/group/protocol'
import type { ImMessage } from '@/platform/im/types'
import { profileOf } from '../../messaging/accounts'
import { SYSTEM_ACCOUNT } from '../../messaging/chats'
import { roomByNumber, roomOf } from './lives'
import { sendGuestAway, takeWelcomeBack, welcome } from '../calls/meetings'

function betweenAnchors(message: ImMessage) {
  const [room, callType] = [roomOf(message.from), decodeInvite({ ...message, flow: 'in' })?.callType]
  if (room && (callType === CallType.invite || callType === CallType.accept)) welcome('coHost', room, message.to)
}

function inRoom({ ID: id, from, to }: ImMessage, data: string) {
  const room = roomByNumber(to)
  if (!room) return
  const authorities = { systemAccount: SYSTEM_ACCOUNT, ownerId: String(room.anchorId) }
  const said = decode({ kind: 'custom', id, from: profileOf(from), data, extension: '' }, authorities)
  if (said?.kind === 'viewerSignal' && said.role === LinkMicRole.decline) takeWelcomeBack('guest', room, from)
  if (said?.kind !== 'anchorSignal') return
  const { role, userId } = said
  if (role === LinkMicRole.invite || role === LinkMicRole.accept) welcome('guest', room, userId)
  if (role === LinkMicRole.remove) sendGuestAway(room, userId)
  if (role === LinkMicRole.coHostDropped) takeWelcomeBack('coHost', room, userId)
}

/** For every message that a member has sent. */
export function noteConsent(message: ImMessage) {
  if (message.type !== 'TIMCustomElem') return
  if (message.conversationType === 'C2C') betweenAnchors(message)
  else inRoom(message, message.payload.data)
}
