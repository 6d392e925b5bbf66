import { ref, shallowRef } from 'vue'
import type { PageFields } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { Listed, searchPackages, searchServices } from '@/features/counselling/counsellorSearch/api'
import { toast, withLoading } from '@/platform/feedback'
import { searchArticles, searchCourses } from './api'

export const TAB_NAMES = ['咨询师', '咨询', '套餐', '课程', '文章']
export const Tab = { counsellors: 0, services: 1, packages: 2, courses: 3, articles: 4 } as const

/** The tab that shows first, by the `type` with which the search was opened. */
const FIRST_TABS = new Map<unknown, number>([
  ['4', Tab.courses],
  ['2', Tab.articles],
])

const TEN = { num: 10 }
const AS_ERROR = { refused: (reason: string) => toast(`错误：${reason}`) }
const awaited = <T>(answer: Promise<T>) => withLoading('加载中', answer, { mask: false })

/** One list for each tab. A tab is asked for when it is shown and holds no rows. */
export function useResults(firstKeyword: string, type?: string) {
  const current = ref(FIRST_TABS.get(type) ?? Tab.counsellors)
  /** `counsellors` or `services`, by the tab chosen last: the courses and articles are asked for with it. */
  let is_type: number = Listed.counsellors

  function listsFor(keywords: string) {
    const fields = (paging: PageFields<'num'>) => ({
      keywords,
      title: keywords || undefined,
      ...paging,
      type: 1,
      is_type,
    })
    return [
      usePaging(page => awaited(searchServices({ ...fields(page), is_type: Listed.counsellors })), { ...AS_ERROR, ...TEN }),
      usePaging(page => awaited(searchServices({ ...fields(page), is_type: Listed.services })), { ...AS_ERROR, ...TEN }),
      usePaging(page => awaited(searchPackages({ keywords, ...page })), AS_ERROR),
      usePaging(page => awaited(searchCourses({ ...fields(page), type: 0 })), { ...AS_ERROR, ...TEN }),
      usePaging(page => awaited(searchArticles(fields(page))), TEN),
    ] as const
  }
  const lists = shallowRef(listsFor(firstKeyword))

  async function load() {
    const list = lists.value[current.value]!
    if (!list.rows.length) await list.refresh()
  }

  function choose(tab: number) {
    if (tab === current.value) return
    current.value = tab
    if (tab === Tab.counsellors) is_type = Listed.counsellors
    if (tab === Tab.services) is_type = Listed.services
    return load()
  }

  function searchFor(keywords: string) {
    lists.value = listsFor(keywords)
    return load()
  }

  return { current, lists, load, choose, searchFor }
}
