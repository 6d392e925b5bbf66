import { isOk, listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useListedRecord } from '@/core/listedRecord'
import { usePaging } from '@/core/paging'
import { inCny } from '@/core/money'
import { same } from '@/platform/basics'
import { agrees } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { orderLists, type OrderRecord } from './api'
import type { Side } from './codes'

/** The order that a card has handed to its page under `name`, kept current by its number. */
export function useHandedOrder(name: string, side: Side) {
  const given = usePage().handed<OrderRecord>(name)
  const list = usePaging(paging => orderLists[side].all({ ...paging, keyword: given?.sn }), { num: 10 })
  return useListedRecord(given?.sn ? given : undefined, list).record
}

/** The order with this number, read from the server. */
export async function orderBySn(side: Side, sn: Numeric) {
  const answer = await orderLists[side].all({ page: 1, num: 10, keyword: String(sn) })
  return isOk(answer) ? listOf(answer.data).find(order => same(order.sn, sn)) : undefined
}

/** Asks before a counsellor rejects an order, which refunds it at once. */
export function agreesToReject({ total_price }: Pick<OrderRecord, 'total_price'> = {}) {
  const refund = Number(total_price) ? `拒绝后 ${inCny(total_price)} 将原路退还来访者，` : ''
  return agrees({ title: '提示', text: `${refund}确定拒绝该订单吗？` })
}
