import { Board } from './board'
import type { Class, Whiteboard } from './types'
import { view } from './view'

export { pagesOf } from './contents'
export type * from './types'

/** The one place that chooses what draws a class's board. Rejects with words for the person. */
export async function openWhiteboard(place: HTMLElement, of: Class): Promise<Whiteboard> {
  const { board, record } = await Board.open(of)
  return view(place, board, record.close)
}
