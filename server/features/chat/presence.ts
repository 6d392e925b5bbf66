/** Who has which chat open, and the notices for those who haven't. */
import { enterPresence, leavePresence } from '@/features/chat/window/api'
import { chatPush } from '@/features/kit/sending/api'
import { CHAT, conversationIdOf, presenceKey, toGroup, toMember } from '@/features/kit/sending/targets'
import { routeText } from '@/platform/routes'
import { forMembers } from '@server/frame'
import { refusing } from '@server/messaging/accounts'
import { checkMaySpeak } from '@server/messaging/chats'
import { pushTo } from '@server/messaging/pushes'
import { audienceOf, placeOf, records } from '@server/messaging/records'
import { hasBlocked } from '@server/world/account/blocks'
import { enter, isPresent, leave } from '@server/world/chat/presence'

forMembers(enterPresence, ({ position, tab }, { id }) => enter(id, position, tab))
forMembers(leavePresence, ({ position, tab }, { id }) => leave(id, position, tab))

// The words and the route are the server's own: a notice can open pages that no link may.
forMembers(chatPush, ({ id, group_id }, sender) =>
  refusing(() => {
    const from = String(sender.id)
    const { type, id: to } = group_id ? toGroup(group_id) : toMember(id)
    checkMaySpeak(from, { conversationType: type, to })
    const chat = group_id ? toGroup(group_id) : toMember(from)
    const conversationID = conversationIdOf(chat)
    const notice = {
      title: records().groups.get(group_id)?.name ?? sender.nickname,
      content: '你收到了一条Quarnivox消息',
      payload: { pages: routeText(CHAT, { conversationID }) },
    }
    // Who runs a group reads everybody there, but isn't called by those whom they have blocked.
    for (const userId of audienceOf({ kind: type, from, to }).filter(userId => userId !== from && !hasBlocked(userId, from)))
      if (!placeOf(userId, conversationID).muted && !isPresent(userId, presenceKey(userId, chat))) pushTo(userId, notice)
  }),
)
