import { main, type Numeric, rest, sister } from '@/core/endpoints'
import type { Provenance, SlotsOrdered } from '@/features/counselling/ordering/api'

export const SLOTS_PAY = '/suborder/suborder/suborder_pay'

/** Orders slots for the older slot pages. */
export const orderSlots = rest<SlotsOrdered & Provenance, { response_data: { sn: string; detail?: string; price?: Numeric } }>(
  '/suborder/suborder/create_order',
  { once: 'untilHeard' },
)

export const rebook = main<{ order_id: Numeric; id: Numeric; str_date: string; detail: string }>('/Subscribe/rebook', {
  once: 'untilHeard',
})

export interface MedicalWorker {
  station_name: string
  medical_name: string
  medical_mobile: string
  rand_code: string
}

/** Any `code` but 0 accepts the worker's code. */
export const verifyMedicalWorker = sister<MedicalWorker>('/Medical/medical_use_rand')

/** Accepts a counsellor's claim on a need. An appointment names its day, and that day's slots joined by commas. */
export const confirmPending = main<{ id: Numeric; order_id?: Numeric; str_date?: string; detail?: string }>(
  '/Receiving/memberAgree',
  { once: 'untilHeard' },
)
