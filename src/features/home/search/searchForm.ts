import { reactive } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { Listed, type SearchFields } from '@/features/counselling/counsellorSearch/api'
import { ANY, BY_OVERALL, LEVEL } from '@/features/counselling/counsellorSearch/menus'
import type { FilterOption } from '@/ui/filters'

/** The result page's `istype`. */
export const Sought = { services: 1, packages: 2 } as const
export type Sought = (typeof Sought)[keyof typeof Sought]

export const LEVELS: FilterOption[] = [ANY, ...LEVEL.options]

const UNASKED: FilterOption = { name: '', value: '' }
const SKIPPED: FilterOption = { name: '', value: 0 }

export function toggle(ids: Numeric[], id: Numeric) {
  if (ids.includes(id)) ids.splice(ids.indexOf(id), 1)
  else ids.push(id)
}

/** What a client has told of their need. Services and packages each keep their own choices; ids stand in the order chosen. */
export function useSearchForm() {
  const form = reactive({
    sought: Sought.services as Sought,
    keyword: '',
    recommended: [] as Numeric[],
    concerns: [] as Numeric[],
    packageClasses: [] as Numeric[],
    levels: { [Sought.services]: UNASKED, [Sought.packages]: UNASKED },
    price: ANY,
  })

  function clearConcerns() {
    form.recommended = []
    form.concerns = []
  }

  function clearLevels() {
    form.levels = { [Sought.services]: SKIPPED, [Sought.packages]: SKIPPED }
  }

  function clearAll() {
    form.keyword = ''
    clearLevels()
    if (form.sought === Sought.packages) form.packageClasses = []
    else {
      clearConcerns()
      form.price = ANY
    }
  }

  const record = (): SearchFields => ({
    page: 0,
    num: 10,
    type: 1,
    is_type: Listed.services,
    order_by: BY_OVERALL,
    level_id: form.levels[form.sought].value,
    keywords: form.keyword,
    ...(form.sought === Sought.packages
      ? { class_id: form.packageClasses }
      : { price_qj: form.price.value, c_class_id: [...form.recommended, ...form.concerns] }),
  })

  return { form, clearConcerns, clearLevels, clearAll, record }
}

export type Need = ReturnType<typeof useSearchForm>
