import { shallowRef } from 'vue'
import type { Numeric } from '@/core/endpoints'
import type { LiveRecordingRow } from '@/features/kit/liveEntry/api'
import type { Payment } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { type LiveHistoryRecord, orderPlayback, PlaybackAccess } from './api'

/** The password travels beside the address, which is shown, shared and kept in the browser's history. */
export function openPlayback({ item_id, type, roomtype }: LiveRecordingRow, password?: string) {
  const query = { id: item_id, type, roomtype }
  pages.open('/pages/live_broadcast/LiveNews/playback', query, password ? { note: { password } } : {})
}

/** The way to the recording of a past show: free, by a password, or bought. */
export function useRecordingAccess(payment: Payment, o: { askPassword(): unknown; bought(): unknown }) {
  const chosen = shallowRef<LiveHistoryRecord>()

  const buy = ({ type, log_id }: LiveHistoryRecord) =>
    payment.buy({
      payapi: '/Lives/LivePlayBack/orderPay',
      order: () => orderPlayback({ type, log_id }),
      toPay: ({ response_data }) => ({ sn: response_data?.sn, fen: response_data?.price }),
      paid: o.bought,
    })

  const roads: Record<Numeric, (record: LiveHistoryRecord) => unknown> = {
    [PlaybackAccess.free]: record => openPlayback(record),
    [PlaybackAccess.password]: o.askPassword,
    [PlaybackAccess.paid]: buy,
  }

  return {
    open(record: LiveHistoryRecord) {
      chosen.value = record
      if (!same(record.is_look, 1)) return toast('您没有权限观看回放')
      if (same(record.is_buy, 1)) return openPlayback(record)
      return (roads[record.playback_type] ?? (() => toast('该回放暂时无法观看')))(record)
    },
    enterPassword: (digits: string) => chosen.value && openPlayback(chosen.value, digits),
  }
}
