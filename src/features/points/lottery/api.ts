import { main, type Numeric, type PageFields } from '@/core/endpoints'

export interface LotteryPrize {
  prize_id?: Numeric
  prize_title?: string
  /** The name of a glyph. */
  prize_img?: string
}

/** `txt` holds the rules, as markup. */
export const luckyWheel = main<void, { list: LotteryPrize[]; info: { txt?: string } }>('/IntegralAll/LuckyWheel')

/** After a lost answer the next tap hears of the same draw, and pays for no other. */
export const drawLottery = main<void, { info: LotteryPrize }>('/IntegralAll/lottery', { once: 'untilHeard' })

export interface LotteryRecord {
  title?: string
  prize_title?: string
  create_time?: string
}
export const lotteryRecords = main<PageFields & { keywords: string }, { list: LotteryRecord[]; count: Numeric }>(
  '/IntegralAll/lotteryList',
)
