import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { isOk, listOf } from '@/core/answers'
import type { Answer, Numeric, PageFields } from '@/core/endpoints'
import { type Paging, usePaging } from '@/core/paging'
import { classCourses, type CourseCategory, type CourseListItem } from '@/features/courses/cards/api'
import { same } from '@/platform/basics'
import { offlineCourseList } from './api'

const OFFLINE = 9

interface Options {
  limit: number
  /** The tab to show first; a number past the end means the last tab. */
  position?: number
  /** The category that is asked for before any is known: its reply names them all. */
  opening?: number
  keywords?: () => string
  /** A category that holds rows isn't asked for again. */
  keep?: boolean
}

/** The course categories, each with a list of its own. It starts with `catalogue.list.again`. */
export function useCourseCatalogue({ limit, position = 0, opening = 1, keywords, keep }: Options) {
  const categories = shallowRef<CourseCategory[]>([])
  const wanted = ref(position)
  const current = computed({
    get: () => Math.max(0, Math.min(wanted.value, categories.value.length - 1)),
    set: index => (wanted.value = index),
  })
  const kindAt = (index: number) => categories.value[index]?.id ?? opening
  const isOffline = (index: number) => same(kindAt(index), OFFLINE)

  async function ask(project_type: Numeric, paging: PageFields): Promise<Answer<{ data: CourseListItem[]; count: Numeric }>> {
    const fields = { ...paging, project_type, keywords: keywords?.() }
    if (same(project_type, OFFLINE)) {
      const answer = await offlineCourseList(fields)
      const data = listOf(answer.data).map(({ id, title, price, thumb }) => ({
        id,
        title,
        price,
        cover_thumb: thumb,
        sale_num: 0,
      }))
      return Object.assign(answer, { data })
    }
    const answer = await classCourses(fields)
    if (isOk(answer) && listOf(answer.class).length) categories.value = listOf(answer.class)
    return answer
  }

  const lists = new Map<string, Paging<CourseListItem>>()
  function listAt(index: number) {
    const kind = String(kindAt(index))
    if (!lists.has(kind))
      lists.set(
        kind,
        usePaging(paging => ask(kind, paging), { limit, byPages: true }),
      )
    return lists.get(kind)!
  }

  const list = computed(() => listAt(current.value))
  watch(list, shown => (keep && shown.rows.length) || shown.refresh())

  return reactive({
    names: computed(() => categories.value.map(category => category.name)),
    /** The rows of every category. */
    courses: computed(() => categories.value.flatMap((_, index) => (isOffline(index) ? [] : listAt(index).rows))),
    current,
    list,
    listAt,
    isOffline,
  })
}

export type Catalogue = ReturnType<typeof useCourseCatalogue>
