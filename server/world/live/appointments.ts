/** The shows that anchors have announced: who may know of one, who wants to be there, and what it becomes. */
import { MORNING_MEETINGS } from '@/features/live/meetings/api'
import { beforeAnswering, refuse } from '../../frame'
import { areApart } from '../account/blocks'
import type { Member } from '../account/members'
import { tellMember } from '../chat/notices'
import { isAmount } from '../money/amounts'
import { ENTRY_GROUPS } from './admission'
import { type Appointment, type Booking, closeRoomOf, isToBeContinued, type Room, rooms, type ShowKind } from './lives'
import { BROWSER_ANCHORED } from './seeds'
import { refundTickets, ticketHolders } from '../orders/seats'
import { daysAgo, nextId } from '../state'

const bySoonest = (a: Appointment, b: Appointment) => a.at - b.at

/** The soonest first, without those that have begun: the room keeps these only for their own pages and their buyers. */
export const upcoming = (room: Room) => room.appointments.filter(({ show }) => !show).sort(bySoonest)

/** Its anchor can begin also the one that they were cut off from. */
export const toBegin = (room: Room) => room.appointments.filter(({ show }) => !show || isToBeContinued(show)).sort(bySoonest)

export const isFromBrowser = ({ roomtypegroup }: Appointment) => roomtypegroup === BROWSER_ANCHORED

/** What a phone can start. `livetype` is "2" for interactive shows. */
function isOfKind(one: Appointment, livetype: string) {
  const kind: ShowKind = livetype === '2' ? 'interactive' : 'pushed'
  return one.kind === kind && !isFromBrowser(one)
}
export const appointmentsOf = (room: Room, livetype: string) => upcoming(room).filter(one => isOfKind(one, livetype))

const DAYS_AHEAD = 2

export const isMeeting = ({ roomtypegroup }: Appointment) => roomtypegroup === MORNING_MEETINGS

/**
 * The announced lives that an anchor can choose when starting a show. Those further off keep their day, for which people have
 * reserved them. A morning meeting can be held in any kind of show.
 */
export const dueAppointments = (room: Room, livetype: string) =>
  toBegin(room)
    .filter(one => isMeeting(one) || isOfKind(one, livetype))
    .filter(({ at }) => at < daysAgo(-DAYS_AHEAD))

export const scheduledLives = () => rooms().flatMap(room => room.appointments.map(appointment => ({ room, appointment })))
export const scheduledLive = (id: unknown) => scheduledLives().find(({ appointment }) => String(appointment.id) === String(id))

/** Whether a member may know of an announced live: not past a block, and if it is for certain groups, only as one of them. */
export const isOpenTo = (member: Member | undefined, room: Room, { groups = [] }: Pick<Appointment, 'groups'>) =>
  !areApart(member?.id, room.anchorId) &&
  (!groups.length || (!!member && (member.id === room.anchorId || groups.some(code => ENTRY_GROUPS[code]?.holds(member, room)))))

/** Whoever waits for it hears so, and gets back what they have paid. */
export function callOff(room: Room, live: Appointment) {
  room.appointments = room.appointments.filter(one => one !== live)
  closeRoomOf(live)
  const paid = ticketHolders(live)
  refundTickets(live)
  const news = { title: '直播取消', text: `您预约的直播“${live.title}”已取消。` }
  for (const { memberId } of live.bookedBy ?? [])
    if (!paid.includes(memberId)) tellMember(memberId, news, '/pages/live_broadcast/index/index')
}

// An anchor may begin late, but nobody waits for ever.
beforeAnswering(() => {
  for (const { room, appointment } of scheduledLives())
    if (!appointment.show && appointment.at < daysAgo(1)) callOff(room, appointment)
})

/** `time` reads "2026-03-07 20:00". Gives the refusal where a value won't do. A repeat, as after a lost reply, adds nothing. */
export function schedule(room: Room, time: string, appointment: Omit<Appointment, 'id' | 'at'>) {
  const at = Math.floor(new Date(time.replace(' ', 'T')).getTime() / 1000)
  if (!(at > daysAgo(0))) return refuse('开播时间必须晚于当前时间')
  if (!appointment.title.trim()) return refuse('请输入直播标题')
  if (!isAmount(appointment.price ?? 0, 0)) return refuse('收费金额不正确')
  if (
    room.appointments.some(
      one => one.at === at && one.kind === appointment.kind && one.title === appointment.title && one.price === appointment.price,
    )
  )
    return
  room.appointments.push({ ...appointment, id: nextId(), at })
}

type Bookable = { bookedBy?: Booking[] }
export const bookingOf = ({ bookedBy = [] }: Bookable, member: Member | undefined) =>
  bookedBy.find(({ memberId }) => memberId === member?.id)

/** Once for each member. */
export function book(live: Bookable, member: Member, calendarId = ''): Booking {
  const known = bookingOf(live, member)
  if (known) return known
  const booking = { id: nextId(), memberId: member.id, calendarId }
  live.bookedBy = [...(live.bookedBy ?? []), booking]
  return booking
}

export function unbook(live: Bookable, member: Member) {
  live.bookedBy = live.bookedBy?.filter(({ memberId }) => memberId !== member.id)
}

/** The one with which the running show has begun. */
export const onAir = (room: Room) => room.show && room.appointments.find(({ show }) => show === room.show)

export const coursewareOf = (room: Room) => onAir(room)?.courseware ?? room.courseware
