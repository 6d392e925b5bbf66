import type { Endpoint, Numeric } from '@/core/endpoints'
import * as api from '@/features/live/entry/api'
import { md5 } from '@/platform/md5'
import { answer, forMembers, notLoggedIn, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import type { Member } from '@server/world/account/members'
import { streamAddresses } from '@server/world/calls/streams'
import { coursewareOf, upcoming } from '@server/world/live/appointments'
import { isViewingOrder, orderViewing, payViewing, verdictOn } from '@server/world/live/admission'
import {
  endedShows,
  isLetIn,
  isOpenToVisitors,
  letIn,
  newVisitor,
  type Room,
  roomByNumber,
  roomOf,
  roomOfFlow,
  roomOfLive,
  roomOfRecord,
  type ShowKind,
  visitOf,
} from '@server/world/live/lives'
import { offersIn } from '@server/world/live/offers'
import { redeem, ticketOf } from '@server/world/live/tickets'
import { NO_ROOM } from '@server/world/live/talk'
import { pinRefusal } from '@server/world/money/wallet'
import { orderOf } from '@server/world/orders/orders'
import { daysAgo } from '@server/world/state'

examples({
  '/pages/live_broadcast/livePlayer/livePlayer': { query: { roomId: 'LiveRoom10000102', is_live: 0, member_id: 102 } },
  '/pages/live_broadcast/End-of-live/End-of-live': { query: { type: 3 }, visitors: true },
  '/pages/live_broadcast/livePlayer/H5_live': { query: { roomId: 'LiveRoom10000102', is_live: 0 }, visitors: true },
})

const { LiveEntryCode, InteractiveEntryCode } = api
const failed = (ErrorInfo: string, ErrorCode: Numeric) => ({ ErrorCode, ErrorInfo })

function knock(room: Room, kind: ShowKind, member: Member, cipher: string) {
  const verdict = verdictOn(room, kind, member, cipher)
  if (verdict.is === 'granted') letIn(room, member.id)
  return verdict
}

/** A visitor watches what is free for everybody. */
function verdictOnVisitor(room: Room): ReturnType<typeof verdictOn> | { is: 'signIn' | 'signInToPay' } {
  const { show, barred, access } = room
  if (show?.kind !== 'pushed') return { is: 'over' }
  if (barred) return { is: 'refused', reason: barred }
  if (isOpenToVisitors(room)) return { is: 'granted' }
  if (access.groups.length) return { is: 'signIn' }
  return { is: access.password ? 'password' : 'signInToPay' }
}

/** Its show is over, and no other is announced. */
const hasBeen = (room: Room) => !upcoming(room).length && endedShows().some(({ roomNumber }) => roomNumber === room.number)

answer(api.enterPushedRoom, ({ GroupId, cipher }, member) => {
  if (!GroupId) return failed('参数错误', LiveEntryCode.unreadable)
  const room = roomByNumber(GroupId)
  if (!room) return failed(NO_ROOM.text, LiveEntryCode.refused)
  const verdict = member ? knock(room, 'pushed', member, cipher) : verdictOnVisitor(room)
  if (verdict.is === 'over') return failed(hasBeen(room) ? api.SHOW_OVER : api.NO_SHOW_YET, LiveEntryCode.refused)
  if (verdict.is === 'refused') return failed(verdict.reason, LiveEntryCode.refused)
  const { certification, ...offers } = offersIn(room, member)
  const show = room.show!
  return {
    ...offers,
    ErrorCode: LiveEntryCode[verdict.is],
    GroupInfo: {
      visitor_id: member && visitOf(show, member.id).id,
      record_id: show.id,
      certification,
      roomtype: show.roomtype,
      is_sgin: 0,
      roomprice: room.access.coins,
      room: { roomnotice1: room.topic },
    },
    imagelist: member || verdict.is === 'granted' ? coursewareOf(room) : [],
    ticket_id: (member && ticketOf(member, room)?.id) ?? 0,
  }
})

forMembers(api.enterInteractiveRoom, ({ groupid, cipher, appointment_id }, member) => {
  const room = roomByNumber(groupid) ?? roomOfLive(appointment_id)
  if (!room) return refuse(api.SHOW_CLOSED)
  // A live from a browser lets viewers in before it begins, to wait for it, and its anchor at any time.
  if (room.liveId && (!room.show || room.anchorId === member.id))
    return { ...offersIn(room, member), record_id: room.show?.id ?? 0 }
  const verdict = knock(room, 'interactive', member, cipher)
  if (verdict.is === 'over') return refuse(api.SHOW_CLOSED)
  if (verdict.is === 'refused') return refuse(verdict.reason, InteractiveEntryCode.refused)
  // A live from a browser is sold on its own page, so the room itself doesn't offer to pay.
  if (room.liveId && verdict.is !== 'granted') return refuse('请先购买该直播', InteractiveEntryCode[verdict.is])
  return { ...offersIn(room, member), code: InteractiveEntryCode[verdict.is], record_id: room.show!.id, price: room.access.coins }
})

function leave(number: string, member: Member) {
  const visit = roomByNumber(number)?.show?.visits.get(member.id)
  if (visit) visit.leftAt ??= daysAgo(0)
}
forMembers(api.leavePushedRoom, ({ roomnumber }, member) => leave(roomnumber, member))
forMembers(api.leaveInteractiveRoom, ({ groupid }, member) => leave(groupid, member))

function order(room: Room | undefined, kind: ShowKind, member: Member) {
  const { is } = room ? verdictOn(room, kind, member) : { is: 'over' }
  if (room && is === 'pay') return { GroupInfo: { sn: orderViewing(room, member).sn } }
  return refuse(is === 'over' ? '直播已结束' : '本场直播无需支付')
}
forMembers(api.orderPushedViewing, ({ record_id }, member) => order(roomOfRecord(record_id), 'pushed', member))
forMembers(api.orderInteractiveViewing, ({ groupid }, member) => order(roomByNumber(groupid), 'interactive', member))

const takePayment = (to: Endpoint<{ sn: string; pay_password: string }, api.RoomOutcome>, digestOf: (sent: string) => string) =>
  forMembers(to, ({ sn, pay_password }, member) => {
    const order = orderOf(member, sn)
    if (!order || !isViewingOrder(order)) return refuse('订单不存在')
    const outcome = pinRefusal(member, digestOf(pay_password)) ?? payViewing(order)
    if (outcome instanceof Refusal) return refuse(outcome.text, member.pinDigest ? 1 : api.NO_PIN)
  })
takePayment(api.payPushedViewing, md5)
takePayment(api.payInteractiveViewing, digest => digest)

// Whoever may enter already keeps their ticket, as when the app asks again after a lost answer.
forMembers(api.redeemTicket, ({ ticket_id, GroupId }, member) => {
  const room = roomByNumber(GroupId)
  if (!room?.show) return refuse('直播已结束')
  if (verdictOn(room, room.show.kind, member).is !== 'pay') return
  const ticket = ticketOf(member, room)
  if (!ticket || String(ticket.id) !== ticket_id) return refuse('门票无效或已使用')
  redeem(ticket, room.show)
})

answer(api.streamAddresses, ({ type, roomnumber, flowNumber }, member) => {
  const pushes = type === '2'
  const room = roomByNumber(roomnumber) ?? roomOfFlow(flowNumber)
  if (!room) return NO_ROOM
  if (!member && (pushes || !isOpenToVisitors(room))) return notLoggedIn('live')
  const userId = member?.id ?? newVisitor()
  if (pushes ? room.anchorId !== userId : !isLetIn(room, userId)) return refuse(pushes ? '只有主播可以开播' : '请先进入直播间')
  return { data: streamAddresses(room.number, userId, pushes ? 'push' : 'play') }
})

answer(api.roomCover, ({ GroupId }) => {
  const room = roomByNumber(GroupId)
  return { info: room && { roombg: room.cover } }
})

answer(api.interactiveRoomOf, ({ member_id }) => {
  const room = roomOf(member_id)
  if (!room) return NO_ROOM
  const { number, cover, title, show } = room
  return { data: { is_live: show?.kind === 'interactive' ? 2 : 1, groupid: number, backcloth: cover, title } }
})
