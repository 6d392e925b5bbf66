import { dialLog } from '@/core/api'
import { memberIsFree, orderTime, remindOtherParty } from '@/features/kit/roomEntry/api'
import { routeText } from '@/platform/routes'
import { forMembers } from '@server/frame'
import { pushTo } from '@server/messaging/pushes'
import type { Member } from '@server/world/account/members'
import { closeMeeting, isTalking, isTalkingPast } from '@server/world/calls/meetings'
import { type PaidTalk, paidTalk, speaksOn } from '@server/world/calls/minutes'
import { isLinkMic, isRenewableBy, presentIn } from '@server/world/calls/rooms'
import { inboxOf, sendNotice } from '@server/world/chat/notices'
import { isSeenOnline } from '@server/world/chat/presence'
import { consultationsOf, isOpen } from '@server/world/counselling/consultations'
import { comesBack, isStoodUp, MINUTES_AWAITED } from '@server/world/counselling/lifetimes'
import { NO_ORDER } from '@server/world/orders/orders'
import { nextId } from '@server/world/state'

const [TALKING, CONNECTED] = ['1', '8']

const otherParty = ({ client, counsellor }: PaidTalk, { id }: Member) => (id === client ? counsellor : client)

forMembers(orderTime, ({ sn }, member) => {
  const talk = paidTalk(member, sn)
  if (!talk) return NO_ORDER
  speaksOn(talk)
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
  const other = otherParty(talk, member)
  // With several orders the two could wait for each other in different rooms: the counsellor is sent to the client's.
  const isElsewhere = consultationsOf(member).some(
    one => one !== talk.order && one.clientId === other && presentIn(one).includes(String(other)),
  )
  if (isElsewhere) return { msg: '对方在另一笔订单的咨询室等您，请先挂断，再从通知中进入。' }
  const { roomId } = talk.order
  const room = routeText('/pages/trtcMeeting/trtcMeeting', { roomId, sn, mic: isLinkMic(talk.order) ? 1 : null })
  // A push is gone in a moment, and what is said in the room reaches only who enters it.
  if (!inboxOf(other).notices.some(({ page, read }) => page === room && !read))
    sendNotice(other, { text: `${member.nickname}在咨询室等您`, page: room })
  pushTo(other, { content: `${member.nickname}正在等您进入咨询室`, payload: { pages: room } })
  if (!isSeenOnline(member.id, String(other))) {
    const { booking, came, clientId, fen } = talk.order
    const mayEnd = booking && fen && clientId === member.id && !came.has(other) && comesBack(talk.order)
    const patience = mayEnd && !isStoodUp(talk.order, booking) ? `如果预约开始后再等${MINUTES_AWAITED}分钟仍未见面，` : ''
    const whatNext = mayEnd ? `${patience}可以在“我的订单”结束咨询，费用全额退回。` : '可以先给对方留言，稍后再试。'
    return { code: 2, msg: `对方暂时不在线，${whatNext}` }
  }
  return {
    msg: isTalkingPast(member.id, other) ? '对方正在与他人咨询，已提醒TA结束后进入，请稍候。' : '已提醒对方进入咨询室，请稍候。',
  }
})
