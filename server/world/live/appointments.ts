import { refuse } from '../../frame'
import type { Appointment, Room, ShowKind } from './lives'
import { daysAgo, nextId } from '../state'

/** The soonest first. `livetype` is "2" for interactive shows. */
export function appointmentsOf(room: Room, livetype: string) {
  const kind: ShowKind = livetype === '2' ? 'interactive' : 'pushed'
  return room.appointments.filter(one => one.kind === kind).sort((a, b) => a.at - b.at)
}

/** `time` reads "2026-03-07 20:00". Gives the refusal where a value won't do. A repeat, as after a lost reply, adds nothing. */
export function schedule(room: Room, time: string, appointment: Omit<Appointment, 'id' | 'at'>) {
  const at = Math.floor(new Date(time.replace(' ', 'T')).getTime() / 1000)
  if (!(at > daysAgo(0))) return refuse('开播时间必须晚于当前时间')
  if (!appointment.title.trim()) return refuse('请输入直播标题')
  if (room.appointments.some(one => one.at === at && one.kind === appointment.kind && one.title === appointment.title)) return
  room.appointments.push({ ...appointment, id: nextId(), at })
}

export function dropAppointment(room: Room, id: string) {
  room.appointments = room.appointments.filter(one => String(one.id) !== id)
}
