/** The lives that anchors have scheduled, as others see them: reservations, courseware, and the page that is shared. */
import type { Numeric } from '@/core/endpoints'
import { formatTime } from '@/core/time'
import * as api from '@/features/live/scheduled/api'
import { same } from '@/platform/basics'
import { refreshScreensOf } from '@server/messaging/pushes'
import { answer, forMembers, paged, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { areApart, goneFor } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { pagesOf } from '@server/world/courseware'
import { ENTRY_GROUPS, FANS } from '@server/world/live/admission'
import * as appointments from '@server/world/live/appointments'
import {
  type Appointment,
  endedShows,
  isUnwelcome,
  type Room,
  roomByNumber,
  roomOf,
  roomOfLive,
  roomOfRecord,
  type Show,
} from '@server/world/live/lives'
import { NO_ROOM, ONLY_THE_ANCHOR } from '@server/world/live/talk'
import { holdsTicket } from '@server/world/orders/seats'
import { nextId, SEEDS_FROM } from '@server/world/state'

const MEETING = SEEDS_FROM.live + 106
examples({
  '/pages/live_broadcast/meeting_detail/meeting_detail': { query: { open_id: MEETING, live_status: 2 }, visitors: true },
})

const GONE = refuse('预告不存在')
const isMeeting = ({ groups = [] }: Appointment) => Number(groups.length > 0)

/** The pages of the courseware. A live from a browser has several documents, which the phone shows as one. */
const pagesFor = (live: Appointment) =>
  (appointments.isFromBrowser(live) ? roomOfLive(live.id)?.documents?.flatMap(({ slides }) => slides) : live.courseware) ?? []

answer(api.scheduledLives, ({ member_id, ...paging }, member) => {
  const room = roomOf(member_id)
  if (!room) return memberById(member_id) ? paged([], paging) : NO_ROOM
  const known = appointments.upcoming(room).filter(one => appointments.isOpenTo(member, room, one))
  const rows = known.map((one): api.RoomAppointmentItem => {
    const pages = member?.id === room.anchorId ? pagesFor(one) : []
    const booking = appointments.bookingOf(one, member)
    return {
      log_id: one.id,
      type: one.kind === 'interactive' ? 1 : 2,
      groupid: one.roomNumber ?? room.number,
      title: one.title,
      ktime: `${formatTime(one.at)} ${formatTime(one.at, 'HH:MM')}`,
      timing_day: formatTime(one.at),
      timing_his: formatTime(one.at, 'HH:MM'),
      num: one.bookedBy?.length ?? 0,
      is_pay: Number(!!booking),
      logs_id: booking?.id,
      price: member?.id === room.anchorId || holdsTicket(member, one) ? undefined : one.price,
      identify: isMeeting(one),
      thumb: one.cover ?? room.cover,
      imagelist: pages.length ? pages : '',
    }
  })
  return paged(rows, paging)
})

/** Gives the refusal, or the reservation's id. */
function reserve(room: Room, live: Appointment | undefined, member: Member, calendarId: string) {
  if (!live || live.show || !appointments.isOpenTo(member, room, live)) return GONE
  if (room.anchorId === member.id) return refuse('不能预约自己的直播')
  const { id } = appointments.book(live, member, calendarId)
  refreshScreensOf(room.anchorId)
  return { log_id: id }
}

function cancelReservation(appointmentId: Numeric, member: Member) {
  const { room, appointment } = appointments.scheduledLive(appointmentId) ?? {}
  if (!room || !appointment) return GONE
  appointments.unbook(appointment, member)
  refreshScreensOf(room.anchorId)
}

forMembers(api.reservePushedLive, ({ appointment_id, calendar_id_yh }, member) => {
  const { room, appointment } = appointments.scheduledLive(appointment_id) ?? {}
  return room ? reserve(room, appointment, member, calendar_id_yh) : GONE
})

forMembers(api.reserveInteractiveLive, ({ groupid, calendar_id_yh, log_id }, member) => {
  const room = roomByNumber(groupid)
  if (!room) return NO_ROOM
  const offered = appointments.appointmentsOf(room, '2').filter(one => !isMeeting(one))
  return reserve(room, log_id ? offered.find(({ id }) => same(id, log_id)) : offered[0], member, calendar_id_yh)
})

forMembers(api.cancelPushedReservation, ({ appointment_id }, member) => cancelReservation(appointment_id, member))
forMembers(api.cancelInteractiveReservation, ({ log_id }, member) => cancelReservation(log_id, member))

forMembers(api.setCourseware, async ({ filepath, file_name, appointment_id }, member) => {
  const { room, appointment } = appointments.scheduledLive(appointment_id) ?? {}
  if (!room || !appointment) return GONE
  if (room.anchorId !== member.id) return ONLY_THE_ANCHOR
  const documents = roomOfLive(appointment.id)?.documents
  if (appointment.kind !== 'pushed' && !documents) return refuse('连麦直播不支持课件')
  const pages = filepath ? await pagesOf(filepath) : []
  if (pages instanceof Refusal) return pages
  if (!documents) return void (appointment.courseware = pages)
  // The console names the file that it adds; the phone replaces what is there.
  if (!file_name) {
    appointment.courseware = pages
    documents.splice(0)
  }
  const title = file_name.replace(/\.pdf$/i, '') || '课件'
  if (filepath) documents.unshift({ id: nextId(), title, slides: pages, inUse: !file_name })
})

const stateOf = (show: Show | undefined) => (!show ? '未开始' : show.endedAt ? '已结束' : '直播中')

/** Nobody knows when a live will end before it has. */
const endOf = (show: Show | undefined) =>
  show?.endedAt ? { end_date: formatTime(show.endedAt), end_time: formatTime(show.endedAt, 'HH:MM') } : { end_date: '待定' }

/** A live that nobody had announced, as if it had been for when it began. */
const asAnnounced = (show: Show): Appointment => ({ ...show, at: show.begunAt, roomtypegroup: 0, show })

/** What the announcement leaves open is as in the room; while the live runs, so is its password. */
function recordOf(room: Room, appointment: Appointment) {
  const { id, title, at, show, roomNumber, cover, groups, password } = appointment
  return {
    id,
    title,
    room,
    appointment,
    show,
    start: show?.begunAt ?? at,
    roomNumber: roomNumber ?? room.number,
    cover: cover ?? room.cover,
    groups: groups ?? room.access.groups,
    password: show && !show.endedAt ? (roomOfRecord(show.id) ?? room).access.password : password,
  }
}

function found(id: string, group: string, status: string) {
  const { room, appointment } = appointments.scheduledLive(id) ?? {}
  if (room && appointment) return recordOf(room, appointment)
  // A live that nobody had announced goes by its own id.
  const running = status === '1' ? roomByNumber(group) : roomOfRecord(id)
  if (running?.show) return recordOf(running, appointments.onAir(running) ?? asAnnounced(running.show))
  const past = endedShows().find(show => same(show.id, id))
  const own = past && roomByNumber(past.roomNumber)
  return own && recordOf(own, asAnnounced(past))
}

const NO_LIVE = refuse('直播不存在或已结束')

answer(api.sharedLive, ({ appointment_id, group_id, live_status }, member) => {
  const live = found(appointment_id, group_id, live_status)
  if (!live) return NO_LIVE
  const { room, show, groups } = live
  const isKept = holdsTicket(member, live.appointment)
  if (member && !isKept && isUnwelcome({ ...room, show }, member.id)) return goneFor(member, NO_LIVE, room.anchorId)
  const mayKnow = member?.id === room.anchorId || (groups.length > 0 && appointments.isOpenTo(member, room, { groups }))
  return {
    data: {
      title: live.title,
      start_date: formatTime(live.start),
      start_time: formatTime(live.start, 'HH:MM'),
      ...endOf(show),
      status: stateOf(show),
      roomnumber: live.roomNumber,
      name: memberById(room.anchorId)!.nickname,
      member_id: room.anchorId,
      admits: groups.map(code => ENTRY_GROUPS[code]?.called ?? ENTRY_GROUPS[code]?.name).join('、'),
      is_for_fans: Number(!mayKnow && groups.includes(FANS) && !areApart(member?.id, room.anchorId)),
      cipher: mayKnow ? live.password : '',
      thumb: live.cover,
      log_id: live.id,
    },
  }
})
