import { isOk, listOf, quietly } from '@/core/answers'
import { Listed } from '@/features/counselling/counsellorSearch/api'
import { useCounsellorSearch } from '@/features/counselling/counsellorSearch/counsellorSearch'
import {
  FURTHER,
  panelOf,
  qualificationGroup,
  SORT_MENU,
  useClassMenu,
  usePriceGroup,
} from '@/features/counselling/counsellorSearch/menus'
import { usePage } from '@/platform/pages'
import { navigationClasses } from './api'

const QUALIFICATION = qualificationGroup(['1', '2', '3', '4', '10'])

/** The consulting tab's list. Whenever the tab shows, it returns to the first of the navigation classes. */
export function useAllConsultants() {
  const classes = useClassMenu('更多')
  const prices = usePriceGroup()
  const search = useCounsellorSearch({
    opening: { is_type: Listed.services, type: 1 },
    menus: () => [classes.entry(), SORT_MENU, panelOf(prices.group(), QUALIFICATION, FURTHER)],
    loadMenus: () => Promise.all([classes.load(), prices.load()]),
    menusOnShow: true,
    fieldsOf: chosen => ({ ...chosen, c_class_id: 0 }),
    followsBar: true,
  })

  let hasOpened = false
  usePage().onShow(async () => {
    const returns = hasOpened
    hasOpened = true
    const answer = await quietly(navigationClasses({ is_nav: 1 }))
    const [first] = answer && isOk(answer) ? listOf(answer.response_data?.lists) : []
    if (!first) return
    const isSet = search.preset(Number(first.pid) ? { class_id: 0, c_class_id: first.id } : { class_id: first.id, c_class_id: 0 })
    // When the tab opens, the list is being read anyway.
    if (!isSet && returns) await search.list.again()
  })
  return search
}
