/** The signalling service: it seats those who may be in a room, and hands their signals on. It carries no media. */
import { same } from '@/platform/basics'
import { readJson } from '@/platform/routes'
import {
  type Entry,
  type FromMember,
  type FromService,
  type Presence,
  type Role,
  type Seat,
  SEAT_KEPT,
  type Signal,
  streamRoom,
} from '@/platform/rtc/protocol'
import type { Line, LineListener } from '../../frame'
import { signatureOf } from '../../messaging/accounts'
import { closeShow, isLetIn, type Room, roomByNumber, type Show } from '../live/lives'
import { mayEnter, orderInRoom } from './rooms'
import { daysAgo, nextId, state } from '../state'
import { streamKey } from './streams'

type Newcomer = 'guest' | 'coHost'

interface Place {
  roomId: string
  seat: Seat
  pass: string
  /** None while the seat waits for its member to come back. */
  line?: Line
  /** The anchors of other live rooms with whom this one is linked. */
  linked: Set<Place>
  /** The members whom this anchor has agreed to take in, once each: viewers to send, and other anchors to link. */
  welcomes: Record<Newcomer, Set<string>>
  vacating?: ReturnType<typeof setTimeout>
}

/** Long enough to open the page again and go on with the show, for which its viewers may have paid. */
const ANCHOR_AWAITED = 120_000

const WATCHING: Presence = { role: 'audience', audio: false, video: false, screen: false }

const places = state(() => new Set<Place>())
const placesIn = (roomId: string) => [...places()].filter(place => place.roomId === roomId)

const tell = (line: Line | undefined, said: FromService) => line?.send(JSON.stringify(said))

/** The room's own seats, the anchors who are linked with its anchor, and for a linked anchor all who watch over there. */
function seatsSeenFrom(own: Place): Seat[] {
  const here = placesIn(own.roomId)
  const visitors = here.flatMap(host =>
    [...host.linked].map(({ seat, roomId }) => ({ ...seat, roomId, onlySends: host !== own })),
  )
  const watchers = [...own.linked]
    .flatMap(host => placesIn(host.roomId).filter(place => place !== host))
    .map(({ seat }) => ({ ...seat, ...WATCHING }))
  return [...here.map(place => place.seat), ...visitors, ...watchers]
}

const roomsAround = (roomId: string) => [roomId, ...placesIn(roomId).flatMap(({ linked }) => [...linked].map(far => far.roomId))]

function tellSeats(roomIds: string[]) {
  for (const place of places())
    if (roomIds.includes(place.roomId)) tell(place.line, { say: 'seats', yours: place.seat.number, seats: seatsSeenFrom(place) })
}

/** Gives the rooms whose seats have changed. */
function unlink(place: Place, userId?: string) {
  const around = roomsAround(place.roomId)
  for (const far of place.linked) {
    if (userId && far.seat.userId !== userId) continue
    far.linked.delete(place)
    place.linked.delete(far)
  }
  if (!userId) place.welcomes.coHost.clear()
  return around
}

function dismiss(place: Place, say: 'kickedOut' | 'closed') {
  const elsewhere = unlink(place).filter(roomId => roomId !== place.roomId)
  places().delete(place)
  tell(place.line, { say })
  tellSeats(elsewhere)
  awaitAnchor(place)
}

function vacate(place: Place) {
  const around = unlink(place)
  if (!places().delete(place)) return
  tellSeats(around)
  awaitAnchor(place)
}

export const closeMeeting = (roomId: string) => placesIn(roomId).forEach(place => dismiss(place, 'closed'))

const streamName = (roomId: string) => (roomId.startsWith(streamRoom('')) ? roomId.slice(streamRoom('').length) : undefined)
/** The live room to which a real-time room or a stream belongs. */
const liveRoomOf = (roomId: string) => roomByNumber(streamName(roomId) ?? roomId)
const isHost = ({ roomId, seat }: Place) => seat.role === 'anchor' && String(liveRoomOf(roomId)?.anchorId) === seat.userId
const hostOf = (roomId: string) => placesIn(roomId).find(isHost)

/** The live room whose running show is sent from this place. */
function roomSentInto(place: Place) {
  const room = liveRoomOf(place.roomId)
  const kind = streamName(place.roomId) ? 'pushed' : 'interactive'
  return isHost(place) && room?.show?.kind === kind && !room.show.loop ? room : undefined
}

/** Cuts off the page that sends the show, whoever has closed it. */
export function dismissHost(room: Room) {
  for (const host of [hostOf(room.number), hostOf(streamRoom(room.number))]) if (host) dismiss(host, 'closed')
}

