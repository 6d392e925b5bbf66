/** An anchor's side of a show: its settings, its begin, its figures and its end. */
import { inCny, toCny, toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/live/show/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { dismissHost, dismissStrangers, endShow, expectAnchor } from '@server/world/calls/meetings'
import { tellMember } from '@server/world/chat/notices'
import { readmit, setAccess } from '@server/world/live/admission'
import { coursewareOf, dueAppointments, isFromBrowser, schedule, scheduledLive, toBegin } from '@server/world/live/appointments'
import {
  type Access,
  type Appointment,
  beginShow,
  closeShow,
  type Room,
  roomOf,
  roomOnAir,
  type ShowKind,
} from '@server/world/live/lives'
import { BROWSER_ANCHORED } from '@server/world/live/seeds'
import { forAnchor, sayInRoom } from '@server/world/live/talk'
import { cardOf, vouchersOf } from '@server/world/live/vouchers'
import { ticketHolders } from '@server/world/orders/seats'

examples({
  '/pages/live_broadcast/livePusher/livePusher': {
    query: { roomId: 'LiveRoom10000003', flowNumber: 'flow10000003', definition: 4 },
    as: '13800000003',
  },
  '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom': {
    query: { type: 3, roomId: 'LiveRoom10000002', data: { title: '把心里的话说完', member_id: 2, backcloth: cover(2) } },
    as: '13800000002',
  },
  '/pages/live_broadcast/trtcLiveRoom/H5trtcLiveRoom': { query: { member_id: 2, is_live: 0 } },
})

const NO_SHOW = refuse('直播已结束')

forAnchor(api.appointmentsToBegin, 'roomnumber', ({ livetype, appointment_id }, room) => ({
  data: (appointment_id ? toBegin(room).filter(({ id }) => same(id, appointment_id)) : dueAppointments(room, livetype)).map(
    ({ id, title, at, roomtype, roomtypegroup, cover = '', groups = [], price }) => ({
      appointment_id: id,
      appointment_title: title,
      timing_his: formatTime(at, 'YYYY-MM-DD HH:MM'),
      roomtype,
      roomtypegroup,
      thumb: cover,
      is_thumb: cover ? 1 : 0,
      identify: groups.join(),
      price: price ? toCny(price) : undefined,
    }),
  ),
}))

type Settings = Pick<Room, 'title' | 'cover' | 'introduction'>

/** Gives the refusal where a value won't do. */
function configure(room: Room, kind: ShowKind, settings: Settings, price: string, { password, groups }: Omit<Access, 'coins'>) {
  if (!settings.title.trim()) return refuse('请输入直播标题')
  if (!/^\d{0,5}(\.\d\d?)?$/.test(price)) return refuse('收费金额不正确')
  if (!/^(\d{6})?$/.test(password)) return refuse('密码必须为6位数字')
  Object.assign(room, settings)
  // A page may set up a running show anew without knowing its terms: they stay unless it sends others.
  const isNew = groups.length > 0 && groups.join() !== room.access.groups.join()
  const goesOn = room.show?.kind === kind && !Number(price) && !password && !isNew
  // A password takes the place of a price.
  if (!goesOn) setAccess(room, { coins: password ? 0 : Number(price), password, groups })
  dismissStrangers(room)
}

forAnchor(api.editRoom, 'roomnumber', (sent, room) => {
  const settings = { title: sent.roomtitle, cover: sent.roombg, introduction: sent.roomnotice, topic: sent.roomnotice1 }
  return configure(room, 'pushed', settings, sent.is_charge === '2' ? sent.roomprice : '', {
    password: sent.password,
    groups: [],
  })
})

/** Whoever has reserved or bought it hears that it begins, and what it costs them yet. */
function tellWaiting({ id, title, bookedBy = [] }: Appointment, price: number, holders: Set<number>) {
  const page = routeText('/pages/live/liveDetail/index', { open_id: id, istype: 4 })
  for (const member of new Set([...holders, ...bookedBy.map(({ memberId }) => memberId)])) {
    const fee = price && !holders.has(member) ? `观看需要先购买，票价${inCny(price)}。` : ''
    tellMember(member, { title: '直播开始', text: `您预约的直播“${title}”开始了。${fee}` }, page)
  }
}

/** The terms of its announcement hold, unless the anchor has just set others. */
function begin(room: Room, kind: ShowKind, sent: { roomtype: string; appointment_id: string }) {
  const announced = room.liveId
    ? scheduledLive(room.liveId)?.appointment
    : toBegin(room).find(({ id }) => same(id, sent.appointment_id))
  if (announced && !room.liveId && !room.access.coins && !room.access.password) {
    const { price = 0, password = '' } = announced
    setAccess(room, { ...room.access, coins: toCny(price), password })
  }
  const show = beginShow(room, kind, Number(sent.roomtype))
  if (announced) {
    const terms = { isAnnounced: true, isSequel: !!announced.show, ticketHolders: new Set(ticketHolders(announced)) }
    Object.assign(announced, { show: Object.assign(show, terms), kind })
    tellWaiting(announced, toFen(room.access.coins), show.ticketHolders)
  } else readmit(room)
  dismissStrangers(room)
  return show
}

// An anchor who was cut off goes on with the show that still runs: its viewers have paid for it.
forAnchor(api.beginPushedShow, 'GroupId', (sent, room) => {
  const { id, figures } = room.show?.kind === 'pushed' && !room.show.loop ? room.show : begin(room, 'pushed', sent)
  const coupon = vouchersOf(room).map(voucher => cardOf(voucher))
  return {
    GroupInfo: { record_id: id },
    personTime: figures.visitors,
    praiseLike: figures.likes,
    coupon,
    count: coupon.length,
    imagelist: coursewareOf(room),
  }
})

const runsAlready = (room: Room) => ({ code: api.BEGUN_BEFORE, msg: '直播已开始', record_id: room.show?.id })

/** Its terms are those of its announcement; once ended, it may begin again as another show. */
function beginFromBrowser(room: Room, sent: { title: string; backcloth: string; roomtype: string; appointment_id: string }) {
  if (room.show) return runsAlready(room)
  const live = scheduledLive(room.liveId)!.appointment
  const running = roomOnAir(room.anchorId)?.show
  if (running) return refuse(`您的直播“${running.title}”还在进行，请先结束`)
  if (!isFromBrowser(live) && !toBegin(roomOf(room.anchorId)!).includes(live)) return refuse('该直播已结束')
  // With these the live's own page leads its buyers to this room.
  Object.assign(live, { roomtypegroup: BROWSER_ANCHORED, roomNumber: room.number })
  Object.assign(room, { title: sent.title.trim() || room.title, cover: sent.backcloth || room.cover })
  const { id } = begin(room, 'interactive', sent)
  // The console sends only after this answer.
  expectAnchor(room)
  return { record_id: id }
}

forAnchor(api.beginOrScheduleShow, 'GroupId', (sent, room) => {
  if (room.liveId) return beginFromBrowser(room, sent)
  const { title, backcloth: cover, description: introduction, cipher: password } = sent
  const groups = sent.identify.split(',').filter(Boolean)
  if (sent.state === '2') {
    const kindCodes = { roomtype: Number(sent.roomtype), roomtypegroup: Number(sent.roomtypegroup) }
    return schedule(room, sent.ptime, {
      kind: 'interactive',
      title,
      cover,
      groups,
      price: password ? 0 : toFen(sent.price),
      password,
      calendarId: sent.calendar_id_yh,
      ...kindCodes,
    })
  }
  // The terms are read from their own fields: `type` can't express groups together with a fee.
  const refusal = configure(room, 'interactive', { title, cover, introduction }, sent.price, { password, groups })
  if (refusal) return refusal
  if (room.show?.kind === 'interactive') return runsAlready(room)
  return { record_id: begin(room, 'interactive', sent).id }
})

/** Figures only rise: a report that leaves one out, or comes late, takes nothing back. */
function report({ show }: Room, likes: string, visitors: string, online = '') {
  if (!show) return NO_SHOW
  const { figures } = show
  const higher = (known: number, sent: string) => Math.max(known, Number(sent) || 0)
  figures.likes = higher(figures.likes, likes)
  figures.visitors = higher(figures.visitors, visitors)
  figures.mostOnline = higher(figures.mostOnline, online)
}

forAnchor(api.reportPushedShow, 'GroupId', ({ praisenum, visitors, looknum }, room) => report(room, praisenum, visitors, looknum))
forAnchor(api.reportInteractiveShow, 'groupid', ({ praisenum, visitors, look }, room) => report(room, praisenum, visitors, look))

// Viewers aren't told here: they learn of the end when the anchor's app dissolves the room's group.
forAnchor(api.closePushedShow, 'GroupId', (_, room) => {
  closeShow(room)
  dismissHost(room)
})

forAnchor(api.closeInteractiveShow, 'roomnumber', ({ praise, visitors }, room) => {
  report(room, praise, visitors)
  endShow(room)
})

forAnchor(api.turnPage, 'roomnumber', (_, room) => {
  if (!room.show) return NO_SHOW
  if (!room.show.coursewareOpened) sayInRoom(room, '主播打开了PPT')
  room.show.coursewareOpened = true
})
