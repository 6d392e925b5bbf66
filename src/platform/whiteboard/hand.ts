/** What a hand does on the board with each tool. */
import { randomId } from '../basics'
import type { Board } from './board'
import { type Ink, isInk, type Item } from './contents'
import { Pencil, type Sample } from './pencil'
import { around, type Box, boundsAt, boundsOf, erased, outline, type Point, touches, transformed, widened } from './shapes'
import type { Tool } from './types'

const PEN = 14
const HIGHLIGHTER = 64
const SHAPE = 10
const ERASER = 40
/** How far beside a thin line a tap still takes it. */
const REACH = 14
const SMALLEST = 0.05
export const HANDLE = 24

/** `#ff0000` as `rgba(255, 0, 0, 0.5)`. */
export function translucent(colour: string) {
  const [red, green, blue] = [1, 3, 5].map(at => parseInt(colour.slice(at, at + 2), 16))
  return `rgba(${red}, ${green}, ${blue}, 0.5)`
}

interface Gesture {
  to(sample: Sample): void
  end(): void
}

const isShape = (tool: Tool) => ['line', 'rect', 'square', 'ellipse', 'circle'].includes(tool)

export class Hand {
  /** What is being drawn, over the page. */
  draft: Ink | undefined
  selected: string | undefined
  /** Runs where somebody wants to write; `item` is what stands there already. */
  onWrite?: (at: Point, item?: Item) => unknown
  /** Where the eraser has been since the page was last painted. */
  wiped: Box | undefined
  private gesture: Gesture | undefined

  constructor(private board: Board) {}

  get selection(): Box | undefined {
    const item = this.board.tool === 'mouse' && this.board.items.find(({ id }) => id === this.selected)
    return item ? boundsOf(item) : undefined
  }

  /** False where the tool has nothing to do there. */
  down(at: Sample) {
    this.gesture = this.begin(at)
    return !!this.gesture
  }

  move(to: Sample) {
    this.gesture?.to(to)
  }

  up() {
    this.gesture?.end()
    this.gesture = undefined
    this.draft = undefined
  }

  removeSelected() {
    const { board, selected } = this
    if (board.tool === 'mouse' && selected) board.draw(board.items.filter(({ id }) => id !== selected))
  }

  newItem() {
    const { items, colour } = this.board
    return { id: randomId(), layer: (items.at(-1)?.layer ?? 0) + 1, colour }
  }

  private begin(at: Sample): Gesture | undefined {
    const { tool } = this.board
    if (tool === 'mouse') return this.select(at)
    if (tool === 'eraser') return this.erase(at)
    if (tool === 'text')
      return {
        to() {},
        end: () =>
          this.onWrite?.(
            at,
            this.itemAt(at, item => !isInk(item)),
          ),
      }
    return isShape(tool) ? this.shape(tool as Parameters<typeof outline>[0], at) : this.write(tool === 'highlighter', at)
  }

  private finish() {
    const { board, draft } = this
    if (draft && draft.points.length > 2) board.draw([...board.items, draft])
  }

  private write(highlights: boolean, at: Sample): Gesture {
    const pencil = new Pencil(at)
    const { points, pressure } = pencil
    const style = highlights ? { width: HIGHLIGHTER, colour: translucent(this.board.colour) } : { width: PEN, pressure }
    const ink = { ...this.newItem(), ...style, points }
    // A new record each time: the canvas doesn't paint the same record again.
    const show = () => (this.draft = { ...ink })
    return {
      to(sample) {
        pencil.to(sample)
        show()
      },
      end: () => {
        pencil.end()
        // A tap without a movement leaves a dot.
        if (points.length === 2) {
          points.push(points[0]! + 1, points[1]!)
          pressure.push(pressure[0]!)
        }
        show()
        this.finish()
      },
    }
  }

  private shape(tool: Parameters<typeof outline>[0], from: Sample): Gesture {
    const ink = { ...this.newItem(), width: SHAPE }
    return {
      to: sample => void (this.draft = { ...ink, points: outline(tool, from, sample) }),
      end: () => this.finish(),
    }
  }

  private erase(at: Sample): Gesture {
    const { board } = this
    let last: Point = at
    const wipe = (to: Point) => {
      const swept = widened(around([boundsAt(last), boundsAt(to)]), ERASER + HIGHLIGHTER)
      const touched: Box[] = []
      const items = board.items.flatMap(item => {
        const rest = erased(item, last, to, ERASER, randomId)
        if (rest[0] !== item) touched.push(rest.length ? swept : boundsOf(item))
        return rest
      })
      last = to
      if (!touched.length) return
      this.wiped = around(this.wiped ? [this.wiped, ...touched] : touched)
      board.sketch = items
    }
    wipe(at)
    return { to: wipe, end: () => board.draw(board.items) }
  }

  private itemAt(at: Point, fits: (item: Item) => boolean = () => true) {
    return this.board.items.findLast(item => fits(item) && touches(item, at, REACH))
  }

  private select(at: Sample): Gesture | undefined {
    const { board, selection } = this
    const before = board.items
    const change = (how: Parameters<typeof transformed>[1]) => {
      board.sketch = before.map(item => (item.id === this.selected ? transformed(item, how) : item))
    }
    const end = () => board.draw(board.items)

    const corner = selection && cornerAt(selection, at)
    if (corner) {
      const size = Math.hypot(corner.x - corner.opposite.x, corner.y - corner.opposite.y)
      const scaleTo = ({ x, y }: Point) => Math.hypot(x - corner.opposite.x, y - corner.opposite.y) / size
      return { to: sample => change({ scale: Math.max(SMALLEST, scaleTo(sample)), fixed: corner.opposite }), end }
    }
    this.selected = this.itemAt(at)?.id
    if (!this.selected) return
    return { to: ({ x, y }) => change({ by: { x: x - at.x, y: y - at.y } }), end }
  }
}

function cornerAt({ left, top, right, bottom }: Box, at: Point) {
  const corners = [left, right].flatMap(x =>
    [top, bottom].map(y => ({ x, y, opposite: { x: left + right - x, y: top + bottom - y } })),
  )
  return corners.find(({ x, y }) => Math.abs(x - at.x) <= HANDLE && Math.abs(y - at.y) <= HANDLE)
}
