/** The pictures of the live gifts, and their animations as SVGA files: a deflated protocol buffer of shapes and frames. */
import { deflateSync } from 'node:zlib'
import { cycle } from '../world/state'
import { svg } from './drawing'
import { iconSet } from './emblems'

let emoji: Map<string, { body: string }> | undefined

/** 32 by 32, in colour. */
export function emojiDrawing(name: string) {
  emoji ??= iconSet('fluent-emoji-flat')
  return emoji.get(name)?.body
}

export function giftPicture(name: string) {
  const found = emojiDrawing(name)
  return found && svg(128, 128, found, '0 0 32 32')
}

type Bytes = number[]

const varint = (n: number): Bytes => (n < 128 ? [n] : [(n & 127) | 128, ...varint(n >>> 7)])
const whole = (field: number, n: number) => [field << 3, ...varint(n)]
const nested = (field: number, bytes: Bytes) => [(field << 3) | 2, ...varint(bytes.length), ...bytes]
const text = (field: number, words: string) => nested(field, [...Buffer.from(words)])
/** Encodes the values as the fields 1, 2, 3 and so on. */
const floats = (...values: number[]) =>
  values.flatMap((value, index) => [((index + 1) << 3) | 5, ...new Uint8Array(Float32Array.of(value).buffer)])

const [WIDTH, HEIGHT, FPS, FRAMES] = [375, 750, 30, 75]
const PIECES = 26

interface Effect {
  /** Around its own middle, about 40 across. */
  outline: string
  colours: string[]
  /** From the edge of the screen at which its pieces come in, in heights of the screen. */
  travel: [from: number, to: number]
  /** Turns of a piece on its way. */
  spin: number
}

const EFFECTS = new Map<string, Effect>(
  Object.entries({
    hearts: {
      outline: 'M 0 18 C -34 -4 -14 -28 0 -10 C 14 -28 34 -4 0 18 Z',
      colours: ['fc436c', 'ff8aa5', 'ffc2cf'],
      travel: [0.95, 0.15],
      spin: 0.06,
    },
    stars: {
      outline: 'M 0 -20 L 5 -6 L 19 -6 L 8 3 L 12 17 L 0 9 L -12 17 L -8 3 L -19 -6 L -5 -6 Z',
      colours: ['ffd54a', 'ffe9a3', 'ffb020'],
      travel: [0.7, 0.3],
      spin: 0.5,
    },
    petals: {
      outline: 'M 0 18 C -20 4 -14 -16 -5 -19 L 0 -12 L 5 -19 C 14 -16 20 4 0 18 Z',
      colours: ['ffc9d9', 'ffe4ec', 'ff9fbb'],
      travel: [0.05, 0.9],
      spin: 1,
    },
  }),
)

/** Evenly spread between 0 and 1, without looking regular. */
const scatter = (index: number, step: number) => (index * step + 0.37) % 1

function piece({ outline, colours, travel: [from, to], spin }: Effect, index: number) {
  const fill = [...Buffer.from(cycle(colours, index), 'hex'), 255].map(share => share / 255)
  const shape = nested(5, [...nested(2, text(1, outline)), ...nested(10, nested(1, floats(...fill)))])
  const size = 0.5 + scatter(index, 0.755) * 1.1

  const frames = Array.from({ length: FRAMES }, (_, frame) => {
    const along = Math.min(1, Math.max(0, (frame / FRAMES - (0.4 * index) / PIECES) / 0.6))
    const turn = (along - 0.5) * spin * 2 * Math.PI * (index % 2 ? 1 : -1)
    const [cos, sin] = [Math.cos(turn) * size, Math.sin(turn) * size]
    const x = WIDTH * scatter(index, 0.618) + 18 * Math.sin(along * 6 + index)
    const y = HEIGHT * (from + (to - from) * along + (scatter(index, 0.57) - 0.5) * 0.3)
    const alpha = Math.min(1, 2 * Math.sin(along * Math.PI))
    return nested(2, [...floats(alpha), ...nested(3, floats(cos, sin, -sin, cos, x, y)), ...shape])
  })
  return nested(4, [...text(1, `${index}.vector`), ...frames.flat()])
}

export function giftEffect(name: string) {
  const effect = EFFECTS.get(name)
  if (!effect) return undefined
  const stage = nested(2, [...floats(WIDTH, HEIGHT), ...whole(3, FPS), ...whole(4, FRAMES)])
  const pieces = Array.from({ length: PIECES }, (_, index) => piece(effect, index))
  return deflateSync(Uint8Array.from([...text(1, '2.0'), ...stage, ...pieces.flat()]))
}
