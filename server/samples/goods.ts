import { cycle } from '../world/state'
import { box, disc, gradient, oval, placed, svg } from './drawing'
import { emojiDrawing } from './gifts'

/** The ground's top and bottom. */
const GROUNDS = [
  ['#fff3e4', '#ffdcb8'],
  ['#e9f4ff', '#cfe4fb'],
  ['#ecf8ee', '#cfebd6'],
  ['#f5f0ff', '#ddd3f8'],
] as const

/** What a shop sells, standing in soft light. */
export function goodsPicture(name: string) {
  const found = emojiDrawing(name)
  const [top, bottom] = cycle(GROUNDS, name.length)
  return (
    found &&
    svg(
      600,
      600,
      gradient('ground', top, bottom, 0, 600) +
        box(0, 0, 600, 600, 'url(#ground)') +
        disc(300, 285, 215, '#fff', 0.55) +
        oval(300, 462, 150, 20, '#000', 0.07) +
        placed(140, 135, found, 10),
    )
  )
}
