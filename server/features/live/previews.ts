import { formatTime } from '@/core/time'
import * as api from '@/features/live/previews/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { appointmentsOf, callOff, isFromBrowser, isMeeting, schedule, upcoming } from '@server/world/live/appointments'
import { isToBeContinued, type Room, roomAtComputer, roomOf } from '@server/world/live/lives'
import { NO_ROOM, ONLY_THE_ANCHOR } from '@server/world/live/talk'

const INTERACTIVE = '2'

/** The lives that the anchor can begin or continue from a browser, the free ones first. */
const fromBrowser = ({ appointments }: Room) =>
  appointments
    .filter(one => (isFromBrowser(one) ? !one.show?.endedAt || isToBeContinued(one.show) : isMeeting(one) && !one.show))
    .sort((a, b) => (a.price ?? 0) - (b.price ?? 0) || a.at - b.at)

// The browser's console names no room: each of its lives has one.
forMembers(api.ownPreviews, ({ livetype, roomnumber }, member) => {
  const room = roomOf(member.id)
  if (!room || (roomnumber && roomnumber !== room.number)) return ONLY_THE_ANCHOR
  const atComputer = !roomnumber && livetype === INTERACTIVE
  const data = (atComputer ? fromBrowser(room) : appointmentsOf(room, livetype)).map(live => {
    const { id, title, at, roomtype, roomtypegroup, cover, calendarId, bookedBy, groups } = live
    return {
      appointment_id: id,
      appointment_title: title,
      roomnumber: (atComputer ? roomAtComputer(room, live) : room).number,
      timing_day: formatTime(at),
      timing_his: formatTime(at, 'HH:MM'),
      peoplenum: bookedBy?.length ?? 0,
      roomtype,
      roomtypegroup,
      thumb: cover ?? room.cover,
      calendar_id_zb: calendarId,
      identify: groups?.join(),
    }
  })
  const tt = atComputer && upcoming(room).length ? '您预告的直播只能在手机上开播' : '暂无直播预告'
  return { data, count: data.length, tt }
})

forMembers(api.schedulePushedShow, ({ timing_his, appointment_title: title, calendar_id_zb: calendarId }, member) => {
  const room = roomOf(member.id)
  return room ? schedule(room, timing_his, { kind: 'pushed', title, calendarId, roomtype: 0, roomtypegroup: 0 }) : NO_ROOM
})

for (const endpoint of [api.cancelPushedShow, api.cancelInteractiveShow])
  forMembers(endpoint, ({ appointment_id }, member) => {
    const room = roomOf(member.id)
    const dropped = room && upcoming(room).find(({ id }) => same(id, appointment_id))
    if (!dropped) return refuse('该直播已开播或已取消')
    callOff(room, dropped)
  })
