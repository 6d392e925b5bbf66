import { computed, reactive, ref, watch } from 'vue'
import { listOf } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import type { Numeric, Outcome, PageFields } from '@/core/endpoints'
import { showsRefusals, useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { memberWorks, WorksMenu } from '@/features/counselling/counsellors/api'
import { reviewList } from './api'
import { affiliatedStores } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { usePage } from '@/platform/pages'
import type { Profile } from './profile'

export const Tab = { works: 0, introduction: 1, reviews: 2 } as const
export const TAB_NAMES = ['专栏', '个人介绍', '评价']

/** By the route's `tab_index`. */
const FIRST_MENUS: Partial<Record<string, number>> = { 3: WorksMenu.offers, 4: WorksMenu.courses }
const REVIEWS = 8

/** Hands each request the `adverts` of the reply before. */
function withAdverts<A extends Outcome & { adverts?: string }>(ask: (fields: PageFields & { adverts: string }) => Promise<A>) {
  let adverts = ''
  return async (paging: PageFields) => {
    const answer = await ask({ ...paging, adverts })
    adverts = answer.adverts ?? adverts
    return answer
  }
}

/** What stands under a profile's head: its tabs, the works menu, and the two lists. */
export function useWorks(profile: Profile) {
  const page = usePage<'/pages/new_counsel/consult/consult_details'>()
  const { member_id } = profile
  const tab = ref<number>(same(page.query.tab_index, REVIEWS) ? Tab.reviews : Tab.works)
  const menu = ref(FIRST_MENUS[page.query.tab_index ?? ''] ?? WorksMenu.posts)

  const list = usePaging(withAdverts(paging => memberWorks({ member_id, type_id: menu.value, ...paging })))
  // A member whose profile is refused has no works either: the page shows the refusal, and no toast repeats it.
  showsRefusals(list)
  const reviews = usePaging(withAdverts(paging => reviewList({ member_id, type_id: REVIEWS, ...paging })))
  const stores = useLoading(
    () => affiliatedStores({ status: 2, member_id }),
    answer =>
      listOf(answer.response_data?.list).map(({ store_id, store_info }) => ({ id: store_id, name: store_info?.name ?? '' })),
    { loggedOut() {} },
  )

  const entries = computed(() =>
    listOf(profile.record.value?.menu)
      .filter(entry => same(entry.is_open, 1))
      .map((entry, index) => (index === 0 && device.platform === 'ios' ? { ...entry, menu_name: '笔记' } : entry))
      .filter(entry => entry.menu_name !== '解惑'),
  )

  function chooseMenu(id: Numeric) {
    menu.value = Number(id)
    if (menu.value === WorksMenu.offers || menu.value === WorksMenu.courses) void stores.again()
    return list.reset()
  }

  function chooseTab(index: number) {
    if (index === tab.value) return
    tab.value = index
    if (index === Tab.works) return chooseMenu(WorksMenu.posts)
    if (index === Tab.reviews) return reviews.refresh()
  }

  page.onLoad(() => chooseMenu(menu.value))
  keepCurrent(async () => {
    if (tab.value === Tab.reviews) await reviews.again()
  })
  // Most lists ask for the services of whomever they open, but an ordinary member has only posts.
  watch(
    () => profile.record.value && !profile.isCounsellor,
    ordinary => ordinary && menu.value !== WorksMenu.posts && chooseMenu(WorksMenu.posts),
  )

  return reactive({ tab, menu, entries, list, reviews, stores: computed(() => stores.value ?? []), chooseMenu, chooseTab })
}

export type Works = ReturnType<typeof useWorks>
