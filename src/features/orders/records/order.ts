import { useListedRecord } from '@/core/listedRecord'
import { usePaging } from '@/core/paging'
import { usePage } from '@/platform/pages'
import { orderLists, type OrderRecord } from './api'
import type { Side } from './codes'

/** The order that a card has handed to its page under `name`, kept current by its number. */
export function useHandedOrder(name: string, side: Side) {
  const given = usePage().handed<OrderRecord>(name)
  const list = usePaging(paging => orderLists[side].all({ ...paging, keyword: given?.sn }), { num: 10 })
  return useListedRecord(given?.sn ? given : undefined, list).record
}
