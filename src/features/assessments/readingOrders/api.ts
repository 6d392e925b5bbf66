import { main, type Numeric } from '@/core/endpoints'

export interface ReadingOrder {
  id: Numeric
  sn?: string
  /** The buyer. */
  member_id?: Numeric
  /** A `ReadingKind`. */
  appraisal_id?: Numeric
  title?: string
  /** The buyer's question. */
  connect?: string
  /** The material, as JSON text. */
  tarot?: string
  pay_time?: string
  /** CNY. */
  total_price?: Numeric
  /** Fen. */
  pay_price?: Numeric
  /** CNY. */
  refund_price?: Numeric
  /** 3: finished. */
  status?: Numeric
}

export const readingDetail = main<{ order_id: Numeric }, { data: ReadingOrder }>('/Tarot/getDetail')

export const refundReading = main<{ order_id: Numeric; group_id: Numeric }>('/Tarot/tarotRefund', { once: 'untilHeard' })

/** Finishes a card reading, or a link-mic consultation. */
export const completeReading = main<{ group_id: Numeric; order_id: Numeric }>('/Tarot/agreeTarotOrder', { once: 'untilHeard' })