/** For everybody at once. */
export function endShow(room: Room) {
  closeShow(room)
  dismissHost(room)
  dismissStrangers(room)
}

/** The shows that anchors were sending when they were lost, by their pass: a page that comes back too late must hear of the end. */
const lostShows = state(() => new Map<string, Show>())

/** An anchor whose tab has closed may come back for a while; then the service ends the show. */
function awaitAnchor(gone: Place) {
  const room = roomSentInto(gone)
  if (!room) return
  lostShows().set(gone.pass, room.show!)
  expectAnchor(room)
}

/** A show that nobody comes to send is closed. */
export function expectAnchor(room: Room) {
  const { show } = room
  if (!show) return
  clearTimeout(show.deserted?.timer)
  const timer = setTimeout(() => {
    if (room.show !== show) return
    show.cutOff = true
    endShow(room)
  }, ANCHOR_AWAITED)
  show.deserted = { timer, until: daysAgo(0) + ANCHOR_AWAITED / 1000 }
}

/** A call's room names its two members. */
const calledIn = (roomId: string) => (roomId.startsWith('call:') ? roomId.split(':').slice(1, 3) : undefined)

function admits({ roomId, userId }: Pick<Entry, 'roomId' | 'userId'>) {
  const called = calledIn(roomId)
  if (called) return called.includes(userId)
  const [order, live] = [orderInRoom(roomId), liveRoomOf(roomId)]
  return order ? mayEnter(order, userId) : !!live && isLetIn(live, userId)
}

/** Who was let into one show has no right to the next, nor to the same on new terms. */
export function dismissStrangers(room: Room) {
  const seated = [...placesIn(room.number), ...placesIn(streamRoom(room.number))]
  for (const place of seated) if (!isLetIn(room, place.seat.userId)) dismiss(place, 'closed')
}

/** In a stream the address has said who pushes. In a live room a viewer begins to send only when its anchor has agreed. */
function roleFor({ roomId, seat }: Place, wanted: Role) {
  if (streamName(roomId)) return seat.role
  const live = liveRoomOf(roomId)
  if (!live || wanted !== 'anchor' || seat.role === 'anchor' || String(live.anchorId) === seat.userId) return wanted
  return hostOf(roomId)?.welcomes.guest.delete(seat.userId) ? wanted : 'audience'
}

function present(place: Place, { role, audio, video, screen }: Presence) {
  Object.assign(place.seat, { role: roleFor(place, role), audio: !!audio, video: !!video, screen: !!screen })
  // The anchor is back, or has just begun to send.
  const show = roomSentInto(place)?.show
  if (show) show.deserted = void clearTimeout(show.deserted?.timer)
}

const newPlace = ({ roomId, userId, role }: Entry, pass: string): Place => ({
  roomId,
  pass,
  seat: { number: nextId(), userId, ...WATCHING, ...(streamName(roomId) && { role }) },
  linked: new Set(),
  welcomes: { guest: new Set(), coHost: new Set() },
})

function enter(line: Line, entry: Entry & Presence & { pass: string }) {
  const { roomId, userId, pass } = entry
  const refuse = (reason: string) => void tell(line, { say: 'refused', reason })
  if (typeof roomId !== 'string' || typeof userId !== 'string') return refuse('登录已失效')
  const isStream = !!streamName(roomId)
  if (entry.signature !== (isStream ? streamKey(entry) : signatureOf(userId))) return refuse('登录已失效')

  // Who hears "closed" ends what runs in the room: a later show is another page's.
  if (lostShows().get(pass)?.endedAt) return tell(line, { say: liveRoomOf(roomId)?.show ? 'kickedOut' : 'closed' })

  const live = liveRoomOf(roomId)
  if (live) dismissStrangers(live)
  // An anchor may watch their own stream.
  const before = placesIn(roomId).find(({ seat }) => seat.userId === userId && (!isStream || seat.role === entry.role))
  const kept = before?.pass === pass ? before : undefined
  if (!kept && !admits(entry)) return refuse('无权进入该房间')
  if (before && !kept) dismiss(before, 'kickedOut')

  const place = kept ?? newPlace(entry, pass)
  clearTimeout(place.vacating)
  present(place, entry)
  places().add(Object.assign(place, { line }))
  const recording = isStream && live?.show?.loop
  if (recording) tell(line, { say: 'recording', address: recording })
  tellSeats(roomsAround(roomId))
}

function change(own: Place, presence: Presence) {
  present(own, presence)
  tellSeats(roomsAround(own.roomId))
}

