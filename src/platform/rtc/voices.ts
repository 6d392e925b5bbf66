/** Sends a microphone's sound through a changed voice, a room's echo and a volume. */
import type { Look } from './types'

export type Voicing = Pick<Look, 'voice' | 'reverb'> & { volume: number }

interface Effect {
  /** The factor by which the voice is raised: 2 is an octave. */
  pitch?: number
  /** The voice is multiplied with a tone of this many Hz, which makes it a machine's. */
  ring?: number
  /** How hard the voice is overdriven, which makes it rough. */
  drive?: number
  tone?: BiquadFilterOptions
  /** Seconds until the echo has died away. */
  echo?: number
}

const VOICES: Effect[] = [
  {},
  { pitch: 1.35 },
  { pitch: 1.6 },
  { pitch: 0.78 },
  { pitch: 0.85, drive: 12 },
  { pitch: 0.95, tone: { type: 'peaking', frequency: 1000, Q: 2, gain: 12 } },
  { pitch: 1.12, ring: 6 },
  { pitch: 0.6, drive: 5 },
  { pitch: 0.7, tone: { type: 'lowpass', frequency: 1400 } },
  { ring: 120, drive: 8 },
  { pitch: 0.75, ring: 40 },
  { pitch: 1.1, echo: 3.5 },
]

const REVERBS: Effect[] = [
  {},
  { echo: 1.2 },
  { echo: 0.35 },
  { echo: 2.6 },
  { echo: 0.8, tone: { type: 'lowshelf', frequency: 300, gain: 9 } },
  { echo: 1, tone: { type: 'peaking', frequency: 2500, gain: 8 } },
  { echo: 0.6, tone: { type: 'peaking', frequency: 3200, Q: 12, gain: 18 } },
  { echo: 0.5, tone: { type: 'peaking', frequency: 160, gain: 7 } },
]

/** The seconds of sound that are stretched at a time to change its pitch. */
const GRAIN = 0.08

export const changesSound = ({ voice, reverb, volume }: Voicing) => !!(voice || reverb) || volume !== 100

/** One way from `input` through the effects. Its sources run until they are stopped. */
function wire(context: AudioContext, input: AudioNode, effects: Effect[]) {
  const sources: AudioScheduledSourceNode[] = []

  /** `at` is asked for each sample, with the part of the whole that has passed. */
  function drawn(seconds: number, at: (part: number) => number) {
    const length = Math.round(seconds * context.sampleRate)
    const buffer = context.createBuffer(1, length, context.sampleRate)
    buffer.getChannelData(0).set(Array.from({ length }, (_, index) => at(index / length)))
    return buffer
  }

  function steer(value: AudioParam, source: AudioScheduledSourceNode) {
    value.value = 0
    source.connect(value)
    sources.push(source)
  }

  function mixed(ways: AudioNode[]) {
    const sum = context.createGain()
    for (const way of ways) way.connect(sum)
    return sum
  }

  /** A delay that shrinks plays faster, and so higher. Two take turns, each silent while it jumps back. */
  function shifted(from: AudioNode, pitch: number) {
    const loop = (lead: number, at: (part: number) => number) =>
      Object.assign(context.createBufferSource(), {
        buffer: drawn(GRAIN / Math.abs(pitch - 1), part => at((part + lead) % 1)),
        loop: true,
      })
    const turns = [0, 0.5].map(lead => {
      const [delay, fade] = [context.createDelay(), context.createGain()]
      steer(
        delay.delayTime,
        loop(lead, part => GRAIN * (pitch > 1 ? 1 - part : part)),
      )
      steer(
        fade.gain,
        loop(lead, part => Math.sin(Math.PI * part)),
      )
      return from.connect(delay).connect(fade)
    })
    return mixed(turns)
  }

  function rung(from: AudioNode, hertz: number) {
    const [carrier, product] = [context.createOscillator(), context.createGain()]
    carrier.frequency.value = hertz
    steer(product.gain, carrier)
    return from.connect(product)
  }

  function driven(from: AudioNode, drive: number) {
    const curve = Float32Array.from({ length: 257 }, (_, index) => Math.tanh(drive * (index / 128 - 1)) / 2)
    return from.connect(Object.assign(context.createWaveShaper(), { curve }))
  }

  function echoed(from: AudioNode, seconds: number) {
    const buffer = drawn(seconds, part => (Math.random() * 2 - 1) * (1 - part) ** 3)
    return mixed([from, from.connect(Object.assign(context.createConvolver(), { buffer }))])
  }

  let output = input
  for (const { pitch, ring, drive, tone, echo } of effects) {
    if (pitch) output = shifted(output, pitch)
    if (ring) output = rung(output, ring)
    if (drive) output = driven(output, drive)
    if (tone) output = output.connect(new BiquadFilterNode(context, tone))
    if (echo) output = echoed(output, echo)
  }
  for (const source of sources) source.start()

  return {
    output,
    cut() {
      for (const source of sources) source.stop()
      input.disconnect()
      output.disconnect()
    },
  }
}

export function createVoice() {
  const context = new AudioContext()
  const loudness = context.createGain()
  const outlet = context.createMediaStreamDestination()
  const track = outlet.stream.getTracks()[0]!
  let wired: (ReturnType<typeof wire> & Voicing & { from: MediaStreamTrack }) | undefined
  loudness.connect(outlet)

  return {
    track,
    feed(from: MediaStreamTrack, wanted: Voicing) {
      loudness.gain.value = wanted.volume / 100
      if (wired?.from === from && wired.voice === wanted.voice && wired.reverb === wanted.reverb) return
      wired?.cut()
      const input = context.createMediaStreamSource(new MediaStream([from]))
      wired = { ...wanted, from, ...wire(context, input, [VOICES[wanted.voice] ?? {}, REVERBS[wanted.reverb] ?? {}]) }
      wired.output.connect(loudness)
    },
    stop() {
      track.stop()
      void context.close()
    },
  }
}
