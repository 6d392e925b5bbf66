import { dialLog } from '@/core/api'
import { unixNow } from '@/core/time'
import { memberIsFree, orderTime, remindOtherParty } from '@/features/calls/roomEntry/api'
import { forMembers } from '@server/frame'
import { pushTo } from '@server/messaging/pushes'
import { type Consultation, consultationOf, isParty, isUsable, useUp } from '@server/world/consultations'
import { closeMeeting, isTalking } from '@server/world/meetings'
import type { Member } from '@server/world/members'
import { isOpen, isRenewableBy, NO_ORDER, orderFor } from '@server/world/rooms'
import { nextId, state } from '@server/world/state'

const CONNECTED = '1'

const otherParty = (order: Consultation, member: Member) => (member.id === order.clientId ? order.counsellorId : order.clientId)

forMembers(orderTime, ({ sn }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  const response_data = isUsable(order) ? order.secondsLeft * 1000 : 0
  return { response_data, member_id: otherParty(order, member), iss: Number(isRenewableBy(member, order)) }
})

/** By `sn`, in Unix seconds. */
const chargedUntil = state(() => new Map<string, number>())

/** Both ends report the same seconds, again and again: only what lies behind the last report is new. */
function charge(order: Consultation, secondsUpToNow: number) {
  const now = unixNow()
  useUp(order, Math.min(secondsUpToNow, now - (chargedUntil().get(order.sn) ?? 0)))
  chargedUntil().set(order.sn, now)
}

forMembers(dialLog, ({ id, sn, is_jietong, timelen }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  if (is_jietong === CONNECTED && isParty(member, order)) charge(order, Number(timelen))
  if (!isOpen(order)) closeMeeting(String(order.roomId))
  return { id: Number(id) || nextId() }
})

forMembers(memberIsFree, ({ sn }, member) => {
  const order = consultationOf(member, sn)
  if (!order) return NO_ORDER
  return isTalking(String(otherParty(order, member))) ? { is_free: 2, msg: '对方正在咨询中，请稍后再试' } : { is_free: 1 }
})

forMembers(remindOtherParty, ({ sn }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  const notice = { content: `${member.nickname}正在等您进入咨询室`, payload: { pages: '/pages/trtcMeeting/chatList' } }
  return pushTo(otherParty(order, member), notice)
    ? { msg: '已提醒对方进入咨询室，请稍候。' }
    : { code: 2, msg: '对方暂时不在线，可以先给对方留言，稍后再试。' }
})
