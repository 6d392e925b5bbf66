/** The mirror keeps no copy: it reads and changes the messaging service's own records. */
import * as api from '@/features/chat/history/api'
import { asWithdrawn } from '@/features/chat/history/rows'
import { recordGroupMessage } from '@/features/kit/sending/api'
import { Mark } from '@/platform/im/types'
import { readJson } from '@/platform/routes'
import { forMembers, Refusal, refuse } from '@server/frame'
import { refusing } from '@server/messaging/accounts'
import { burn, markRead, markSeen, revoke, seenMessage } from '@server/messaging/chats'
import { messagesOf } from '@server/messaging/records'
import { messageFor } from '@server/messaging/views'
import { isOpen, readingIn, REPLIES_PER_READER } from '@server/world/assessments/readings'

const NO_LIMIT = 999
const TOO_LATE = 4

function pageOf(memberId: number, conversationID: string, { record_id, limit }: { record_id: string; limit: string }) {
  const me = String(memberId)
  return messagesOf(me, conversationID)
    .filter(({ position }) => !record_id || position < Number(record_id))
    .slice(-(Number(limit) || 15))
    .map((message): api.MirrorRow => {
      const row = { ...messageFor(message, me), record_id: message.position }
      return message.revoked && message.kind === 'GROUP' ? asWithdrawn(row, row.nick) : row
    })
}

forMembers(api.pairHistory, (sent, { id }) => ({ data: pageOf(id, `C2C${sent.to_account}`, sent) }))
forMembers(api.groupHistory, (sent, { id }) => ({ data: pageOf(id, `GROUP${sent.group_id}`, sent) }))

forMembers(api.readingHistory, (sent, { id }) => {
  const conversationID = `GROUP${sent.group_id}`
  const reading = readingIn(sent.group_id)
  const replies = messagesOf(String(id), conversationID).filter(({ from }) => from === String(id)).length
  const count = !reading || reading.member === id ? NO_LIMIT : isOpen(reading) ? Math.max(0, REPLIES_PER_READER - replies) : 0
  return { data: pageOf(id, conversationID, sent), count }
})

forMembers(recordGroupMessage, ({ ID, group_id }, { id }) => {
  const message = refusing(() => seenMessage(String(id), ID))
  if (message instanceof Refusal || message.from !== String(id) || message.to !== group_id) return refuse('消息不存在')
})

forMembers(api.reportGroupRead, ({ group_id }, { id }) => markRead(String(id), `GROUP${group_id}`))

forMembers(api.editRecord, (sent, { id }) =>
  refusing(() => {
    const me = String(id)
    const change = readJson<{ isPeerRead?: boolean; cloudCustomData?: string }>(sent.param)
    if (change?.cloudCustomData === Mark.burnt) burn(me, sent.id)
    if (change?.isPeerRead) markSeen(me, seenMessage(me, sent.id))
  }),
)

forMembers(api.revokeRecord, (sent, { id }) => {
  const refusal = refusing(() => revoke(String(id), sent.id))
  return refusal && refuse(refusal.text, TOO_LATE)
})
