import { inboxOf, sendNotice } from '@server/world/chat/notices'

/** Leaves a member with just so many notices, all unread. */
export function giveNotices(memberId: number, count: number) {
  inboxOf(memberId).notices = []
  for (let n = 1; n <= count; n++) sendNotice(memberId, { text: `通知${n}` })
}
