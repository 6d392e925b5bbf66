/** The older slot pages, which order on the REST API at the service's price for each slot. */
import { type MaybeRefOrGetter, reactive, toValue } from 'vue'
import type { Answer, Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { dueFor } from '@/features/counselling/ordering/dues'
import { offlineService, onlineService } from '@/features/counselling/services/api'
import type { GridRule } from '@/features/counselling/slots/grid'
import { marksOfDetail } from '@/features/counselling/slots/marks'
import { type SlotGrid, useSlotGrid } from '@/features/counselling/slots/slotGrid'
import { type StoredDetail, storedDetail } from '@/features/counselling/slots/storedDetails'
import { usePayment } from '@/features/money/payment/hosting'
import { usePage } from '@/platform/pages'
import { orderSlots, SLOTS_PAY } from './api'
import { NOTHING_PICKED, pickOf, slotsOrdered } from './slotRequests'

type AskDetail = (service: { id: string }) => Promise<Answer<{ response_data: StoredDetail }>>
const DETAILS: Record<'online' | 'offline', AskDetail> = { online: onlineService, offline: offlineService }

/**
 * The slot grid of the service whose record its detail page has stored. Without a stored record, as under a new login, the
 * service that the address names is read from the server.
 */
export function useStoredGrid(mode: keyof typeof DETAILS, rule: GridRule) {
  const { subscribe_id } = usePage().query
  const service = reactive(storedDetail(mode))
  const asked = useLoading(
    () => DETAILS[mode]({ id: subscribe_id ?? '' }),
    ({ response_data }) => marksOfDetail(Object.assign(service, response_data)),
  )
  const marks = service.id || !subscribe_id ? marksOfDetail(service) : asked
  return { service, grid: useSlotGrid({ ...rule, keepsCurrentHour: true }, { marks, days: 'one' }) }
}

export interface SlotOrder {
  sn: string
  /** The booked slots, as the server words them. */
  detail?: string
}

interface Terms {
  service: MaybeRefOrGetter<StoredDetail>
  slotSeconds: number
  fields?(): { advisory_type?: Numeric; store_id?: Numeric }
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
    const { id, price } = toValue(service)
    if (!pick) return
    return payment.buy({
      payapi: SLOTS_PAY,
      order: () => orderSlots({ ...slotsOrdered(id, pick, slotSeconds), ...fields?.() }),
      toPay(answer) {
        placed = answer.response_data
        return dueFor(answer, pick.time.length * Number(price))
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
