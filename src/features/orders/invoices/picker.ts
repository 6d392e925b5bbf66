import { computed, reactive, ref } from 'vue'
import { SILENT } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { invoiceableOrders, invoiceMinimum } from './api'

/** The orders of one kind that have no invoice yet, and which of them the next one is to cover. */
export function useOrderPicker() {
  const page = usePage()
  const type = ref(1)
  const ticked = reactive(new Set<Numeric>())

  const list = usePaging(paging => invoiceableOrders({ type: type.value, ...paging }), { num: 15 })
  const minimum = useLoading(
    () => invoiceMinimum({ type: 80 }),
    answer => answer.response_data,
    SILENT,
  )
  // An invoice that was asked for takes its orders off the list.
  keepCurrent(list.again)
  page.onLoad(minimum.again)

  const chosen = computed(() => list.rows.filter(({ id }) => ticked.has(id)))
  const total = computed(() => chosen.value.reduce((sum, order) => sum + (Math.trunc(Number(order.total_price)) || 0), 0))
  const tick = (id: Numeric, on: boolean) => (on ? ticked.add(id) : ticked.delete(id))
  const all = computed({
    get: () => chosen.value.length === list.rows.length,
    set: on => list.rows.forEach(({ id }) => tick(id, on)),
  })

  function chooseType(next: number) {
    type.value = next
    ticked.clear()
    return list.reset()
  }

  function proceed() {
    if (!total.value) return toast('未选择订单')
    const id = chosen.value.map(order => order.id).join()
    pages.open('/pages/min/invoice/information', { id, integer: total.value, type: type.value })
  }

  return reactive({ type, list, minimum, ticked, total, all, tick, chooseType, proceed })
}
