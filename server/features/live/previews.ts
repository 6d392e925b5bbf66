import { formatTime } from '@/core/time'
import * as api from '@/features/live/previews/api'
import { same } from '@/platform/basics'
import { forMembers, refuse } from '@server/frame'
import { appointmentsOf, schedule, upcoming } from '@server/world/live/appointments'
import { roomOf } from '@server/world/live/lives'
import { NO_ROOM, ONLY_THE_ANCHOR } from '@server/world/live/talk'
import { refundTickets } from '@server/world/orders/seats'

forMembers(api.getAppointmentInfo, ({ livetype, roomnumber }, member) => {
  const room = roomOf(member.id)
  if (!room || (roomnumber && roomnumber !== room.number)) return ONLY_THE_ANCHOR
  const data = appointmentsOf(room, livetype).map(({ id, title, at, roomtype, roomtypegroup, cover, calendarId, bookedBy }) => ({
    appointment_id: id,
    appointment_title: title,
    roomnumber: room.number,
    timing_day: formatTime(at),
    timing_his: formatTime(at, 'HH:MM'),
    peoplenum: bookedBy?.length ?? 0,
    roomtype,
    roomtypegroup,
    thumb: cover ?? room.cover,
    calendar_id_zb: calendarId,
  }))
  return { data, count: data.length, tt: '暂无直播预告' }
})

forMembers(api.addEcitAppointment, ({ timing_his, appointment_title: title, calendar_id_zb: calendarId }, member) => {
  const room = roomOf(member.id)
  return room ? schedule(room, timing_his, { kind: 'pushed', title, calendarId, roomtype: 0, roomtypegroup: 0 }) : NO_ROOM
})

for (const endpoint of [api.appointmentOff, api.deleteAppointment])
  forMembers(endpoint, ({ appointment_id }, member) => {
    const room = roomOf(member.id)
    const dropped = room && upcoming(room).find(({ id }) => same(id, appointment_id))
    if (!dropped) return refuse('预告不存在')
    room.appointments = room.appointments.filter(one => one !== dropped)
    refundTickets(dropped)
  })
