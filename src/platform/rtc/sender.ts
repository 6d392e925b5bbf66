/** The own end of a room or a stream: camera and microphone, what is made of them, and the own picture. */
import { type Off, PlatformError } from '../basics'
import { createCapture, type Kind, light } from './capture'
import type { Way } from './link'
import { createMeter } from './meter'
import { createMixer, type Mixer, startMusic } from './mixer'
import { changesPicture, createPainter, largestZoomOf } from './painter'
import { createPicture, place, play } from './playback'
import type { CameraOptions, Look, MicrophoneOptions, Music, RtcRoom, Sender } from './types'
import { changesSound, createVoice } from './voices'

const NEUTRAL: Look = { style: 0, smooth: 0, white: 0, ruddy: 0, sharp: false, filter: null, strength: 0.5, reverb: 0, voice: 0 }

/** The camera's picture for `clarity` 0 to 3. */
const SIZES = [
  { width: 640, height: 480 },
  { width: 960, height: 540 },
  { width: 1280, height: 720 },
  { width: 1920, height: 1080 },
]

const exactly = (deviceId?: string) => (deviceId ? { exact: deviceId } : undefined)

interface Effect<Settings> {
  track: MediaStreamTrack
  feed(from: MediaStreamTrack, settings: Settings): void
  stop(): void
}

/** Gives the track to send: the device's own, or that of an effect, which exists only while it has something to change. */
function through<Settings>(create: () => Effect<Settings>, changes: (settings: Settings) => boolean) {
  let effect: Effect<Settings> | undefined
  return (from: MediaStreamTrack | null, settings: Settings) => {
    if (from && changes(settings)) (effect ??= create()).feed(from, settings)
    else effect = void effect?.stop()
    return effect?.track ?? from
  }
}

/** `changed` hears when another track is to be sent, or one has gone on or off. */
export function createSender(changed: () => void) {
  /** For one that is taken away there may be another, as after a headset was pulled out. */
  const devices = {
    audio: createCapture('audio', refresh, () => controls.microphone({}).catch(reason => wanted.audio.lost?.(reason))),
    video: createCapture('video', refresh, () => controls.camera({}).catch(reason => wanted.video.lost?.(reason))),
  }
  const painted = through(createPainter, changesPicture)
  const voiced = through(createVoice, changesSound)
  const ownPicture = createPicture()
  const look = { ...NEUTRAL }
  const wanted = {
    video: { front: true, clarity: 0, publish: true } as CameraOptions,
    audio: { publish: true } as MicrophoneOptions,
  }
  const muted = { audio: false, video: false }
  let tracks: Record<Kind, MediaStreamTrack | null> = { audio: null, video: null }
  let told: unknown[] = []
  /** The second picture that is sent; `end` stops it together with its sound. */
  let shared: { picture: MediaStreamTrack; end: Off } | undefined
  let mixer: Mixer | undefined
  const mixed = new Set<object>()
  const pieces = new Set<Music>()
  let meter: ReturnType<typeof createMeter> | undefined

  const published = (kind: Kind) => (wanted[kind].publish ? tracks[kind] : null)
  const isOn = (kind: Kind) => !!published(kind) && !muted[kind]

  function outgoing(way: Way) {
    if (way === 'screen') return shared?.picture ?? null
    return way === 'audio' && mixer ? mixer.track : published(way)
  }

  /** The mixer exists only while there is something to mix. */
  function mix(add: (into: Mixer) => Off): Off {
    const key = {}
    const takeOut = add((mixer ??= createMixer()))
    mixed.add(key)
    refresh()
    return () => {
      if (!mixed.delete(key)) return
      takeOut()
      if (!mixed.size) mixer = void mixer?.stop()
      refresh()
    }
  }

  function refresh() {
    const shown = tracks.video
    const { view, front, mirror = false, zoom } = wanted.video
    tracks = {
      audio: voiced(devices.audio.track(), { ...look, volume: wanted.audio.volume ?? 100 }),
      video: painted(devices.video.track(), { ...look, mirror, zoom }),
    }
    for (const kind of ['audio', 'video'] as const)
      for (const track of [devices[kind].track(), tracks[kind]]) if (track) track.enabled = !muted[kind]

    mixer?.feed(published('audio'))
    if (tracks.video !== shown) play(ownPicture, tracks.video)
    ownPicture.style.scale = front === mirror ? '' : '-1 1'
    place(ownPicture, tracks.video && view)

    const sending = [outgoing('audio'), outgoing('video'), outgoing('screen'), isOn('audio'), isOn('video')]
    if (sending.every((fact, index) => fact === told[index])) return
    told = sending
    changed()
  }

  const controls: Omit<Sender, 'stopSending'> = {
    async camera(o) {
      if (!o) return devices.video.stop()
      const { deviceId, front, clarity = 0 } = Object.assign(wanted.video, o)
      await devices.video.start({ deviceId: exactly(deviceId), facingMode: front ? 'user' : 'environment', ...SIZES[clarity] })
      refresh()
      const camera = devices.video.track()
      if (camera && o.torch !== undefined) await light(camera, o.torch)
    },

    async microphone(o) {
      if (!o) return devices.audio.stop()
      const { deviceId } = Object.assign(wanted.audio, o)
      await devices.audio.start({ deviceId: exactly(deviceId), echoCancellation: true, noiseSuppression: true })
      refresh()
    },

    preview(view) {
      wanted.video.view = view
      refresh()
    },

    level() {
      const microphone = devices.audio.track()
      if (meter?.of !== microphone) meter = (meter?.stop(), microphone ? createMeter(microphone) : undefined)
      return meter?.level() ?? 0
    },

    largestZoom() {
      const camera = devices.video.track()
      return camera ? largestZoomOf(camera) : 0
    },

    mute(device, on) {
      muted[device === 'camera' ? 'video' : 'audio'] = on
      refresh()
    },

    look(o) {
      Object.assign(look, o)
      refresh()
    },
  }

  const additions: Pick<RtcRoom, 'shareScreen' | 'music'> = {
    async shareScreen(element: (HTMLVideoElement & { captureStream?(): MediaStream }) | null) {
      shared = void shared?.end()
      refresh()
      if (!element) return
      if (!element.captureStream) throw new PlatformError('unavailable', '当前浏览器不支持视频分享')
      const played = element.captureStream().getTracks()
      const picture = played.find(({ kind }) => kind === 'video')
      if (!picture) throw new PlatformError('unavailable', '视频尚未播放')
      const silences = played.filter(({ kind }) => kind === 'audio').map(sound => mix(into => into.add(sound)))
      shared = { picture, end: () => (played.forEach(track => track.stop()), silences.forEach(off => off())) }
      refresh()
    },

    async music(o) {
      const piece = await startMusic(o, element => mix(into => into.play(element)))
      const music = { ...piece, stop: () => (pieces.delete(music), piece.stop()) }
      pieces.add(music)
      return music
    },
  }

  function free() {
    for (const device of Object.values(devices)) device.stop()
    for (const piece of pieces) piece.stop()
    shared = void shared?.end()
    meter = void meter?.stop()
    refresh()
  }

  return { controls, additions, outgoing, isOn, free }
}
