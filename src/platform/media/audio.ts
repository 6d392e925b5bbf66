import { emitter, endsWithScope, type LocalFile, localFile, type Off, PlatformError } from '../basics'
import { device } from '../device'
import { events } from '../events'
import { openDevice } from './devices'

const elementEvents = {
  play: 'play',
  pause: 'pause',
  time: 'timeupdate',
  seeked: 'seeked',
  ended: 'ended',
  error: 'error',
  duration: 'durationchange',
}
/** "blocked": the browser holds the sound back for want of a tap. */
type AudioEvent = keyof typeof elementEvents | 'blocked'

export interface AudioPlayer {
  src: string
  loop: boolean
  volume: number
  /** A browser can't choose the earpiece: it plays softly instead. */
  earpiece: boolean
  readonly currentTime: number
  /** In seconds; 0 until the event "duration". */
  readonly duration: number
  play(): void
  pause(): void
  stop(): void
  seek(seconds: number): void
  destroy(): void
  on(event: AudioEvent, fn: () => void): Off
}

export const EARPIECE = 0.3

/** How many players are kept ready, unlocked by the last tap, for a page that opens after it. */
const SPARE = 3
const spare: HTMLAudioElement[] = []
const locked = new Set<HTMLAudioElement>()
const heldBack = new Set<HTMLAudioElement>()

function newElement() {
  const audio = Object.assign(document.createElement('audio'), { preload: 'metadata' })
  locked.add(audio)
  return audio
}

/** WebKit plays a sound outside a tap only in an element that a tap has loaded before, but then any sound, at any time. */
function unlock() {
  while (spare.length < SPARE) spare.push(newElement())
  for (const audio of locked) if (audio.paused && !audio.currentTime) audio.load()
  for (const audio of heldBack) audio.play().catch(() => {})
  locked.clear()
  heldBack.clear()
}
globalThis.document?.addEventListener('click', unlock, true)

/** Tells when a player that stands in a page begins to be heard. */
function begunInFront({ target }: Event) {
  if (target instanceof HTMLMediaElement && !target.muted && !target.closest('[inert]')) events.emit('sound_taken')
}
globalThis.document?.addEventListener('play', begunInFront, true)

/** Made in a page's setup it dies with the page; it plays on while the page is covered. */
export function createAudio(): AudioPlayer {
  const audio = spare.pop() ?? newElement()
  const { on, emit } = emitter<Record<AudioEvent, []>>()
  const given = { src: '', volume: 1, earpiece: false }
  let destroyed = false
  for (const [ours, theirs] of Object.entries(elementEvents))
    audio.addEventListener(theirs, () => destroyed || emit(ours as AudioEvent))
  audio.addEventListener('play', () => events.emit('sound_taken'))

  function adjust(change: Partial<typeof given> = {}) {
    const { volume, earpiece } = Object.assign(given, change)
    audio.volume = Math.min(1, Math.max(0, volume)) * device.volume() * (earpiece ? EARPIECE : 1)
  }

  function pause() {
    heldBack.delete(audio)
    audio.pause()
  }

  /** The next tap begins a sound that was held back, if it is a loop: any other would come too late. */
  function holdBack() {
    if (audio.loop) heldBack.add(audio)
    emit('pause')
    emit('blocked')
  }

  function load(src: string) {
    given.src = src
    if (src) audio.src = src
    else {
      pause()
      audio.removeAttribute('src')
      audio.load()
    }
  }

  return {
    get src() {
      return given.src
    },
    set src(src) {
      load(src)
    },
    get loop() {
      return audio.loop
    },
    set loop(loop) {
      audio.loop = loop
    },
    get volume() {
      return given.volume
    },
    set volume(volume) {
      adjust({ volume })
    },
    get earpiece() {
      return given.earpiece
    },
    set earpiece(earpiece) {
      adjust({ earpiece })
    },
    get currentTime() {
      return audio.currentTime
    },
    get duration() {
      return Number.isFinite(audio.duration) ? audio.duration : 0
    },
    play() {
      if (destroyed) return
      if (!given.src) return emit('error')
      adjust()
      if (audio.error) audio.load()
      // A source that fails raises "error" itself, and a pause before the start is no failure.
      audio.play().catch(({ name }: Error) => name === 'NotAllowedError' && holdBack())
    },
    pause,
    stop() {
      pause()
      audio.currentTime = 0
    },
    seek: seconds => void (audio.currentTime = Number(seconds) || 0),
    destroy: endsWithScope(() => {
      destroyed = true
      load('')
    }),
    on,
  }
}

/** Ends by itself after `maxSeconds`; the microphone is free again however it ends. */
export async function record(maxSeconds = 60) {
  if (!globalThis.MediaRecorder) throw new PlatformError('unavailable', '当前环境不支持录音')
  const stream = await openDevice('audio')
  // Every phone plays MP4; not every browser records it.
  const recorder = new MediaRecorder(stream, MediaRecorder.isTypeSupported('audio/mp4') ? { mimeType: 'audio/mp4' } : {})
  const parts: Blob[] = []
  const begun = Date.now()
  const stop = () => void (recorder.state === 'inactive' || recorder.stop())
  const limit = setTimeout(stop, maxSeconds * 1000)

  const done = new Promise<LocalFile & { seconds: number }>((recorded, failed) => {
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.onerror = () => failed(new PlatformError('record', '录音失败'))
    recorder.onstop = () => {
      const type = parts[0]?.type.split(';')[0] || 'audio/webm'
      const name = `${begun}.${type === 'audio/mp4' ? 'm4a' : type.split('/')[1]}`
      recorded({
        ...localFile(new Blob(parts, { type }), name),
        seconds: Math.min(maxSeconds, Math.round((Date.now() - begun) / 1000)),
      })
    }
  }).finally(() => {
    clearTimeout(limit)
    stream.getTracks().forEach(track => track.stop())
  })
  recorder.start()
  return { stop, done }
}
