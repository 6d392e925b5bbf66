/** Where the two pop-overs stand; all in px from the page's upper left corner. */

/** What a pop-over points at: a part of a message, or the text that is selected in it. */
export type Anchor = Element | Range

export interface Box {
  top: number
  bottom: number
}

export interface Placement {
  top: number
  /** Without one, it is centred on the box. */
  left?: number
  arrow?: 'up' | 'down'
}

const HIGHEST = 50

export const menuPlace = ({ top, bottom }: Box): Placement =>
  top - 80 < HIGHEST ? { top: bottom - 40, arrow: 'up' } : { top: top - 80, arrow: 'down' }

export function readersPlace(box: Box): Placement {
  const top = box.top - 10 < HIGHEST ? box.bottom - 40 : box.top - 10
  return { top: top > 430 ? top - 220 : top, left: 40 }
}