/** The places in which an anchor's consent is noted: their own, and for a co-host also those of all anchors linked with them. */
function hostsFor(as: Newcomer, { number }: Room) {
  const host = hostOf(number)
  return host ? [host, ...(as === 'coHost' ? host.linked : [])] : []
}

export const welcome = (as: Newcomer, room: Room, userId: string) =>
  hostsFor(as, room).forEach(({ welcomes }) => welcomes[as].add(userId))

export const takeWelcomeBack = (as: Newcomer, room: Room, userId: string) =>
  hostsFor(as, room).forEach(({ welcomes }) => welcomes[as].delete(userId))

/** Ends the guest's sending, whether or not their own page obeys. */
export function sendGuestAway(room: Room, userId: string) {
  takeWelcomeBack('guest', room, userId)
  const guest = placesIn(room.number).find(place => place.seat.userId === userId && !isHost(place))
  if (guest) change(guest, { ...guest.seat, role: 'audience' })
}

/** A room that is anchored from a browser has no co-hosts. */
function mayLink(place: Place) {
  const room = roomSentInto(place)
  return room?.show?.kind === 'interactive' && !room.liveId
}

function link(own: Place, { roomId, userId }: Pick<Entry, 'roomId' | 'userId'>) {
  const far = placesIn(roomId).find(place => place.seat.userId === userId)
  if (!far || far === own || ![own, far].every(mayLink) || !far.welcomes.coHost.delete(own.seat.userId))
    return tell(own.line, { say: 'linked', userId, reason: '无法与该主播连线' })
  own.welcomes.coHost.delete(userId)
  own.linked.add(far)
  far.linked.add(own)
  tellSeats([own.roomId, roomId])
  tell(own.line, { say: 'linked', userId })
}

function handOn(own: Place, to: number, signal: Signal) {
  const around = roomsAround(own.roomId)
  const addressee = [...places()].find(place => place.seat.number === to && around.includes(place.roomId))
  tell(addressee?.line, { say: 'signal', from: own.seat.number, signal })
}

export function acceptSignallingLine(line: Line): LineListener {
  const ownPlace = () => [...places()].find(place => place.line === line)

  return {
    heard(text) {
      const said = readJson<FromMember>(text)
      const own = ownPlace()
      if (!own) return said?.say === 'enter' && enter(line, said)
      if (said?.say === 'leave') vacate(own)
      if (said?.say === 'change') change(own, said)
      if (said?.say === 'link') link(own, said)
      if (said?.say === 'unlink') tellSeats(unlink(own, said.userId))
      if (said?.say === 'signal') handOn(own, said.to, said.signal)
    },
    closed() {
      const own = ownPlace()
      if (own) Object.assign(own, { line: undefined, vacating: setTimeout(vacate, SEAT_KEPT, own) })
    },
  }
}

const roomsOf = (id: number) =>
  [...places()].flatMap(({ seat, line, roomId }) => (line && seat.userId === String(id) ? roomId : []))

/** Whether the member is in a call with the other, who may not have answered yet. */
export const isCalling = (id: number, other: number) => roomsOf(id).some(roomId => calledIn(roomId)?.includes(String(other)))

/** Whether two members hear each other in a call, or in the consultation room of that number. */
export const areTalking = (one: number, other: number, room?: number) =>
  roomsOf(one).some(roomId => (calledIn(roomId) || same(roomId, room)) && roomsOf(other).includes(roomId))

/** Whether the member talks with somebody just now, but not with the one who asks. */
export const isTalkingPast = (asker: number | undefined, id: number) =>
  roomsOf(id).some(roomId => {
    const others = placesIn(roomId).flatMap(({ seat }) => (seat.userId === String(id) ? [] : seat.userId))
    return !liveRoomOf(roomId) && others.length > 0 && !others.includes(String(asker))
  })

/** Whether the member is in a call or a running consultation room. */
export const isTalking = (userId: string) =>
  [...places()].some(place => place.seat.userId === userId && !liveRoomOf(place.roomId))

/** Whether a show is being sent at this moment. An anchor whose connection has broken keeps the place, but sends nothing. */
export const isBeingSent = ({ number, show }: Room) =>
  !!show && (!!show.loop || !!hostOf(show.kind === 'pushed' ? streamRoom(number) : number)?.line)

/** For how many seconds a running show still waits for its anchor. Nothing while it is being sent. */
export const awaitsFor = (room: Room) =>
  isBeingSent(room) ? undefined : room.show?.deserted ? Math.max(0, room.show.deserted.until - daysAgo(0)) : ANCHOR_AWAITED / 1000

export const isStreamActive = (roomNumber: string) => !!roomByNumber(roomNumber)?.show?.loop || !!hostOf(streamRoom(roomNumber))
