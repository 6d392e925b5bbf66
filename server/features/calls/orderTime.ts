import { dialLog } from '@/core/api'
import { memberIsFree, orderTime, remindOtherParty } from '@/features/kit/roomEntry/api'
import { routeText } from '@/platform/routes'
import { forMembers } from '@server/frame'
import { pushTo } from '@server/messaging/pushes'
import type { Member } from '@server/world/account/members'
import { closeMeeting, isTalking } from '@server/world/calls/meetings'
import { type PaidTalk, paidTalk, speaksOn } from '@server/world/calls/minutes'
import { isLinkMic, isRenewableBy, NO_ORDER } from '@server/world/calls/rooms'
import { inboxOf, sendNotice } from '@server/world/chat/notices'
import { isOpen } from '@server/world/counselling/consultations'
import { nextId } from '@server/world/state'

const [TALKING, CONNECTED] = ['1', '8']

const otherParty = ({ client, counsellor }: PaidTalk, { id }: Member) => (id === client ? counsellor : client)

forMembers(orderTime, ({ sn }, member) => {
  const talk = paidTalk(member, sn)
  if (!talk) return NO_ORDER
  const iss = Number(!!talk.order && isRenewableBy(member, talk.order))
  return { response_data: talk.left() * 1000, member_id: otherParty(talk, member), iss }
})

forMembers(dialLog, ({ id, sn, is_jietong }, member) => {
  const talk = paidTalk(member, sn)
  if (!talk) return NO_ORDER
  if (is_jietong === TALKING || is_jietong === CONNECTED) speaksOn(talk)
  if (talk.order && !isOpen(talk.order)) closeMeeting(String(talk.order.roomId))
  return { id: Number(id) || nextId() }
})

forMembers(memberIsFree, ({ sn }, member) => {
  const talk = paidTalk(member, sn)
  if (!talk) return NO_ORDER
  return isTalking(String(otherParty(talk, member))) ? { is_free: 2, msg: '对方正在咨询中，请稍后再试' } : { is_free: 1 }
})

forMembers(remindOtherParty, ({ sn }, member) => {
  const talk = paidTalk(member, sn)
  if (!talk?.order) return NO_ORDER
  const { roomId } = talk.order
  const room = routeText('/pages/trtcMeeting/trtcMeeting', { roomId, sn, mic: isLinkMic(talk.order) ? 1 : null })
  const other = otherParty(talk, member)
  if (pushTo(other, { content: `${member.nickname}正在等您进入咨询室`, payload: { pages: room } }))
    return { msg: '已提醒对方进入咨询室，请稍候。' }
  // What is said in the room reaches only who enters it: whoever comes back has to learn that somebody was there.
  if (!inboxOf(other).notices.some(({ page, read }) => page === room && !read))
    sendNotice(other, { text: `${member.nickname}在咨询室等您，您当时不在线`, page: room })
  return { code: 2, msg: '对方暂时不在线，可以先给对方留言，稍后再试。' }
})
