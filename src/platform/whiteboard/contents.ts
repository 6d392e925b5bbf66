/** What stands on a class's board, and how it changes. The board, its peers and the service that keeps it all work by this. */

/** The size of a page in its own units, which are the same on every screen. */
export const PAGE_WIDTH = 3200
export const PAGE_HEIGHT = 1800
/** The most pages that a class's board can have. */
export const MOST_PAGES = 500

interface Drawn {
  id: string
  /** The higher lies over the lower. */
  layer: number
  colour: string
}

/** A line: freehand, or the outline of a shape. */
export interface Ink extends Drawn {
  width: number
  /** x and y of each point in turn. */
  points: number[]
  /** Of a pen's line: how much of the width each point has, in per cent. */
  pressure?: number[]
}

export interface Lettering extends Drawn {
  text: string
  /** Its upper left corner, and its size. */
  x: number
  y: number
  width: number
  height: number
}

export type Item = Ink | Lettering
export const isInk = (item: Item): item is Ink => 'points' in item

export interface BoardPage {
  id: string
  background: string
  /** Under the drawing: a page of a document. */
  picture?: string
  /** The lowest first. */
  items: Item[]
}

export interface BoardFile {
  fid: string
  title: string
  /** The document's address, with its pages as pictures at `address/1`, `address/2` …; empty for blank pages. */
  address: string
  pages: BoardPage[]
}

export interface Contents {
  files: BoardFile[]
  /** The page that shows. */
  shown: string
}

/** Applying one twice changes nothing more, so that it can be sent again after a lost reply. */
export type Change =
  | { kind: 'draw'; page: string; drop: string[]; put: Item[] }
  | { kind: 'background'; page: string; colour: string }
  | { kind: 'show'; page: string }
  | { kind: 'addFile'; fid: string; title: string; address: string; count: number }
  | { kind: 'addPage'; page: string; after: string }
  | { kind: 'deletePage'; page: string }

const blank = (id: string, picture?: string): BoardPage => ({ id, background: '#FFFFFF', picture, items: [] })

export const emptyBoard = (): Contents => ({
  files: [{ fid: 'DEFAULT', title: '', address: '', pages: [blank('first')] }],
  shown: 'first',
})

export const pagesOf = ({ files }: Contents) => files.flatMap(file => file.pages)
export const shownPage = (contents: Contents) => pagesOf(contents).find(({ id }) => id === contents.shown)!
export const shownFile = ({ files, shown }: Contents) => files.find(({ pages }) => pages.some(({ id }) => id === shown))!

const withPages = (contents: Contents, change: (pages: BoardPage[]) => BoardPage[]): Contents => ({
  ...contents,
  files: contents.files.map(file => ({ ...file, pages: change(file.pages) })).filter(({ pages }) => pages.length),
})

const onPage = (contents: Contents, id: string, change: (page: BoardPage) => Partial<BoardPage>) =>
  withPages(contents, pages => pages.map(page => (page.id === id ? { ...page, ...change(page) } : page)))

export function redraw(items: Item[], drop: string[], put: Item[]) {
  const gone = new Set([...drop, ...put.map(({ id }) => id)])
  const rest = gone.size ? items.filter(({ id }) => !gone.has(id)) : items
  return [...rest, ...put].sort((one, other) => one.layer - other.layer)
}

export function changed(contents: Contents, change: Change): Contents {
  const all = pagesOf(contents)
  const place = 'page' in change ? all.findIndex(({ id }) => id === change.page) : -1
  switch (change.kind) {
    case 'draw':
      return onPage(contents, change.page, ({ items }) => ({ items: redraw(items, change.drop, change.put) }))
    case 'background':
      return onPage(contents, change.page, () => ({ background: change.colour }))
    case 'show':
      return place < 0 ? contents : { ...contents, shown: change.page }
    case 'addFile': {
      const { fid, title, address, count } = change
      if (contents.files.some(file => file.fid === fid)) return contents
      const pages = Array.from({ length: count }, (_, index) => blank(`${fid} ${index + 1}`, `${address}/${index + 1}`))
      return { files: [...contents.files, { fid, title, address, pages }], shown: pages[0]!.id }
    }
    case 'addPage': {
      if (place >= 0) return contents
      const added = withPages(contents, pages =>
        pages.flatMap(page => (page.id === change.after ? [page, blank(change.page)] : [page])),
      )
      return { ...added, shown: change.page }
    }
    case 'deletePage': {
      // A board is never without a page.
      if (place < 0 || all.length === 1) return contents
      const rest = withPages(contents, pages => pages.filter(({ id }) => id !== change.page))
      const next = shownFile(contents).pages
      const own = next.findIndex(({ id }) => id === change.page)
      const neighbour = next[own + 1] ?? next[own - 1] ?? all[place - 1] ?? all[place + 1]
      return contents.shown === change.page ? { ...rest, shown: neighbour!.id } : rest
    }
  }
}

const KINDS: Record<Change['kind'], (said: Record<string, unknown>) => boolean> = {
  draw: ({ drop, put }) => Array.isArray(drop) && Array.isArray(put) && put.every(isItem),
  background: ({ colour }) => typeof colour === 'string',
  show: () => true,
  addFile: ({ fid, address, count }) =>
    typeof fid === 'string' && typeof address === 'string' && Number(count) > 0 && Number(count) <= MOST_PAGES,
  addPage: ({ after }) => typeof after === 'string',
  deletePage: () => true,
}

const areNumbers = (...values: unknown[]) => values.every(value => typeof value === 'number')

function isItem(value: unknown) {
  const item = value as Ink & Lettering
  if (!item || typeof item.id !== 'string' || typeof item.colour !== 'string' || !areNumbers(item.layer, item.width)) return false
  if (Array.isArray(item.points)) return areNumbers(...item.points) && areNumbers(...(item.pressure ?? []))
  return typeof item.text === 'string' && areNumbers(item.x, item.y, item.height)
}

/** Checks a change that comes from outside. */
export function isChange(value: unknown): value is Change {
  const { kind } = (value ?? {}) as Change
  return Object.hasOwn(KINDS, kind) && KINDS[kind](value as Record<string, unknown>)
}
