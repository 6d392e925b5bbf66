import { live, type Numeric } from '@/core/endpoints'

export interface OverdueNeed {
  id: Numeric
  /** The kind of trouble. */
  title?: string
  /** When it was published. */
  pay_time?: string
}

/** Code 1: nobody has taken this need in time; `msg` asks what to do. */
export const overdueNeed = live<void, { data: OverdueNeed }>('/Demand/DemandManagement/OvertimeDemand')

/** The answer to `keepWaiting` words the offer to raise the thank money. */
export const NeedStatus = { ended: 1, keepWaiting: 6 } as const
export const setNeedStatus = live<{ id: Numeric; status: number }>('/Demand/DemandManagement/srtDrawback')

/** `raised` adds `price` CNY to the thank money, and gives an order whose `price` is in fen. */
export const Rematch = { asBefore: 1, raised: 2 } as const
export const rematch = live<{ type: number; id: Numeric; price?: string }, { price: Numeric; order_id: Numeric }>(
  '/Demand/DemandManagement/reorder',
)
