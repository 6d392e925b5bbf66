import { computed, reactive, ref, watch } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { type Category, startingPrices, subclasses } from '@/features/counselling/counsellorSearch/api'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'

/** The ids that are marked; a group that nobody has touched has none. */
type Marks = Partial<Record<'class' | 'subclass' | 'price', Numeric>>

const ANY: Category = { id: 0, title: '不限' }
const anyOr = (options?: Category[]) => (options ? [ANY, ...options] : [])

const classesBelow = (pid: () => Numeric) =>
  useLoading(
    () => subclasses({ pid: pid() }),
    answer => listOf(answer.response_data?.lists),
    SILENT,
  )

/** The filters of a service list. It offers the classes `below` one, or keeps `within` one and offers only its sub-classes. */
export function useFilterDrawer({ below = 0, within }: { below?: Numeric; within?: Numeric }) {
  const open = ref(false)
  const marked = ref<Marks>({ class: within })
  let inForce = { ...marked.value }

  const classes = classesBelow(() => below)
  const concerns = classesBelow(() => marked.value.class ?? 0)
  const prices = useLoading(
    () => startingPrices({ type: 2 }),
    answer => listOf(answer.response_data?.lists),
    SILENT,
  )
  usePage().onLoad(() => Promise.all([within ? concerns.again() : classes.again(), prices.again()]))

  watch(
    () => marked.value.class,
    id => {
      concerns.value = undefined
      if (Number(id)) return concerns.again()
    },
  )

  const groups = computed(() => [
    ...(within ? [] : [{ key: 'class', name: '话题分类', options: anyOr(classes.value) } as const]),
    { key: 'subclass', name: '话题子分类', options: Number(marked.value.class) ? anyOr(concerns.value ?? []) : [ANY] } as const,
    { key: 'price', name: '起步价', options: anyOr(prices.value?.map(({ id, range_name: title }) => ({ id, title }))) } as const,
  ])

  function show() {
    marked.value = { ...inForce }
    open.value = true
  }

  function mark(key: keyof Marks, { id }: Category) {
    marked.value = { ...marked.value, ...(key === 'class' && { subclass: ANY.id }), [key]: id }
  }

  /** Puts what is marked in force, and gives it as the request's fields. */
  function confirm() {
    open.value = false
    inForce = { ...marked.value }
    const { upper_limit = 0, lower_limit = 0 } = prices.value?.find(({ id }) => same(id, inForce.price)) ?? {}
    return { class_id: inForce.class ?? 0, c_class_id: inForce.subclass ?? 0, upper_limit, lower_limit, count: 0 as const }
  }

  return reactive({ open, marked, groups, show, mark, confirm })
}
