/** The live home: its list, what each member pins there, and what an anchor hears before a start. */
import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import { type LiveEntry, liveList } from '@/features/kit/liveEntry/api'
import * as api from '@/features/live/portal/api'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { onlineCount } from '@server/messaging/groups'
import { records } from '@server/messaging/records'
import { examples } from '@server/routeList'
import { isShown } from '@server/world/account/blocks'
import { memberById } from '@server/world/account/members'
import { isBeingSent } from '@server/world/calls/meetings'
import { isFromBrowser, isOpenTo, upcoming } from '@server/world/live/appointments'
import { type Appointment, type LiveProduct, liveProducts, type Room, roomOf, rooms, type Show } from '@server/world/live/lives'
import { state } from '@server/world/state'

examples({
  '/pages/live_broadcast/index/index': { visitors: true },
  '/pages/live/index': { visitors: true },
})

/** The cards that each member has pinned, by their `user_id`. */
const pins = state(() => new Map<number, Set<string>>())

const timeOf = (at: number) => {
  const isToday = new Date(at * 1000).toDateString() === new Date().toDateString()
  return `${isToday ? '今天' : formatTime(at, 'MM-DD')} ${formatTime(at, 'HH:MM')}`
}

const anchorOf = (anchorId: number) => {
  const { nickname, head_img } = memberById(anchorId)!
  return { member_id: anchorId, nickname, head_img }
}

/** As the viewers count it, the anchor among them. */
const onlineIn = (number: string) => (records().groups.has(number) ? onlineCount(number) : 0)

function roomCard({ number, anchorId, title, cover, access }: Room, show: Show): LiveEntry {
  return {
    ...anchorOf(anchorId),
    user_id: `room${anchorId}`,
    backcloth: cover,
    title: show.title || title,
    jumptype: show.kind === 'interactive' ? 3 : 2,
    islive: 1,
    groupid: number,
    roomnumber: number,
    roomprice: access.coins,
    password: access.password && '1',
    pattern: show.kind === 'interactive' ? '连麦' : '',
    looknum: onlineIn(number),
    onlinenum: show.figures.likes + show.figures.visitors,
    utimech: timeOf(show.begunAt),
  }
}

const productCard = ({ id, anchorId, title, price, thumb, running }: LiveProduct): LiveEntry => ({
  ...anchorOf(anchorId),
  user_id: `product${id}`,
  project_id: id,
  backcloth: thumb,
  title,
  jumptype: 1,
  islive: running ? 1 : 2,
  roomprice: price / 100,
  password: '',
  pattern: '直播课',
})

function appointmentCard(room: Room, appointment: Appointment): LiveEntry {
  const { id, title, at, cover, roomNumber = room.number, price = 0, password, bookedBy = [], show } = appointment
  const fromBrowser = isFromBrowser(appointment)
  return {
    ...anchorOf(room.anchorId),
    user_id: `appointment${id}`,
    project_id: id,
    backcloth: cover || room.cover,
    title,
    jumptype: fromBrowser ? 4 : 5,
    islive: show ? 1 : 2,
    groupid: roomNumber,
    roomnumber: roomNumber,
    roomprice: fromBrowser ? formatPrice(price) : price / 100,
    password: password && '1',
    pattern: show ? '直播' : '预约',
    looknum: show && onlineIn(roomNumber),
    people: bookedBy.length ? `${bookedBy.length}人已预约` : 0,
    utimech: timeOf(show?.begunAt ?? at),
  }
}

/** While its anchor isn't on air, a room's card shows the next announced live, and leads to the room's news. */
const asRoomCard = ({ number, anchorId }: Room, { kind }: Appointment): LiveEntry => ({
  user_id: `room${anchorId}`,
  jumptype: kind === 'interactive' ? 3 : 2,
  groupid: number,
  roomnumber: number,
})

answer(liveList, (fields, member) => {
  const shown = rooms().filter(({ anchorId }) => isShown(anchorId))
  const fromBrowsers = shown.flatMap(room =>
    room.appointments.flatMap(one => (isFromBrowser(one) && one.show && !one.show.endedAt ? appointmentCard(room, one) : [])),
  )
  const onAir = [...shown.flatMap(room => (room.show ? roomCard(room, room.show) : [])), ...fromBrowsers]
  if (fields.type === '1') return paged(onAir, fields)
  const cards = [
    ...onAir,
    ...liveProducts()
      .filter(({ anchorId }) => isShown(anchorId))
      .map(productCard),
    ...shown.flatMap(room => {
      const open = upcoming(room).filter(one => isOpenTo(member, room, one))
      const next = !room.show && open.find(one => !isFromBrowser(one))
      return open.map(one => ({ ...appointmentCard(room, one), ...(one === next && asRoomCard(room, one)) }))
    }),
  ]
  const pinned = pins().get(member?.id ?? 0)
  const isPinned = ({ user_id }: LiveEntry) => Number(!!pinned?.has(String(user_id)))
  const wanted = fields.keywords.trim().toLowerCase()
  const found = cards
    .filter(({ title, nickname, roomnumber }) => [title, nickname, roomnumber].some(text => text?.toLowerCase().includes(wanted)))
    .map(card => ({ ...card, istopsort_user: isPinned(card) }))
    .sort((a, b) => b.istopsort_user - a.istopsort_user)
  return paged(found, fields)
})

const setPin = (to: typeof api.pinRoom, change: (mine: Set<string>, card: string) => unknown) =>
  forMembers(to, ({ room_id }, member) => {
    if (!pins().has(member.id)) pins().set(member.id, new Set())
    change(pins().get(member.id)!, room_id)
  })
setPin(api.pinRoom, (mine, card) => mine.add(card))
setPin(api.unpinRoom, (mine, card) => mine.delete(card))

const START_OPTIONS: api.LiveStartOption[] = [
  { value: 0, name: '连麦直播', livetype: 2, roomtype: 0, roomtypegroup: 0 },
  { value: 1, name: '普通直播', livetype: 1, roomtype: 0, roomtypegroup: 0 },
]
const SHARP = 4

// A show whose anchor was cut off isn't reported as open: the next start resumes it, since its viewers may have paid.
forMembers(api.ownPushedRoom, (_, member) => {
  if (member.gate !== 'verified') return refuse('开播前需要完成实名认证', api.RoomInfoCode.unverified)
  const room = roomOf(member.id)
  if (!room) return { data: { authentication: 0, rukou: [], roomnumber: '', definition: 0, flowNumber: '', roombg: '' } }
  const { number: roomnumber, cover: roombg, flowNumber, show } = room
  const data = { authentication: 1, rukou: START_OPTIONS, roomnumber, definition: SHARP, flowNumber, roombg }
  if (show?.kind !== 'pushed' || !isBeingSent(room)) return { data }
  return { code: api.RoomInfoCode.open, msg: '您有一场直播尚未结束', roomnumber, record_id: show.id, data }
})

forMembers(api.ownInteractiveRoom, (_, member) => {
  const room = roomOf(member.id)
  if (!room) return refuse('您还没有直播间')
  const { number: groupid, title, anchorId, introduction, cover, show } = room
  const isOpen = show?.kind === 'interactive' && isBeingSent(room)
  return {
    data: {
      is_live: isOpen ? 2 : 1,
      groupid,
      msgs: isOpen ? '您有一场连麦直播尚未结束' : '',
      title,
      member_id: anchorId,
      description: introduction,
      backcloth: cover,
    },
  }
})
