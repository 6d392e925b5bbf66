/** A page's drawing on a canvas. Only what has changed since the last time is painted again. */
import { type Ink, isInk, type Item, type Lettering, PAGE_WIDTH } from './contents'
import { around, type Box, boundsOf, overlap, widened } from './shapes'

/** The height of a line of text, as a multiple of its letters' size. */
export const LINE_HEIGHT = 1.3
export const TYPEFACE = '-apple-system, "PingFang SC", "Noto Sans CJK SC", system-ui, sans-serif'

const paths = new WeakMap<Ink, Path2D>()

/** The outline of a line whose width changes, with round ends. */
function brushStroke({ points, pressure = [], width }: Ink) {
  const path = new Path2D()
  const count = points.length / 2
  const left: [number, number][] = []
  const right: [number, number][] = []
  let before = { x: 0, y: 0 }
  for (let at = 0; at < count; at++) {
    const [x, y] = [points[2 * at]!, points[2 * at + 1]!]
    const [back, on] = [Math.max(0, at - 1), Math.min(count - 1, at + 1)]
    const [alongX, alongY] = [points[2 * on]! - points[2 * back]!, points[2 * on + 1]! - points[2 * back + 1]!]
    const length = Math.hypot(alongX, alongY) || 1
    const radius = (width * pressure[at]!) / 200
    const [acrossX, acrossY] = [(-alongY / length) * radius, (alongX / length) * radius]
    left.push([x + acrossX, y + acrossY])
    right.push([x - acrossX, y - acrossY])
    // Where the line turns back, its sides cross: a dot closes the gap.
    if (!at || at === count - 1 || alongX * before.x + alongY * before.y < 0) {
      path.moveTo(x + radius, y)
      path.arc(x, y, radius, 0, 2 * Math.PI, true)
    }
    before = { x: alongX, y: alongY }
  }
  const sides = [...left, ...right.reverse()]
  sides.forEach(([x, y], index) => (index ? path.lineTo(x, y) : path.moveTo(x, y)))
  path.closePath()
  return path
}

function evenLine({ points }: Ink) {
  const path = new Path2D()
  for (let at = 0; at < points.length; at += 2) path.lineTo(points[at]!, points[at + 1]!)
  return path
}

function pathOf(ink: Ink) {
  let path = paths.get(ink)
  if (!path) paths.set(ink, (path = ink.pressure ? brushStroke(ink) : evenLine(ink)))
  return path
}

function write(brush: CanvasRenderingContext2D, { text, x, y, height }: Lettering) {
  const lines = text.split('\n')
  const lineHeight = height / lines.length
  brush.font = `${lineHeight / LINE_HEIGHT}px ${TYPEFACE}`
  brush.textBaseline = 'middle'
  lines.forEach((line, index) => brush.fillText(line, x, y + lineHeight * (index + 0.5)))
}

function draw(brush: CanvasRenderingContext2D, item: Item) {
  brush.fillStyle = brush.strokeStyle = item.colour
  if (!isInk(item)) return write(brush, item)
  if (item.pressure) return brush.fill(pathOf(item))
  brush.lineWidth = item.width
  brush.stroke(pathOf(item))
}

export class Layer {
  readonly canvas = document.createElement('canvas')
  private brush = this.canvas.getContext('2d')
  private shown: Item[] = []
  private marks: Box | undefined

  /** Sets the size in pixels of the screen. */
  fit(width: number, height: number) {
    Object.assign(this.canvas, { width, height })
    const { brush } = this
    if (brush) {
      brush.lineCap = brush.lineJoin = 'round'
      const scale = width / PAGE_WIDTH
      brush.setTransform(scale, 0, 0, scale, 0, 0)
    }
    const items = this.shown
    this.shown = []
    this.paint(items)
  }

  /** `area`: the only part where something has changed, if that is known. */
  paint(items: Item[], area?: Box) {
    const before = this.shown
    this.shown = items
    const { brush } = this
    if (!brush || items === before) return
    const isAppended = items.length >= before.length && before.every((item, index) => item === items[index])
    if (isAppended) return items.slice(before.length).forEach(item => draw(brush, item))

    const [old, now] = [new Set(before), new Set(items)]
    const stale = [...before.filter(item => !now.has(item)), ...items.filter(item => !old.has(item))]
    if (!stale.length) return
    this.within(area ?? around(stale.map(boundsOf)), emptied => {
      for (const item of items) if (overlap(boundsOf(item), emptied)) draw(brush, item)
    })
  }

  /** Draws a frame with a handle at each corner, in place of the last one. Without a `box`, that is only taken away. */
  mark(box: Box | undefined, colour: string, handle: number) {
    const { brush } = this
    if (!brush) return
    if (this.marks) this.within(this.marks, () => {})
    this.marks = box && widened(box, handle)
    if (!box) return
    const { left, top, right, bottom } = box
    brush.strokeStyle = brush.fillStyle = colour
    brush.lineWidth = handle / 6
    brush.strokeRect(left, top, right - left, bottom - top)
    for (const x of [left, right]) for (const y of [top, bottom]) brush.fillRect(x - handle / 2, y - handle / 2, handle, handle)
  }

  /** Empties a box, to whole dots so that no seam shows, and draws only there. */
  private within(box: Box, fill: (area: Box) => void) {
    const brush = this.brush!
    const scale = this.canvas.width / PAGE_WIDTH
    const [left, top] = [Math.floor(box.left * scale) - 2, Math.floor(box.top * scale) - 2]
    const [right, bottom] = [Math.ceil(box.right * scale) + 2, Math.ceil(box.bottom * scale) + 2]
    brush.save()
    brush.beginPath()
    brush.rect(left / scale, top / scale, (right - left) / scale, (bottom - top) / scale)
    brush.clip()
    brush.clearRect(left / scale, top / scale, (right - left) / scale, (bottom - top) / scale)
    fill({ left: left / scale, top: top / scale, right: right / scale, bottom: bottom / scale })
    brush.restore()
  }
}
