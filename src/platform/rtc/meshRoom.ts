import { emitter, endsWithScope, PlatformError } from '../basics'
import { noAnswer } from '../http'
import { EARPIECE } from '../media/audio'
import { type Link, openLink } from './link'
import { place } from './playback'
import { type Entry, type FromService, type Presence, type Role, type Seat, SEAT_KEPT } from './protocol'
import { createSender } from './sender'
import { openSignalling } from './signalling'
import type { RtcEvents, RtcRoom, Scene, Stream } from './types'

const VOLUME_EVERY = 500
const QUALITY_EVERY = 2000

interface Stay {
  roomId: string
  line: ReturnType<typeof openSignalling>
  meters: ReturnType<typeof setInterval>[]
  entered: Promise<void>
  settle(failure?: PlatformError): void
  /** The own seat's number, once there is one. */
  seat?: number
  /** By the other anchor's id: what to call once a link with them has succeeded or failed. */
  linking: Map<string, Stay['settle']>
}

function awaited() {
  let settle!: Stay['settle']
  const outcome = new Promise<void>((done, fail) => (settle = failure => (failure ? fail(failure) : done())))
  return { outcome, settle }
}

const hasLeft = () => new PlatformError('left', '已离开房间')

/** A room in which each pair of members has a connection of its own. Made in a page's setup, it is left with the page. */
export function createMeshRoom(scene: Scene): RtcRoom {
  const { on, emit } = emitter<RtcEvents>()
  const sender = createSender(sendingChanged)
  const views = { camera: new Map<string, HTMLElement | null>(), screen: new Map<string, HTMLElement | null>() }
  /** One connection to each other person, by their seat in the room. */
  const links = new Map<number, Link & { userId: string; sounded?: boolean }>()
  const silenced = new Set<string>()
  /** The others who send, as the listeners know them. */
  let announced: Seat[] = []
  let role: Role = 'anchor'
  let volume = 1
  let stay: Stay | undefined

  const sends = (member: { role: Role }) => scene === 'meeting' || member.role === 'anchor'
  const presence = (): Presence => ({
    role,
    audio: sender.isOn('audio'),
    video: sender.isOn('video'),
    screen: !!sender.outgoing('screen'),
  })

  function sendingChanged() {
    links.forEach(link => link.tracksChanged())
    stay?.line.say({ say: 'change', ...presence() })
    emit('sending')
  }

  function connect(own: Seat, { number, userId, onlySends }: Seat) {
    const link = openLink({
      offers: own.number > number,
      outgoing: way => (sends({ role }) && !onlySends ? sender.outgoing(way) : null),
      signal: signal => stay?.line.say({ say: 'signal', to: number, signal }),
      broken(isNew) {
        if (!announced.some(seat => seat.number === number)) return
        if (scene === 'meeting') emit('reconnecting')
        else if (isNew) emit('unreachable', { userId })
      },
      soundBlocked: () => emit('autoplayBlocked'),
    })
    link.sound.volume = volume
    place(link.picture, views.camera.get(userId))
    place(link.screen, views.screen.get(userId))
    links.set(number, { ...link, userId })
  }

  /** Mutes whoever is silenced or in the audience, whatever their end may send. */
  function silence() {
    for (const [number, { sound, userId }] of links)
      sound.muted = silenced.has(userId) || !announced.some(seat => seat.number === number)
  }

  function tellVolume() {
    const levels = [...links.values()].map(link => {
      const level = link.level()
      if (level !== undefined && !link.sounded) {
        link.sounded = true
        emit('firstAudio', { userId: link.userId })
      }
      return { userId: link.userId, level: level ?? 0 }
    })
    emit('volume', levels)
  }

  async function tellQuality() {
    // A broken link says nothing about the own line. One that is closed meanwhile may refuse its figures.
    const sound = [...links.values()].filter(link => scene === 'meeting' || link.isUp())
    const grades = await Promise.all(sound.map(link => link.grade())).catch(() => [])
    const worst = (way: 'up' | 'down') => Math.max(...grades.map(grade => grade[way]))
    if (grades.length) emit('quality', { up: worst('up'), down: worst('down') })
  }

  function keepLinks(wanted: Seat[]) {
    for (const [number, link] of links) {
      if (wanted.some(seat => seat.number === number)) continue
      link.close()
      links.delete(number)
    }
  }

  function announce(seats: Seat[]) {
    const before = announced
    announced = seats
    for (const { userId, roomId, ...now } of seats) {
      const known = before.find(seat => seat.userId === userId)
      if (!known) emit('entered', { userId, roomId })
      for (const kind of ['audio', 'video'] as const) if (now[kind] !== !!known?.[kind]) emit(kind, { userId, on: now[kind] })
      if (!!now.screen !== !!known?.screen) emit('video', { userId, on: !!now.screen, stream: 'screen' })
    }
    for (const { userId } of before) if (!seats.some(seat => seat.userId === userId)) emit('left', { userId })
  }

  function seated(current: Stay, yours: number, seats: Seat[]) {
    const own = seats.find(seat => seat.number === yours)!
    const others = seats.filter(seat => seat !== own)
    const partners = others.filter(seat => sends(own) || sends(seat))
    // The others take a member with a new seat for a new member, so all links begin anew.
    keepLinks(current.seat === yours ? partners : [])
    current.seat = yours
    for (const seat of partners) if (!links.has(seat.number)) connect(own, seat)
    current.settle()
    announce(others.filter(sends))
    silence()
  }

  function exit(failure: PlatformError) {
    stay?.settle(failure)
    stay?.linking.forEach(settle => settle(failure))
    stay?.line.close()
    stay?.meters.forEach(clearInterval)
    stay = undefined
    announced = []
    keepLinks([])
  }

  function leave() {
    exit(hasLeft())
    sender.free()
  }

  /** Until the entry has succeeded, only the entry fails, and the devices stay as they are. */
  function ended(how: 'lost' | 'kickedOut' | 'closed', failure = noAnswer()) {
    if (!stay?.seat) return exit(failure)
    leave()
    emit(how)
  }

  function heard(said: FromService) {
    if (said.say === 'seats') seated(stay!, said.yours, said.seats)
    else if (said.say === 'signal') links.get(said.from)?.heard(said.signal)
    else if (said.say === 'refused') ended('closed', new PlatformError('refused', said.reason))
    else if (said.say === 'linked')
      stay!.linking.get(said.userId)?.(said.reason ? new PlatformError('refused', said.reason) : undefined)
    else if (said.say === 'recording') emit('recording', said.address)
    else ended(said.say)
  }

  async function enter(entry: Entry) {
    if (!globalThis.RTCPeerConnection) throw new PlatformError('unavailable', '当前环境不支持通话')
    if (stay?.roomId === entry.roomId) return stay.entered
    if (stay) leave()
    role = entry.role
    const { outcome: entered, settle } = awaited()
    const line = openSignalling(entry, { presence, heard, cut: () => emit('reconnecting'), lost: () => ended('lost') })
    const meters = [setInterval(tellVolume, VOLUME_EVERY), setInterval(tellQuality, QUALITY_EVERY)]
    stay = { roomId: entry.roomId, line, meters, entered, settle, linking: new Map() }
    return entered
  }

  return {
    ...sender.controls,
    ...sender.additions,
    on,
    outgoing: sender.outgoing,
    enter,
    leave: endsWithScope(leave),
    stopSending: () => exit(hasLeft()),

    async link(roomId, userId) {
      if (!stay?.seat) throw hasLeft()
      const { outcome, settle } = awaited()
      stay.linking.set(userId, settle)
      stay.line.say({ say: 'link', roomId, userId })
      const givingUp = setTimeout(settle, SEAT_KEPT, noAnswer())
      await outcome.finally(() => clearTimeout(givingUp))
    },

    unlink: userId => stay?.line.say({ say: 'unlink', userId }),

    setRole(next) {
      role = next
      sendingChanged()
    },

    show(userId, view, stream: Stream = 'camera') {
      views[stream].set(userId, view)
      for (const link of links.values()) if (link.userId === userId) place(stream === 'camera' ? link.picture : link.screen, view)
    },

    muteRemote(userId, muted) {
      silenced[muted ? 'add' : 'delete'](userId)
      silence()
    },

    loudspeaker(loud) {
      volume = loud ? 1 : EARPIECE
      links.forEach(link => (link.sound.volume = volume))
    },
  }
}
