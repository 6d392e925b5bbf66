/** The older slot pages, which order on the REST API at the service's price for each slot. */
import type { Numeric } from '@/core/endpoints'
import { dueFor } from '@/features/counselling/ordering/dues'
import type { GridRule } from '@/features/counselling/slots/grid'
import { marksOfDetail } from '@/features/counselling/slots/marks'
import { type SlotGrid, useSlotGrid } from '@/features/counselling/slots/slotGrid'
import type { StoredDetail } from '@/features/counselling/slots/storedDetails'
import { usePayment } from '@/features/money/payment/hosting'
import { orderSlots, SLOTS_PAY } from './api'
import { NOTHING_PICKED, pickOf, slotsOrdered } from './slotRequests'

/** The grid of a service whose record the detail page has stored. */
export const useStoredGrid = (service: StoredDetail, rule: GridRule) =>
  useSlotGrid({ ...rule, keepsCurrentHour: true }, { marks: marksOfDetail(service), days: 'one' })

export interface SlotOrder {
  sn: string
  /** The booked slots, as the server words them. */
  detail?: string
}

interface Terms {
  service: StoredDetail
  slotSeconds: number
  fields?: { advisory_type?: Numeric; store_id?: Numeric }
  paid(): unknown
  /** The payment box has reported, whether paid or not. */
  reported?(order: SlotOrder): unknown
}

export function useSlotOrder(grid: SlotGrid, { service, slotSeconds, fields, paid, reported }: Terms) {
  const payment = usePayment()
  let placed: SlotOrder | undefined
  const report = () => placed && reported?.(placed)

  function submit() {
    const pick = pickOf(grid, NOTHING_PICKED)
    if (!pick) return
    return payment.buy({
      payapi: SLOTS_PAY,
      order: () => orderSlots({ ...slotsOrdered(service.id, pick, slotSeconds), ...fields }),
      toPay(answer) {
        placed = answer.response_data
        return dueFor(answer, pick.time.length * Number(service.price))
      },
      paid() {
        grid.markBooked(pick)
        paid()
        report()
      },
      failed: report,
    })
  }

  return { payment, submit }
}
