/** The three charts of a headset. Each clears its surface first. */
import { type BrainData, colourOf } from './packet'

type Brush = CanvasRenderingContext2D

function clear(brush: Brush) {
  const { width, height } = brush.canvas
  brush.clearRect(0, 0, width, height)
  return { width, height }
}

const COLUMNS = 32
const FULL_BAND = 200

/** Rows of band values, newest first: an older one lies over a newer one, further right and higher up. */
export function drawWaterfall(brush: Brush, history: number[][]) {
  const { width, height } = clear(brush)
  const column = width / COLUMNS
  history.forEach((row, n) => {
    const ground = height - 2 * n
    row.forEach((value, band) => {
      const level = Math.min(value / FULL_BAND, 1)
      brush.fillStyle = colourOf(level)
      brush.fillRect(3 * n + band * column, ground - level * ground, column - 1, level * ground)
    })
  })
}

const BARS = [
  ['眨眼', 'eye', '#ff9500'],
  ['Delta', 'delta', '#0040ff'],
  ['Theta', 'theta', '#0080ff'],
  ['Alpha', 'alpha', '#00bfff'],
  ['低Beta', 'betaL', '#20c997'],
  ['高Beta', 'betaH', '#9b59b6'],
  ['Gamma', 'gamma', '#e74c3c'],
] as const
const FULL_BAR = 220
const GAP = 8

export function drawBarChart(brush: Brush, data: BrainData) {
  const { width, height } = clear(brush)
  const bar = width / BARS.length - GAP
  // 12 px on a phone, which shows the surface at half its size.
  brush.font = '24px sans-serif'
  brush.textAlign = 'center'
  BARS.forEach(([label, value, colour], index) => {
    const left = index * (bar + GAP)
    const top = Math.min(data[value] / FULL_BAR, 1) * (height - 30)
    brush.fillStyle = colour
    brush.fillRect(left, height - top, bar, top)
    brush.fillStyle = '#fff'
    brush.fillText(label, left + bar / 2, height - 10)
  })
}

/** +400 reaches the lower edge, -400 the upper one. */
export function drawRawWave(brush: Brush, wave: number[]) {
  const { width, height } = clear(brush)
  if (!wave.length) return
  brush.strokeStyle = '#00c8ff'
  brush.lineWidth = 1.5
  brush.beginPath()
  wave.forEach((value, index) => brush.lineTo((index * width) / wave.length, height / 2 + (value * height) / 800))
  brush.stroke()
  brush.strokeStyle = 'rgb(255 255 255 / 30%)'
  brush.beginPath()
  brush.moveTo(0, height / 2)
  brush.lineTo(width, height / 2)
  brush.stroke()
}
