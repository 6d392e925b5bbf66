/** Nobody asks, pays or moves more at once: a million CNY, in fen. */
const MOST_FEN = 100_000_000

/** Whatever amount a member types passes here, in fen. With `least` 0 it may also be free. */
export const isAmount = (fen: number, least = 1) => Number.isInteger(fen) && fen >= least && fen <= MOST_FEN
