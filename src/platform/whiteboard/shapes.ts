/** The geometry of what is drawn: where it lies, what touches it, and what an eraser leaves of it. */
import { type Ink, isInk, type Item } from './contents'

export interface Point {
  x: number
  y: number
}
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const bounds = new WeakMap<Item, Box>()

function inkBounds({ points, width }: Ink): Box {
  const box = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity }
  for (let at = 0; at < points.length; at += 2) {
    const [x, y] = [points[at]!, points[at + 1]!]
    if (x < box.left) box.left = x
    if (x > box.right) box.right = x
    if (y < box.top) box.top = y
    if (y > box.bottom) box.bottom = y
  }
  return widened(box, width / 2)
}

export const widened = ({ left, top, right, bottom }: Box, by: number): Box => ({
  left: left - by,
  top: top - by,
  right: right + by,
  bottom: bottom + by,
})

export function boundsOf(item: Item) {
  let box = bounds.get(item)
  if (!box) {
    box = isInk(item) ? inkBounds(item) : { left: item.x, top: item.y, right: item.x + item.width, bottom: item.y + item.height }
    bounds.set(item, box)
  }
  return box
}

export const overlap = (one: Box, other: Box) =>
  one.left <= other.right && other.left <= one.right && one.top <= other.bottom && other.top <= one.bottom

export const around = (boxes: Box[]): Box => ({
  left: Math.min(...boxes.map(box => box.left)),
  top: Math.min(...boxes.map(box => box.top)),
  right: Math.max(...boxes.map(box => box.right)),
  bottom: Math.max(...boxes.map(box => box.bottom)),
})

function distanceToLine({ x, y }: Point, [fromX, fromY, toX, toY]: readonly [number, number, number, number]) {
  const [alongX, alongY] = [toX - fromX, toY - fromY]
  const length = alongX ** 2 + alongY ** 2
  const part = length ? Math.min(1, Math.max(0, ((x - fromX) * alongX + (y - fromY) * alongY) / length)) : 0
  return Math.hypot(x - fromX - part * alongX, y - fromY - part * alongY)
}

/** `reach`: how far beside it a tap still counts. */
export function touches(item: Item, at: Point, reach: number) {
  const spot = { left: at.x, right: at.x, top: at.y, bottom: at.y }
  if (!overlap(widened(spot, reach), boundsOf(item))) return false
  if (!isInk(item)) return true
  const { points, width } = item
  for (let index = 0; index < points.length; index += 2) {
    const [x, y, nextX = x, nextY = y] = points.slice(index, index + 4) as [number, number, number?, number?]
    if (distanceToLine(at, [x, y, nextX, nextY]) <= reach + width / 2) return true
  }
  return false
}

/** The distance between two points of a line that is to be cut. */
const CUT_STEP = 12

/** A shape has a point only at each corner: it gets some between them. */
function dense({ points, pressure, width }: Ink): Pick<Ink, 'points' | 'pressure'> {
  if (pressure) return { points, pressure }
  const more = points.slice(0, 2)
  for (let at = 2; at < points.length; at += 2) {
    const [fromX, fromY, x, y] = points.slice(at - 2, at + 2) as [number, number, number, number]
    const steps = Math.ceil(Math.hypot(x - fromX, y - fromY) / Math.max(CUT_STEP, width / 4))
    for (let step = 1; step <= steps; step++)
      more.push(Math.round(fromX + ((x - fromX) * step) / steps), Math.round(fromY + ((y - fromY) * step) / steps))
  }
  return { points: more }
}

/** What is left when an eraser has gone from one point to another: the item itself where it wasn't touched. */
export function erased(item: Item, from: Point, to: Point, radius: number, newId: () => string): Item[] {
  const way = [from.x, from.y, to.x, to.y] as const
  const swept = widened(around([boundsAt(from), boundsAt(to)]), radius)
  if (!overlap(swept, boundsOf(item))) return [item]
  if (!isInk(item)) return []
  const { points, pressure } = dense(item)
  const reach = radius + item.width / 4
  const pieces: { points: number[]; pressure: number[] }[] = []
  let open = false
  let hit = false
  for (let at = 0; at < points.length; at += 2) {
    const [x, y] = [points[at]!, points[at + 1]!]
    if (distanceToLine({ x, y }, way) <= reach) {
      open = false
      hit = true
      continue
    }
    if (!open) pieces.push({ points: [], pressure: [] })
    open = true
    const piece = pieces.at(-1)!
    piece.points.push(x, y)
    if (pressure) piece.pressure.push(pressure[at / 2]!)
  }
  if (!hit) return [item]
  return pieces
    .filter(piece => piece.points.length > 2)
    .map(piece => ({ ...item, id: newId(), points: piece.points, pressure: pressure && piece.pressure }))
}

export const boundsAt = ({ x, y }: Point): Box => ({ left: x, right: x, top: y, bottom: y })

/** Moved by `by`, and made `scale` times as large from `fixed` on. */
export function transformed(item: Item, { by = { x: 0, y: 0 }, scale = 1, fixed = { x: 0, y: 0 } }): Item {
  const x = (value: number) => Math.round(fixed.x + (value - fixed.x) * scale + by.x)
  const y = (value: number) => Math.round(fixed.y + (value - fixed.y) * scale + by.y)
  if (isInk(item)) return { ...item, points: item.points.map((value, at) => (at % 2 ? y(value) : x(value))) }
  return { ...item, x: x(item.x), y: y(item.y), width: item.width * scale, height: item.height * scale }
}

const CORNERS_OF_AN_ELLIPSE = 144

/** The outline of a shape that is drawn from one corner of its frame to the other, or of a line between the two. */
export function outline(shape: 'line' | 'rect' | 'square' | 'ellipse' | 'circle', from: Point, to: Point): number[] {
  if (shape === 'line') return [from.x, from.y, to.x, to.y]
  let [width, height] = [to.x - from.x, to.y - from.y]
  if (shape === 'square' || shape === 'circle') {
    const side = Math.max(Math.abs(width), Math.abs(height))
    ;[width, height] = [Math.sign(width || 1) * side, Math.sign(height || 1) * side]
  }
  const corner = (x: number, y: number) => [Math.round(from.x + x * width), Math.round(from.y + y * height)]
  if (shape === 'rect' || shape === 'square') return [corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1), corner(0, 0)].flat()
  return Array.from({ length: CORNERS_OF_AN_ELLIPSE + 1 }, (_, index) => {
    const angle = (index / CORNERS_OF_AN_ELLIPSE) * 2 * Math.PI
    return corner(0.5 + Math.cos(angle) / 2, 0.5 + Math.sin(angle) / 2)
  }).flat()
}
