import { shallowReactive } from 'vue'
import { emitter, type Off, randomId } from '../basics'
import { readJson } from '../routes'
import {
  type Change,
  changed,
  type Contents,
  isChange,
  type Item,
  MOST_PAGES,
  pagesOf,
  redraw,
  shownFile,
  shownPage,
} from './contents'
import { keepRecord, openRecord } from './record'
import type { BoardEvents, Class, Tool, Whiteboard } from './types'

type Drawing = Pick<Extract<Change, { kind: 'draw' }>, 'drop' | 'put'>
interface Past {
  done: Drawing[]
  undone: Drawing[]
}

const idsOf = (items: Item[]) => items.map(({ id }) => id)

/** The step that turns one drawing of a page into another. */
function step(from: Item[], to: Item[]): Drawing {
  const [old, now] = [new Set(from), new Set(idsOf(to))]
  return { drop: idsOf(from).filter(id => !now.has(id)), put: to.filter(item => !old.has(item)) }
}

/** The board without a view: what stands on it, what can be taken back, and who hears of it. */
export class Board implements Omit<Whiteboard, 'close' | 'zoom'> {
  contents: Contents
  scale = 100
  tool: Tool = 'mouse'
  colour = '#ff0000'
  /** The shown page's items while a hand is changing them. */
  sketch?: Item[] = undefined
  /** What can be undone and redone, by page: nobody takes back what they don't see. */
  private pasts: Record<string, Past> = {}
  private events = emitter<BoardEvents>()

  constructor(
    contents: Contents,
    private keep: (change: Change) => unknown,
  ) {
    this.contents = contents
    return shallowReactive(this)
  }

  static async open(of: Class) {
    const board: Board = new Board(await openRecord(of), change => record.add(change))
    const record = keepRecord(of, why => board.fail(why))
    return { board, record }
  }

  get page() {
    return shownPage(this.contents)
  }

  get file() {
    return shownFile(this.contents)
  }

  get items() {
    return this.sketch ?? this.page.items
  }

  get canUndo() {
    return !!this.past.done.length
  }

  get canRedo() {
    return !!this.past.undone.length
  }

  on<K extends keyof BoardEvents>(event: K, fn: (...args: BoardEvents[K]) => unknown): Off {
    return this.events.on(event, fn)
  }

  fail(text: string) {
    this.events.emit('fault', text)
  }

  receive(data: string) {
    const change = readJson(data)
    if (isChange(change)) this.contents = changed(this.contents, change)
    else this.fail('实时数据格式错误')
  }

  /** Gives the page a new drawing, which can be undone. */
  draw(items: Item[]) {
    this.sketch = undefined
    const { page, past } = this
    const { drop, put } = step(page.items, items)
    if (!drop.length && !put.length) return
    this.remember({ done: [...past.done, step(items, page.items)], undone: [] })
    this.change({ kind: 'draw', page: page.id, drop, put })
  }

  undo() {
    const { done, undone } = this.past
    const back = this.goBy(done.at(-1))
    if (back) this.remember({ done: done.slice(0, -1), undone: [...undone, back] })
  }

  redo() {
    const { done, undone } = this.past
    const back = this.goBy(undone.at(-1))
    if (back) this.remember({ done: [...done, back], undone: undone.slice(0, -1) })
  }

  clear() {
    this.draw([])
  }

  paint(background: string) {
    this.change({ kind: 'background', page: this.page.id, colour: background })
  }

  show(page: string) {
    if (page !== this.page.id) this.change({ kind: 'show', page })
  }

  addPage() {
    if (this.hasRoomFor(1)) this.change({ kind: 'addPage', page: randomId(), after: this.page.id })
  }

  deletePage() {
    const { contents, page } = this
    this.change({ kind: 'deletePage', page: page.id })
    // The only page can't go: it becomes blank instead.
    if (this.contents !== contents) return
    this.clear()
    this.paint('#FFFFFF')
  }

  addFile(file: { title: string; address: string; count: number }) {
    if (this.hasRoomFor(file.count)) this.change({ kind: 'addFile', fid: randomId(), ...file })
  }

  private hasRoomFor(pages: number) {
    const fits = pagesOf(this.contents).length + pages <= MOST_PAGES
    if (!fits) this.fail('单课堂内白板页数已经到达上限')
    return fits
  }

  private get past(): Past {
    return this.pasts[this.page.id] ?? { done: [], undone: [] }
  }

  private remember(past: Past) {
    this.pasts = { ...this.pasts, [this.page.id]: past }
  }

  /** Takes a step on the shown page, and gives the one that leads back. */
  private goBy(drawing: Drawing | undefined) {
    if (!drawing) return
    const { id, items } = this.page
    const way = step(redraw(items, drawing.drop, drawing.put), items)
    this.change({ kind: 'draw', page: id, ...drawing })
    return way
  }

  private change(change: Change) {
    this.sketch = undefined
    const before = this.contents
    this.contents = changed(before, change)
    if (this.contents === before) return
    this.keep(change)
    this.events.emit('change', JSON.stringify(change))
  }
}
