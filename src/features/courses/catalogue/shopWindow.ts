import { computed, reactive } from 'vue'
import { type Judging, listOf, SILENT } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { NO_CONNECTION, useLoading } from '@/core/loading'
import { facultyList } from '@/features/counselling/counsellors/api'
import { readCart } from '@/features/courses/cards/cart'
import { columnList, ColumnType } from '@/features/kit/columns/api'
import { hotActivities } from '@/features/points/activities/api'
import { events } from '@/platform/events'
import { pages, usePage } from '@/platform/pages'
import { courseAdverts, courseBanners, hotCourses, topicList } from './api'
import type { Catalogue } from './catalogue'

const OFFLINE_COURSES_LINK = '/pages/min/Organizer/index/index?type=1'
const TOLD: Judging = { loggedOut() {} }

const section = <A extends Outcome, Row>(ask: () => Promise<A>, pick: (answer: A) => Row[] | undefined, judging = SILENT) =>
  useLoading(ask, answer => listOf(pick(answer)), judging)

export const openAllCourses = (ids: number) => pages.open('/pages/new_class/other/allClass_new', { ids })

/** What the course tab shows above its catalogue. */
export function useShopWindow(catalogue: Catalogue) {
  const page = usePage()
  const sections = {
    banners: section(courseBanners, ({ data }) => listOf(data).map(one => ({ thumb: one.banner_img, url: one.banner_url }))),
    columns: section(
      () => columnList({ column_type: ColumnType.courses }),
      answer => answer.response_data,
    ),
    activities: section(hotActivities, answer => answer.response_data, TOLD),
    adverts: section(courseAdverts, answer => answer.data, TOLD),
    hot: section(hotCourses, answer => answer.data),
    topics: section(
      () => topicList({}),
      answer => answer.data,
    ),
    teachers: section(
      () => facultyList({}),
      answer => answer.data,
    ),
  }
  const { adverts, ...loadedOnce } = sections
  /** What decides how high the tab is. */
  const parts = [...Object.values(loadedOnce), catalogue.list]

  page.onLoad(() => Promise.all(parts.map(part => part.again())))
  events.on('block_switched', () => [sections.hot, sections.topics, sections.teachers].forEach(part => part.again()))
  page.onShow(() => Promise.all([adverts.again(), readCart()]))

  /** The activities and the list, and whatever couldn't be had before. */
  function refresh() {
    const stale = Object.values(sections).filter(part => part === sections.activities || part.state === 'failed')
    return Promise.all([catalogue.list.refresh(), ...stale.map(part => part.again())])
  }

  const openColumn = (link?: string) =>
    link === OFFLINE_COURSES_LINK ? openAllCourses(Math.max(0, catalogue.names.length - 1)) : pages.go(link)

  const unreached = computed(() => !catalogue.names.length && catalogue.list.failure === NO_CONNECTION)

  return reactive({ ...sections, parts, unreached, refresh, openColumn })
}
