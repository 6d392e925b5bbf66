import { type ImMessage, type RoomEvent, SystemNote, Tip } from './types'

/** What a message means to those who watch the group `id`, if anything. */
export function roomEventOf(message: ImMessage, id: string): RoomEvent | undefined {
  const { type, payload } = message
  const origin = { id: message.ID, from: { userID: message.from, nick: message.nick, avatar: message.avatar } }

  if (type === 'TIMSystemElem' && payload.groupProfile.groupID === id) {
    if (payload.operationType === SystemNote.dismissed) return { ...origin, kind: 'dismissed' }
    if (payload.operationType === SystemNote.notice) return { ...origin, kind: 'notice', data: payload.userDefinedField }
  }
  if (message.conversationID !== `GROUP${id}`) return
  if (type === 'TIMTextElem') return { ...origin, kind: 'text', text: payload.text }
  if (type === 'TIMCustomElem') return { ...origin, kind: 'custom', data: payload.data, extension: payload.extension }
  if (type !== 'TIMGroupTipElem') return
  switch (payload.operationType) {
    case Tip.joined:
      return { ...origin, kind: 'entered', members: payload.memberList }
    case Tip.left:
    case Tip.expelled:
      return { ...origin, kind: 'left', members: payload.memberList }
    case Tip.groupChanged:
      return { ...origin, kind: 'changed', profile: payload.newGroupProfile }
  }
}
