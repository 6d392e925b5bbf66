/** What a brainwave headset sends, and the colours in which it is drawn. */

const BANDS = ['delta', 'theta', 'alpha', 'betaL', 'betaH', 'gamma'] as const

/** `eye` is the blink value; `rawWave` are the samples of the latest packet. */
export type BrainData = Record<'eye' | (typeof BANDS)[number], number> & { rawWave: number[] }

export const SILENCE: BrainData = { eye: 0, delta: 0, theta: 0, alpha: 0, betaL: 0, betaH: 0, gamma: 0, rawWave: [] }

export const bandsOf = (data: BrainData) => BANDS.map(band => data[band])

const SHORTEST = 20
const WAVE_FROM = 13

/** Nothing for a packet that is too short. The bands are big-endian, the samples little-endian. */
export function readPacket(bytes: DataView): BrainData | undefined {
  if (bytes.byteLength < SHORTEST) return undefined
  const data: BrainData = { ...SILENCE, eye: bytes.getUint8(0), rawWave: [] }
  BANDS.forEach((band, index) => (data[band] = bytes.getUint16(1 + index * 2)))
  for (let at = WAVE_FROM; at + 1 < bytes.byteLength; at += 2) data.rawWave.push(bytes.getInt16(at, true))
  return data
}

/** A random whole number from `from` to `to`, both included. */
const between = (from: number, to: number) => from + Math.floor(Math.random() * (to - from + 1))

export const playedPacket = (): BrainData => ({
  eye: between(0, 29),
  delta: between(20, 80),
  theta: between(15, 70),
  alpha: between(10, 60),
  betaL: between(8, 50),
  betaH: between(5, 40),
  gamma: between(3, 30),
  rawWave: Array.from({ length: 128 }, (_, i) => Math.round(200 * Math.sin(0.1 * i) + 60 * (Math.random() - 0.5))),
})

/** From blue through cyan and white to magenta, for a level of 0 to 1. */
export function colourOf(level: number) {
  const rising = (from: number) => Math.trunc(3 * (level - from) * 255)
  if (level < 0.33) return `rgb(0 ${rising(0)} 255)`
  if (level < 0.66) return `rgb(${rising(0.33)} 255 255)`
  return `rgb(255 ${Math.max(0, Math.trunc(255 - 3 * (level - 0.66) * 255))} 255)`
}
