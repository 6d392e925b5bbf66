import { main, type Numeric } from '@/core/endpoints'
import type { DrawnCard } from '@/features/assessments/readingOrders/material'
import { PAY_APPRAISAL } from '@/features/assessments/testOrders/api'

type OfReading = { appraisal_id: Numeric }

/** Three cards, with their orientations. */
export const drawTarot = main<OfReading, { data: DrawnCard[] }>('/Tarot/getDrawTarotCard')
/** A batch to pick from. */
export const dealOhCards = main<OfReading, { data: DrawnCard[] }>('/Tarot/getDrawOuKaCard')

export interface ReadingPriceTier {
  stair: Numeric
  /** Fen. */
  price: Numeric
  msg?: string
  appraisal_id?: Numeric
}
export const priceTiers = main<OfReading, { data: ReadingPriceTier[] }>('/Tarot/getStairPrice')

/** For a reading that a coupon has made free. `integral`: the points that it earns. */
export const payFreeReading = main<{ pay_type: number; sn: string }, { integral: Numeric }>(PAY_APPRAISAL)
