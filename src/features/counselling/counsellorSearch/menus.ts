/** The pieces that the counsellor lists build their filter menus from. */
import { listOf, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { QUALIFICATIONS } from '@/features/counselling/counsellors/qualifications'
import { LEVELS } from '@/features/kit/people/levels'
import type { FilterEntry, FilterGroup, FilterOption } from '@/ui/filters'
import { type Category, priceRanges, serviceClasses } from './api'

export const ANY: FilterOption = { name: '不限', value: '0' }

/** Options whose codes count from 1. */
export const numbered = (names: readonly string[]) => names.map((name, index): FilterOption => ({ name, value: index + 1 }))

export const BY_OVERALL = 1
export const SORT_MENU: FilterEntry = {
  title: '排序',
  look: 'list',
  groups: [
    { key: 'order_by', none: BY_OVERALL, options: numbered(['综合排序', '价格排序', '销量优先', '帮助人数', '服务时长']) },
  ],
}

/** The highest first. */
export const LEVEL: FilterGroup = { key: 'level_id', title: '等级', options: numbered(LEVELS).reverse() }

export const FURTHER: FilterGroup = {
  key: 'more_where',
  title: '更多',
  options: numbered(['男咨询师', '女咨询师', '大V', '公益']),
}

export const qualificationGroup = (codes = Object.keys(QUALIFICATIONS), ...first: FilterOption[]): FilterGroup => ({
  key: 'verif_type',
  title: '资质',
  options: [...first, ...codes.map(code => ({ name: QUALIFICATIONS[code]!, value: code }))],
})

export const panelOf = (...groups: FilterGroup[]): FilterEntry => ({ title: '筛选', look: 'chips', groups })

const anyOr = (categories?: Category[]) => [ANY, ...listOf(categories).map(({ id, title }) => ({ name: title, value: id }))]

export function useClassMenu(title = '类型') {
  const classes = useLoading(
    () => serviceClasses({ type: 2, pid: 0 }),
    answer => answer.response_data?.lists,
    SILENT,
  )
  const entry = (): FilterEntry => ({ title, look: 'chips', groups: [{ key: 'class_id', options: anyOr(classes.value) }] })
  return { entry, load: classes.again }
}

export function usePriceGroup() {
  const ranges = useLoading(priceRanges, answer => answer.data, SILENT)
  const group = (): FilterGroup => ({ key: 'price_qj', title: '价格', options: anyOr(ranges.value) })
  return { group, load: ranges.again }
}
