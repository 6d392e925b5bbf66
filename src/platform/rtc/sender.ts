/** The own end of a room or a stream: camera and microphone, what is made of them, and the own picture. */
import { PlatformError } from '../basics'
import { createCapture, type Kind } from './capture'
import { changesPicture, createPainter, largestZoomOf } from './painter'
import { createPicture, place, play } from './playback'
import type { CameraOptions, Look, MicrophoneOptions, Sender } from './types'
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

/** Gives the track to send for a device's. The effect exists only while it has something to change. */
function through<Settings>(create: () => Effect<Settings>, changes: (settings: Settings) => boolean) {
  let effect: Effect<Settings> | undefined
  return (from: MediaStreamTrack | null, settings: Settings) => {
    if (from && changes(settings)) (effect ??= create()).feed(from, settings)
    else effect = void effect?.stop()
    return effect?.track ?? from
  }
}

async function light(camera: MediaStreamTrack, torch: boolean) {
  const unavailable = new PlatformError('unavailable', '无法使用闪光灯')
  if (!('torch' in camera.getSettings())) throw unavailable
  await camera.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }).catch(() => Promise.reject(unavailable))
}

/** `changed` hears when another track is to be sent, or one has gone on or off. */
export function createSender(changed: () => void) {
  const devices = { audio: createCapture('audio', refresh), video: createCapture('video', refresh) }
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

  const outgoing = (kind: Kind) => (wanted[kind].publish ? tracks[kind] : null)
  const isOn = (kind: Kind) => !!outgoing(kind) && !muted[kind]

  function refresh() {
    const shown = tracks.video
    const { view, front, mirror = false, zoom } = wanted.video
    tracks = {
      audio: voiced(devices.audio.track(), { ...look, volume: wanted.audio.volume ?? 100 }),
      video: painted(devices.video.track(), { ...look, mirror, zoom }),
    }
    for (const kind of ['audio', 'video'] as const)
      for (const track of [devices[kind].track(), tracks[kind]]) if (track) track.enabled = !muted[kind]

    if (tracks.video !== shown) play(ownPicture, tracks.video)
    ownPicture.style.scale = front === mirror ? '' : '-1 1'
    place(ownPicture, tracks.video && view)

    const sending = [outgoing('audio'), outgoing('video'), isOn('audio'), isOn('video')]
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

  return { controls, outgoing, isOn, free: () => Object.values(devices).forEach(device => device.stop()) }
}
