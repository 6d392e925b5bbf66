import { formatTime, unixNow } from '@/core/time'
import * as api from '@/features/calls/room/api'
import { createRoom, myRooms, type RoomListItem, VOICE_ROOM } from '@/features/kit/roomEntry/api'
import { same } from '@/platform/basics'
import { answerSocket, forMembers, paged, refuse } from '@server/frame'
import { quit } from '@server/messaging/groups'
import { examples } from '@server/routeList'
import { type Member, memberById } from '@server/world/account/members'
import { acceptSignallingLine } from '@server/world/calls/meetings'
import { paidTalk, speaksOn } from '@server/world/calls/minutes'
import {
  belongsInRoom,
  isLinkMic,
  orderFor,
  orderInRoom,
  presentIn,
  roomIdFor,
  openRoomFor,
  sellerOf,
} from '@server/world/calls/rooms'
import { ServicePlace, startOf } from '@server/world/counselling/calendar'
import {
  type Consultation,
  consultations,
  isParty,
  isUsable,
  paymentOf,
  seedConsultations,
  seededSn,
  Use,
} from '@server/world/counselling/consultations'
import { usableUntil } from '@server/world/counselling/lifetimes'
import { Mode, packages, servicesOf } from '@server/world/counselling/counsellors'
import { changed, NO_ORDER } from '@server/world/orders/orders'

const ABOUT_TO_START = 400
const LINK_MIC = 401
const WITH_SELLER = 402
const MET_LATE = 403

/** An hour that begins in a few minutes; late at night, what is left of the day. */
function nextHour() {
  const start = Date.now() + 5 * 60_000
  return hourOf(start, Math.min(start + 3_600_000, new Date(start).setHours(23, 59)))
}

const hourOf = (start: number, end: number) => ({
  date: formatTime(start),
  slots: [[start, end].map(time => formatTime(time, 'HH:MM')).join('-')],
})

seedConsultations(() => [
  { id: ABOUT_TO_START, clientId: 1, serviceId: 1002, booking: nextHour() },
  { id: LINK_MIC, clientId: 1, counsellorId: 2, title: '连麦解读', seconds: 600, listPrice: 3000 },
  { id: WITH_SELLER, clientId: 1, serviceId: 1001, referrerId: 3, roomId: roomIdFor(WITH_SELLER) },
  // Its hour is over, and the counsellor came late to it.
  {
    id: MET_LATE,
    clientId: 201,
    serviceId: servicesOf(101).find(({ mode }) => mode === Mode.booked)!.id,
    booking: hourOf(Date.now() - 70 * 60_000, Date.now() - 10 * 60_000),
    use: Use.used,
    secondsLeft: 16 * 60,
    // Just after midnight that hour was yesterday's.
    resumedUntil: Math.floor(Date.now() / 1000) + 7200,
  },
])

const whyNoRoom = (order: Consultation) =>
  isUsable(order) ? undefined : order.secondsLeft ? '该订单当前不能进入咨询室' : '该订单没有服务时长'

function kindOf(order: Consultation) {
  if (isLinkMic(order)) return { type: VOICE_ROOM, type_title: '连麦' }
  if (order.packageId) return { type: 3, type_title: '套餐' }
  return order.booking ? { type: 2, type_title: '预约咨询' } : { type: 1, type_title: '即刻咨询' }
}

function roomRow(order: Consultation, viewer: Member): RoomListItem {
  const { nickname, head_img } = memberById(viewer.id === order.clientId ? order.counsellorId : order.clientId)!
  const { secondsLeft, booking } = order
  return {
    ...kindOf(order),
    sn: order.sn,
    c: Number(order.roomId > 0),
    room_id: order.roomId,
    title: order.title,
    num: presentIn(order).length,
    hour_seconds: `${Math.floor(secondsLeft / 60)}分${secondsLeft % 60 ? `${secondsLeft % 60}秒` : '钟'}`,
    advisory_type: order.advisory,
    str_date: booking?.date ?? '',
    detail: booking?.slots.join(',') ?? '',
    nickname,
    head_img,
    o_endtime: formatTime(usableUntil(order)),
  }
}

forMembers(myRooms, (fields, member) => {
  const rooms = consultations()
    .filter(order => belongsInRoom(order, member.id) && order.place === ServicePlace.online && !whyNoRoom(order))
    .map(order => roomRow(order, member))
  return paged(
    rooms.sort((a, b) => Number(b.num) - Number(a.num)),
    fields,
  )
})

forMembers(createRoom, ({ sn }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  const obstacle = whyNoRoom(order)
  return obstacle ? refuse(obstacle) : { number: openRoomFor(order) }
})

function welcomeTo(order: Consultation) {
  const seller = sellerOf(order)
  return seller && !isParty(seller, order)
    ? `欢迎进入咨询室。本单的推荐人${seller.nickname}也可以进入，并能看到这里的消息。`
    : '欢迎进入咨询室。只有咨询双方可以进入，请安心交流。'
}

forMembers(api.roomRecord, ({ sn }, member) => {
  const order = orderFor(member, sn)
  if (!order) return NO_ORDER
  if (order.roomId) openRoomFor(order)
  const { booking } = order
  const start = booking ? startOf(booking) : 0
  const data = {
    to_member_id: order.counsellorId,
    from_id: sellerOf(order)?.id ?? 0,
    advisory_type: order.advisory,
    status: Number(start <= unixNow()),
    s_starttime: start,
    time: booking ? `${booking.date} ${booking.slots.join(',')}` : '',
    title: order.title,
    nickname: memberById(order.clientId)!.nickname,
  }
  return { data, msg: welcomeTo(order) }
})

// The messaging service itself knows who is in a room and what is said. These reports refresh the others' lists of rooms.
for (const report of [api.reportEntry, api.reportExit])
  forMembers(report, ({ sn }, member) => {
    const order = orderFor(member, sn)
    if (!order) return NO_ORDER
    if (report === api.reportEntry) speaksOn(paidTalk(member, sn)!)
    // The app quits the group too, but only after this report.
    if (report === api.reportExit) quit(String(member.id), String(openRoomFor(order)))
    changed(paymentOf(order))
    return {}
  })
forMembers(api.recordRoomMessage, ({ group_id }, member) => {
  const order = orderInRoom(group_id)
  return order && belongsInRoom(order, member.id) ? {} : refuse('咨询室不存在')
})

forMembers(api.packagesOnSale, ({ keywords, ...paging }, member) => {
  if (!same(member.is_sale, 1)) return refuse('没有操作权限')
  const products = packages()
    .map(({ id, title, price, counsellorId }) => ({ id, type: 2, title, price, name: memberById(counsellorId)!.nickname }))
    .filter(({ name, title }) => (name + title).includes(keywords))
  return paged(products, paging)
})

answerSocket('/socket/rtc', acceptSignallingLine)

examples({
  '/pages/trtcMeeting/trtcMeeting': {
    query: { camera: false, sound: false, roomId: roomIdFor(WITH_SELLER), sn: seededSn(WITH_SELLER) },
  },
  '/pages/rtc/trtcCalling/trtcCalling': {
    query: {
      type: 1,
      userId: 2,
      callType: 2,
      sn: seededSn(WITH_SELLER),
      isType: 2,
      is_bell: 1,
    },
  },
  '/pages/live/rtc': {
    query: { userID: 1, order_number: seededSn(WITH_SELLER), fromUserID: 2, userType: 2, zixun_type: 2 },
    as: '13800000002',
  },
})
