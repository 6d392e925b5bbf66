import { reactive, ref } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import type { FilterEntry } from '@/ui/filters'
import { courseProvinces, type offlineCourseList, type OfflineCourseListQuery } from './api'

/** No region. The request names a city too, though the filter offers only provinces. */
const ANYWHERE = { quarni_province: 0 as Numeric, quarni_city: 0 }

/** A list of offline courses under a search bar and a region filter. What these show is what is asked for. */
export function useCourseSearch(ask: typeof offlineCourseList, limit = 20, fixed: Partial<OfflineCourseListQuery> = {}) {
  const typed = ref('')
  const filters = ref(ANYWHERE)
  const keywords = ref('')
  const list = usePaging(paging => ask({ ...paging, keywords: keywords.value, ...fixed, ...filters.value }), { limit })

  function search(text: string) {
    keywords.value = typed.value = text
    return list.reset()
  }

  /** Back to the whole list. */
  function refresh() {
    keywords.value = typed.value = ''
    filters.value = ANYWHERE
    return list.refresh()
  }

  return reactive({ typed, keywords, filters, list, search, refresh })
}

/** The region filter. Only provinces are offered, and only those that the server names. */
export function useProvinceFilter() {
  const provinces = useLoading(
    () => courseProvinces({ pid: 0 }),
    answer => listOf(answer.response_data?.lists).map(({ id, name }) => ({ name, value: id })),
    SILENT,
  )
  const entry = (): FilterEntry => ({
    title: '地区',
    look: 'list',
    groups: [{ key: 'quarni_province', options: [{ name: '全部', value: 0 }, ...(provinces.value ?? [])] }],
  })
  return { load: provinces.again, entry }
}
