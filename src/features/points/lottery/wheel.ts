import { same } from '@/platform/basics'
import type { LotteryPrize } from './api'

const FULL = 360
/** So that every spin is worth watching. */
const EXTRA_TURNS = 8

/** The width of one prize's sector, in degrees. */
export const sectorOf = (prizes: number) => FULL / prizes

/**
 * The wheel's whole rotation after a draw that wins the prize at this position: it completes its current turn, and then
 * ends with that prize where the first one stands at rest.
 */
export const turnedTo = (position: number, prizes: number, before: number) =>
  before + FULL - (before % FULL) + EXTRA_TURNS * FULL - position * sectorOf(prizes)

/** By its id, or where it has none by its title. A prize that isn't on the wheel stops it at the first. */
export function positionOf({ prize_id, prize_title }: LotteryPrize, prizes: LotteryPrize[]) {
  const byId = !!prize_id && !same(prize_id, 0)
  return Math.max(
    0,
    prizes.findIndex(prize => (byId ? same(prize.prize_id, prize_id) : !!prize_title && prize.prize_title === prize_title)),
  )
}
