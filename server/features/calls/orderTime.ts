import { dialLog } from '@/core/api'
import { unixNow } from '@/core/time'
import { memberIsFree, orderTime, remindOtherParty } from '@/features/kit/roomEntry/api'
import { forMembers } from '@server/frame'
import { pushTo } from '@server/messaging/pushes'
import type { Member } from '@server/world/account/members'
import { closeMeeting, isTalking } from '@server/world/calls/meetings'
import { isOpen, isRenewableBy, NO_ORDER, orderFor } from '@server/world/calls/rooms'
import { type Consultation, consultationOf, isParty, isUsable, useUp } from '@server/world/counselling/consultations'
import { isInService, needOf, otherPartyOf, talkOn } from '@server/world/counselling/needs'
import { nextId, state } from '@server/world/state'

const CONNECTED = '1'

const otherParty = (order: Consultation, member: Member) => (member.id === order.clientId ? order.counsellorId : order.clientId)

forMembers(orderTime, ({ sn }, member) => {
  const need = needOf(member, sn)
  if (need)
    return {
      response_data: isInService(need) ? need.detail.secondsLeft * 1000 : 0,
      member_id: otherPartyOf(need, member),
      iss: 0,
    }
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  const response_data = isUsable(order) ? order.secondsLeft * 1000 : 0
  return { response_data, member_id: otherParty(order, member), iss: Number(isRenewableBy(member, order)) }
})

/** By `sn`, in Unix seconds. */
const chargedUntil = state(() => new Map<string, number>())

/** Both ends report the same seconds, again and again: only what lies behind the last report is new. */
function uncharged(sn: string, secondsUpToNow: number) {
  const now = unixNow()
  const seconds = Math.min(secondsUpToNow, now - (chargedUntil().get(sn) ?? 0))
  chargedUntil().set(sn, now)
  return seconds
}

forMembers(dialLog, ({ id, sn, is_jietong, timelen }, member) => {
  const need = needOf(member, sn)
  if (need) {
    if (is_jietong === CONNECTED) talkOn(need, uncharged(sn, Number(timelen)))
    return { id: Number(id) || nextId() }
  }
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  if (is_jietong === CONNECTED && isParty(member, order)) useUp(order, uncharged(sn, Number(timelen)))
  if (!isOpen(order)) closeMeeting(String(order.roomId))
  return { id: Number(id) || nextId() }
})

forMembers(memberIsFree, ({ sn }, member) => {
  const [order, need] = [consultationOf(member, sn), needOf(member, sn)]
  const peer = order ? otherParty(order, member) : need && otherPartyOf(need, member)
  if (!peer) return NO_ORDER
  return isTalking(String(peer)) ? { is_free: 2, msg: '对方正在咨询中，请稍后再试' } : { is_free: 1 }
})

forMembers(remindOtherParty, ({ sn }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  const notice = { content: `${member.nickname}正在等您进入咨询室`, payload: { pages: '/pages/trtcMeeting/chatList' } }
  return pushTo(otherParty(order, member), notice)
    ? { msg: '已提醒对方进入咨询室，请稍候。' }
    : { code: 2, msg: '对方暂时不在线，可以先给对方留言，稍后再试。' }
})
