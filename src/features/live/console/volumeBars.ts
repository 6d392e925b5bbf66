/** The row of bars that moves with the microphone. */
const BARS = 15
const QUIET = { height: 30, colour: '#dcdcdc' }
/** So that a microphone which works moves some bars even in a quiet room. */
const LIFT = 30 + 20 * Math.sin(0.1)

/** For a volume from 0 to 100: the height in px and the colour of each bar. */
export function volumeBars(volume: number) {
  const level = Math.min(100, volume + LIFT)
  const green = Math.floor(level / 7)
  return Array.from({ length: BARS }, (_, place) =>
    place < green ? { height: 15 + level / 3, colour: `hsl(120, 70%, ${50 + 3 * (green - place)}%)` } : QUIET,
  )
}
