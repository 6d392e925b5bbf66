import { emitter, endsWithScope, PlatformError } from '../basics'
import { noAnswer } from '../http'
import { EARPIECE } from '../media/audio'
import { createCapture } from './capture'
import { type Link, openLink } from './link'
import { createPicture, place, play } from './playback'
import type { Entry, FromService, Presence, Role, Seat } from './protocol'
import { openSignalling } from './signalling'
import type { RtcEvents, RtcRoom, Scene } from './types'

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
}

const exactly = (deviceId?: string) => (deviceId ? { exact: deviceId } : undefined)

/** A room in which each pair of members has a connection of its own. Made in a page's setup, it is left with the page. */
export function createMeshRoom(scene: Scene): RtcRoom {
  const { on, emit } = emitter<RtcEvents>()
  const devices = { audio: createCapture('audio', sendingChanged), video: createCapture('video', sendingChanged) }
  const preview = createPicture()
  const views = new Map<string, HTMLElement | null>()
  /** By the other's seat. */
  const links = new Map<number, Link & { userId: string; sounded?: boolean }>()
  const silenced = new Set<string>()
  /** The others who send, as the listeners know them. */
  let announced: Seat[] = []
  let role: Role = 'anchor'
  let volume = 1
  let microphoneId: string | undefined
  let stay: Stay | undefined

  const sends = (member: { role: Role }) => scene === 'meeting' || member.role === 'anchor'
  const presence = (): Presence => ({ role, audio: devices.audio.isOn(), video: devices.video.isOn() })

  function sendingChanged() {
    links.forEach(link => link.tracksChanged())
    stay?.line.say({ say: 'change', ...presence() })
  }

  function connect(own: Seat, { number, userId }: Seat) {
    const link = openLink({
      offers: own.number > number,
      outgoing: kind => (sends({ role }) ? devices[kind].track() : null),
      signal: signal => stay?.line.say({ say: 'signal', to: number, signal }),
      broken: () => announced.some(seat => seat.number === number) && emit('reconnecting'),
      soundBlocked: () => emit('autoplayBlocked'),
    })
    Object.assign(link.sound, { volume, muted: silenced.has(userId) })
    place(link.picture, views.get(userId))
    links.set(number, { ...link, userId })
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
    // A connection that is closed meanwhile may refuse its figures.
    const grades = await Promise.all([...links.values()].map(link => link.grade())).catch(() => [])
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
    for (const { userId, ...now } of seats) {
      const known = before.find(seat => seat.userId === userId)
      if (!known) emit('entered', { userId })
      for (const kind of ['audio', 'video'] as const) if (now[kind] !== !!known?.[kind]) emit(kind, { userId, on: now[kind] })
    }
    for (const { userId } of before) if (!seats.some(seat => seat.userId === userId)) emit('left', { userId })
  }

  function seated(current: Stay, yours: number, seats: Seat[]) {
    const own = seats.find(seat => seat.number === yours)!
    const others = seats.filter(seat => seat !== own)
    const partners = others.filter(seat => sends(own) || sends(seat))
    // For the others a new seat is a new member.
    keepLinks(current.seat === yours ? partners : [])
    current.seat = yours
    for (const seat of partners) if (!links.has(seat.number)) connect(own, seat)
    current.settle()
    announce(others.filter(sends))
  }

  function exit(failure: PlatformError) {
    stay?.settle(failure)
    stay?.line.close()
    stay?.meters.forEach(clearInterval)
    stay = undefined
    announced = []
    keepLinks([])
  }

  function leave() {
    exit(new PlatformError('left', '已离开房间'))
    devices.audio.stop()
    void camera(null)
  }

  /** Before the entry has succeeded it is the entry that fails, and the devices stay as they are. */
  function ended(how: 'lost' | 'kickedOut' | 'closed', failure = noAnswer()) {
    if (!stay?.seat) return exit(failure)
    leave()
    emit(how)
  }

  function heard(said: FromService) {
    if (said.say === 'seats') seated(stay!, said.yours, said.seats)
    else if (said.say === 'signal') links.get(said.from)?.heard(said.signal)
    else if (said.say === 'refused') ended('closed', new PlatformError('refused', said.reason))
    else ended(said.say)
  }

  async function enter(entry: Entry) {
    if (!globalThis.RTCPeerConnection) throw new PlatformError('unavailable', '当前环境不支持通话')
    if (stay?.roomId === entry.roomId) return stay.entered
    if (stay) leave()
    role = entry.role
    let settle!: Stay['settle']
    const entered = new Promise<void>((done, fail) => (settle = failure => (failure ? fail(failure) : done())))
    const line = openSignalling(entry, { presence, heard, cut: () => emit('reconnecting'), lost: () => ended('lost') })
    const meters = [setInterval(tellVolume, VOLUME_EVERY), setInterval(tellQuality, QUALITY_EVERY)]
    stay = { roomId: entry.roomId, line, meters, entered, settle }
    return entered
  }

  async function camera(o: Parameters<RtcRoom['camera']>[0]) {
    const front = o?.front ?? true
    if (o)
      await devices.video.start({
        deviceId: exactly(o.deviceId),
        facingMode: front ? 'user' : 'environment',
        width: 640,
        height: 480,
      })
    else devices.video.stop()
    preview.style.scale = front ? '-1 1' : ''
    play(preview, devices.video.track())
    place(preview, devices.video.track() && o?.view)
  }

  return {
    on,
    enter,
    leave: endsWithScope(leave),
    camera,

    async microphone(wanted) {
      if (!wanted) return devices.audio.stop()
      if (devices.audio.track() && wanted.deviceId === microphoneId) return
      microphoneId = wanted.deviceId
      await devices.audio.start({ deviceId: exactly(microphoneId), echoCancellation: true, noiseSuppression: true })
    },

    mute: (device, muted) => devices[device === 'camera' ? 'video' : 'audio'].mute(muted),

    setRole(next) {
      role = next
      sendingChanged()
    },

    show(userId, view) {
      views.set(userId, view)
      for (const link of links.values()) if (link.userId === userId) place(link.picture, view)
    },

    muteRemote(userId, muted) {
      silenced[muted ? 'add' : 'delete'](userId)
      for (const link of links.values()) if (link.userId === userId) link.sound.muted = muted
    },

    loudspeaker(loud) {
      volume = loud ? 1 : EARPIECE
      links.forEach(link => (link.sound.volume = volume))
    },
  }
}
