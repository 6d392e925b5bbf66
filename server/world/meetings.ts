/** The signalling service: it seats those who may be in a room, and hands their signals on. It carries no media. */
import { readJson } from '@/platform/routes'
import { type Entry, type FromMember, type FromService, type Presence, type Seat, SEAT_KEPT } from '@/platform/rtc/protocol'
import type { Line, LineListener } from '../frame'
import { signatureOf } from '../messaging/accounts'
import { records } from '../messaging/records'
import { belongsInRoom, mayEnter, orderInRoom } from './rooms'
import { nextId, state } from './state'

interface Place {
  roomId: string
  seat: Seat
  pass: string
  /** None while the seat waits for its member to come back. */
  line?: Line
  vacating?: ReturnType<typeof setTimeout>
}

const places = state(() => new Set<Place>())
const placesIn = (roomId: string) => [...places()].filter(place => place.roomId === roomId)

const tell = (line: Line | undefined, said: FromService) => line?.send(JSON.stringify(said))

function tellSeats(roomId: string) {
  const seats = placesIn(roomId).map(place => place.seat)
  for (const { line, seat } of placesIn(roomId)) tell(line, { say: 'seats', yours: seat.number, seats })
}

function dismiss(place: Place, say: 'kickedOut' | 'closed') {
  places().delete(place)
  tell(place.line, { say })
}

const vacate = (place: Place) => places().delete(place) && tellSeats(place.roomId)

export const closeMeeting = (roomId: string) => placesIn(roomId).forEach(place => dismiss(place, 'closed'))

/** A call's room names its two members; a live room is open to everybody. */
function admits({ roomId, userId }: Entry) {
  const [kind, ...named] = roomId.split(':')
  if (kind === 'call') return named.slice(0, 2).includes(userId)
  const order = orderInRoom(roomId)
  return order ? mayEnter(order, userId) : !!records().groups.get(roomId)?.live
}

/** Before an order got its room, somebody may have opened a live room under that number and sat down in it. */
function dismissStrangers(roomId: string) {
  const order = orderInRoom(roomId)
  for (const place of placesIn(roomId)) if (order && !belongsInRoom(order, place.seat.userId)) dismiss(place, 'closed')
}

const presenceOf = ({ role, audio, video }: Presence): Presence => ({ role, audio: !!audio, video: !!video })

function enter(line: Line, entry: Entry & Presence & { pass: string }) {
  const { roomId, userId, pass } = entry
  const refuse = (reason: string) => void tell(line, { say: 'refused', reason })
  if (typeof roomId !== 'string' || typeof userId !== 'string' || entry.signature !== signatureOf(userId))
    return refuse('登录已失效')

  dismissStrangers(roomId)
  const before = placesIn(roomId).find(place => place.seat.userId === userId)
  const kept = before?.pass === pass ? before : undefined
  if (!kept && !admits(entry)) return refuse('无权进入该房间')
  if (before && !kept) dismiss(before, 'kickedOut')

  const place = kept ?? { roomId, pass, seat: { number: nextId(), userId, ...presenceOf(entry) } }
  clearTimeout(place.vacating)
  Object.assign(place.seat, presenceOf(entry))
  places().add(Object.assign(place, { line }))
  tellSeats(roomId)
}

export function acceptSignallingLine(line: Line): LineListener {
  const ownPlace = () => [...places()].find(place => place.line === line)

  return {
    heard(text) {
      const said = readJson<FromMember>(text)
      const own = ownPlace()
      if (!own) return said?.say === 'enter' && enter(line, said)
      if (said?.say === 'leave') vacate(own)
      if (said?.say === 'change') {
        Object.assign(own.seat, presenceOf(said))
        tellSeats(own.roomId)
      }
      if (said?.say === 'signal') {
        const addressee = placesIn(own.roomId).find(place => place.seat.number === said.to)
        tell(addressee?.line, { say: 'signal', from: own.seat.number, signal: said.signal })
      }
    },
    closed() {
      const own = ownPlace()
      if (own) Object.assign(own, { line: undefined, vacating: setTimeout(vacate, SEAT_KEPT, own) })
    },
  }
}

/** Whether the member is in a call or a running consultation room. */
export const isTalking = (userId: string) =>
  [...places()].some(place => place.seat.userId === userId && !records().groups.get(place.roomId)?.live)
