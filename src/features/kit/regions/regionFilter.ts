import { computed, reactive, ref } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import type { FilterEntry, FilterOption } from '@/ui/filters'
import { regionsOf } from './api'

/** The region entry of a `FilterMenu`; it sets `province_id` and `city_id`. `load` asks for the provinces. */
export function useRegionFilter(title = '地区') {
  const below = reactive(new Map<number, FilterOption[]>())
  const province = ref(0)

  async function ask(id: number) {
    const answer = await quietly(regionsOf({ id }))
    if (!answer || !succeeded(answer)) return
    below.set(
      id,
      listOf(answer.response_data?.lists).map(region => ({ name: region.name, value: region.id })),
    )
  }

  const optionsBelow = (id: number) => [{ name: '不限', value: 0 }, ...(below.get(id) ?? [])]
  const entry = computed<FilterEntry>(() => ({
    title,
    look: 'list',
    groups: [
      { key: 'province_id', title: '省份', options: optionsBelow(0) },
      { key: 'city_id', title: '城市', options: province.value ? optionsBelow(province.value) : [] },
    ],
    browse({ province_id }) {
      province.value = Number(province_id) || 0
      if (!below.has(province.value)) return ask(province.value)
    },
  }))

  return { entry, load: () => ask(0) }
}
