import { computed, reactive, ref } from 'vue'
import { listOf, quietly, succeeded } from '@/core/answers'
import type { FilterEntry, FilterOption } from '@/ui/filters'
import { regionsOf } from './api'

const LEVELS = [
  { key: 'province_id', title: '省份' },
  { key: 'city_id', title: '城市' },
  { key: 'area_id', title: '区县' },
]

/** The region entry of a `FilterMenu`: it sets `province_id` and `city_id`, with three levels `area_id` too. `load` asks for the provinces. */
export function useRegionFilter(title = '地区', depth: 2 | 3 = 2) {
  const levels = LEVELS.slice(0, depth)
  const below = reactive(new Map<number, FilterOption[]>())
  /** The regions whose parts the later columns show. */
  const browsed = ref<number[]>([])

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
    groups: levels.map((level, index) => {
      const parent = browsed.value[index - 1] ?? 0
      return { ...level, options: parent || !index ? optionsBelow(parent) : [] }
    }),
    browse(draft) {
      browsed.value = levels.slice(0, -1).map(({ key }) => Number(draft[key]) || 0)
      const deepest = browsed.value.findLast(Boolean) ?? 0
      if (!below.has(deepest)) return ask(deepest)
    },
  }))

  return { entry, load: () => ask(0) }
}
