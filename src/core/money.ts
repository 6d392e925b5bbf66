import type { Numeric } from './endpoints'

/** CNY, typed or from a server, as whole fen: 19.99 is 1999, and 1.005 is 101. What is no number is 0. */
export const toFen = (cny: Numeric | null | undefined) => Math.round(Number((Number(cny) * 100).toFixed(4))) || 0

/** Fen as CNY: 1999 is 19.99. For words and forms; what shows a price is `Price` or `formatPrice`. */
export const toCny = (fen: Numeric | null | undefined) => Number(fen) / 100 || 0

/** Undefined for an amount that the server has left out, so that nothing takes it for 0. */
export function knownAmount(amount: Numeric | null | undefined) {
  const number = String(amount ?? '').trim() ? Number(amount) : NaN
  return Number.isNaN(number) ? undefined : number
}

/** An amount of fen among words: ¥19.99. Nothing where it isn't known. */
export const inCny = (fen: Numeric | null | undefined) => (knownAmount(fen) === undefined ? '' : `¥${formatPrice(fen)}`)

/** Fen as CNY with two decimals; mode 1 gives the part before the point, mode 2 the digits after it. */
export function formatPrice(fen: Numeric | null | undefined, mode?: number) {
  if (Number.isNaN(Number(fen))) return '0'
  const text = (Number(fen) / 100).toFixed(2)
  return mode === 1 || mode === 2 ? text.split('.')[mode - 1]! : text
}
