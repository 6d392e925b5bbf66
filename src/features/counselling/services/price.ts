import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import type { OnlineServiceDetail } from './api'

/** Up to this many fen, relatives aren't shown the standard price. */
const MODEST_PRICE = 20_000

/** The price of a programme or a discount takes the place of the standard one, which may be shown struck out. */
export function priced(record: OnlineServiceDetail, relatives?: string): OnlineServiceDetail & { formerPrice?: Numeric } {
  if (relatives !== '1' && relatives !== '2' && !record.typech) return record
  const standard = Number(record.price)
  const price = record.price_news ?? record.price
  const shown = standard > (relatives === '1' ? MODEST_PRICE : 0) && !same(standard, price)
  return { ...record, price, formerPrice: shown ? standard : undefined }
}
