/** Turns the points that a hand gives into a smooth line, thinner where the hand is quick and towards its end. */
import type { Point } from './shapes'

/** The distance between two points of the finished line. */
const STEP = 14
/** At this speed, in units a millisecond, a line is at its thinnest. */
const QUICKEST = 9
const THINNEST = 45
const TAPER = 5

const middle = (one: Point, other: Point): Point => ({ x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 })

export interface Sample extends Point {
  /** Milliseconds. */
  time: number
  /** How hard a pen is pressed, from 0 to 1, where it can tell. */
  force?: number
}

export class Pencil {
  readonly points: number[] = []
  readonly pressure: number[] = []
  private last: Sample
  private joint: Point
  private weight = 70

  constructor(start: Sample) {
    this.last = start
    this.joint = start
    this.add(start)
  }

  /** The line bends at the points given, and runs through the middles between them. */
  to(sample: Sample) {
    const distance = Math.hypot(sample.x - this.last.x, sample.y - this.last.y)
    if (distance < 4) return
    const speed = distance / Math.max(1, sample.time - this.last.time)
    const wished = sample.force === undefined ? 100 - (100 - THINNEST) * Math.min(1, speed / QUICKEST) : 30 + 90 * sample.force
    this.weight += (wished - this.weight) * 0.3
    this.curve(middle(this.last, sample))
    this.last = sample
  }

  end() {
    this.curve(this.last)
    const { pressure } = this
    const taper = Math.min(TAPER, Math.floor(pressure.length / 3))
    for (let left = 1; left <= taper; left++) pressure[pressure.length - left]! *= 0.35 + (0.65 * left) / (taper + 1)
    for (let at = 0; at < pressure.length; at++) pressure[at] = Math.round(pressure[at]!)
  }

  private curve(end: Point) {
    const [start, bend] = [this.joint, this.last]
    const length = Math.hypot(bend.x - start.x, bend.y - start.y) + Math.hypot(end.x - bend.x, end.y - bend.y)
    const steps = Math.ceil(length / STEP)
    for (let step = 1; step <= steps; step++) {
      const [after, before] = [step / steps, 1 - step / steps]
      const along = (from: number, by: number, to: number) =>
        before * before * from + 2 * before * after * by + after * after * to
      this.add({ x: along(start.x, bend.x, end.x), y: along(start.y, bend.y, end.y) })
    }
    this.joint = end
  }

  private add({ x, y }: Point) {
    this.points.push(Math.round(x), Math.round(y))
    this.pressure.push(this.weight)
  }
}
