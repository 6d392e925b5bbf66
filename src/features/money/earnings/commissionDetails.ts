import { reactive, ref, shallowRef, watch } from 'vue'
import { isOk, listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { commissionKinds, commissionMonths, commissionRecords, type MonthTotals } from './api'

/** Both lists, or the first refusal. */
async function askForFilters() {
  const [months, kinds] = await Promise.all([commissionMonths(), commissionKinds()])
  return Object.assign(isOk(months) ? kinds : months, { filters: { months: listOf(months.data), kinds: listOf(kinds.data) } })
}

/** The records of one month and one kind, with that month's totals. */
export function useCommissionDetails() {
  const filters = useLoading(askForFilters, answer => answer.filters)
  usePage().onLoad(filters.again)

  const month = ref<Numeric>('')
  const tab = ref(0)
  const totals = shallowRef<Partial<MonthTotals>>()
  const kind = () => filters.value?.kinds[tab.value]?.id

  const list = usePaging(
    async paging => {
      const asked = { type: kind() ?? 0, month: month.value }
      const answer = await withLoading('加载中', commissionRecords({ ...paging, ...asked }))
      if (isOk(answer) && asked.type === kind() && asked.month === month.value) totals.value = answer
      return answer
    },
    { limit: 20, byPages: true },
  )

  watch(
    () => filters.value?.months[0]?.value,
    (first = '') => (month.value = first),
    { flush: 'sync' },
  )
  watch([month, kind], () => {
    totals.value = undefined
    if (kind() !== undefined) void list.reset()
  })

  return reactive({ filters, month, tab, totals, list })
}
