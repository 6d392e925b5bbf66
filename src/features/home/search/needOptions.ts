import { computed } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { classGroups, packageClasses, serviceClasses } from '@/features/counselling/counsellorSearch/api'
import { usePriceGroup } from '@/features/counselling/counsellorSearch/menus'
import { columnList, ColumnType } from '@/features/kit/columns/api'

const listsOf = <Row>(answer: { response_data?: { lists: Row[] } }) => listOf(answer.response_data?.lists)

/** What the category search offers. The form waits for the recommended concerns only; the other lists join it as they come. */
export function useNeedOptions() {
  const recommended = useLoading(() => serviceClasses({ pid: 0, is_home: 1, type: 2 }), listsOf)
  const packages = useLoading(packageClasses, listsOf)
  const groups = useLoading(classGroups, listsOf, SILENT)
  const prices = usePriceGroup()
  const columns = useLoading(
    () => columnList({ column_type: ColumnType.categorySearch }),
    answer => listOf(answer.response_data),
    SILENT,
  )

  async function load() {
    await Promise.all([recommended.again(), packages.again(), groups.again(), prices.load(), columns.again()])
  }

  return { recommended: computed(() => ({ ...recommended, again: load })), packages, groups, prices, columns, load }
}

export type NeedOptions = ReturnType<typeof useNeedOptions>
