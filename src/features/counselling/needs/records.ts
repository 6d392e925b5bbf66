import type { Numeric } from '@/core/endpoints'
import { useListedRecord } from '@/core/listedRecord'
import { inCny, toFen } from '@/core/money'
import { usePaging } from '@/core/paging'
import { formatSeconds } from '@/core/time'
import { type Fact, those } from '@/features/orders/detail/facts'
import { usePage } from '@/platform/pages'
import { type DemandRecord, DemandState, needList } from './api'

const STATE_NAMES: Record<string, string> = {
  [DemandState.waiting]: '待接单',
  [DemandState.inService]: '服务中',
  [DemandState.completed]: '已完成',
  [DemandState.refunded]: '已退款',
  [DemandState.afterSale]: '售后中',
}

/** Empty for a state that the app doesn't know. */
export const stateName = (status: Numeric) => STATE_NAMES[Number(status)] ?? ''

/** The need that the page was opened with. */
export function useHandedNeed<Need extends { id: Numeric } = DemandRecord>() {
  const need = usePage().handed<Need>('info')
  return need?.id ? need : undefined
}

/** The need that the page was opened with, read again from the list of that `DemandListType`. */
export function useListedNeed(type: number) {
  const given = useHandedNeed()
  const list = usePaging(paging => needList({ type, status: 0, ...paging }), { num: 100 })
  return useListedRecord(given, list)
}

export const factsOf = (need: DemandRecord): Fact[] =>
  those(
    ['订单号', need.sn],
    ['咨询师', need.nickname_qingting, need.nickname_qingting],
    ['下单用户', need.nickname_fabu],
    ['订单状态', stateName(need.status)],
    ['支付时间', need.created_time],
    ['订单时长', formatSeconds(need.duration)],
    ['剩余时长', formatSeconds(need.hour_second)],
    ['接单时间', need.seektime, need.seektime],
    ['订单金额', inCny(need.price && toFen(need.price))],
  )
