import type { Off } from '../basics'
import type { BoardFile, BoardPage, Contents } from './contents'

export type Tool = 'mouse' | 'pen' | 'highlighter' | 'eraser' | 'text' | 'line' | 'rect' | 'square' | 'ellipse' | 'circle'

export interface Class {
  classId: string
  userId: string
  /** The member's signature for messaging: it tells the service who draws. */
  signature: string
}

export interface BoardEvents {
  /** What the other boards of the class need to hear. */
  change: [data: string]
  /** Something has gone wrong, in words for the person. */
  fault: [text: string]
}

/** A class's board in an element of the page. What it shows is reactive. */
export interface Whiteboard {
  readonly contents: Contents
  readonly page: BoardPage
  readonly file: BoardFile
  /** In per cent of what fits the element. */
  readonly scale: number
  readonly canUndo: boolean
  readonly canRedo: boolean
  tool: Tool
  /** For the next line or text. */
  colour: string
  on<K extends keyof BoardEvents>(event: K, fn: (...args: BoardEvents[K]) => unknown): Off
  /** Takes in a `change` of another board of the class. */
  receive(data: string): void
  show(pageId: string): void
  /** A blank page behind the one that shows. */
  addPage(): void
  deletePage(): void
  /** Adds a document whose pages are pictures at `address/1`, `address/2` …, and shows it. */
  addFile(file: { title: string; address: string; count: number }): void
  zoom(percent: number): void
  undo(): void
  redo(): void
  /** The page's background stays. */
  clear(): void
  paint(background: string): void
  close(): void
}
