import { computed, reactive, ref } from 'vue'
import type { Judging } from '@/core/answers'
import { usePaging } from '@/core/paging'
import { useRegionFilter } from '@/features/kit/regions/regionFilter'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { cleared, type FilterEntry, type Filters, soughtIn } from '@/ui/filters'
import { type SearchFields, searchServices } from './api'
import { BY_OVERALL } from './menus'

/** What a pull-down takes back; the other filters stay. */
const AFRESH = { order_by: BY_OVERALL, province_id: 0, city_id: 0 }
const UNFILTERED = { ...AFRESH, area_id: 0, verif_type: 0, price_qj: 0, more_where: 0, class_id: 0, c_class_id: 0, keywords: '' }

export interface Listing extends Judging {
  /** What sets this list apart when it opens. */
  opening: SearchFields
  /** The menus after the region. */
  menus(): FilterEntry[]
  /** Asks for the options of those menus. */
  loadMenus?(): unknown
  /** The menus' options are asked for whenever the page shows, not only when it opens. */
  menusOnShow?: boolean
  /** Where a menu's choices aren't the request's fields as they stand. */
  fieldsOf?(chosen: Filters): SearchFields
  /** The bar's text counts for a filter even before it is searched for, and a pull-down empties it. */
  followsBar?: boolean
  searched?(keyword: string): void
}

/** A list of counsellors or services under a search bar and a filter menu, for `SearchListing`. */
export function useCounsellorSearch(listing: Listing) {
  const page = usePage()
  const region = useRegionFilter()
  const keyword = ref('')
  const chosen = ref<Filters>({})
  const entries = computed(() => [region.entry.value, ...listing.menus()])
  const fields: SearchFields = reactive({ ...UNFILTERED, ...listing.opening })
  const list = usePaging(paging => searchServices({ ...fields, ...paging }), { ...listing, num: 10 })

  const loadMenus = () => Promise.all([region.load(), listing.loadMenus?.()])
  page.onLoad(list.again)
  if (listing.menusOnShow) page.onShow(loadMenus)
  else page.onLoad(loadMenus)

  function pullDown() {
    chosen.value = { ...chosen.value, ...AFRESH }
    Object.assign(fields, AFRESH, { keywords: '' })
    if (listing.followsBar) keyword.value = ''
    void loadMenus()
    return list.refresh()
  }

  function inFields(choices: Filters) {
    const all = { ...cleared(entries.value.flatMap(entry => entry.groups)), ...choices }
    return listing.fieldsOf?.(all) ?? all
  }

  function confirm(choices: Filters) {
    Object.assign(fields, inFields(choices))
    if (listing.followsBar) fields.keywords = keyword.value
    return list.reset()
  }

  function doSearch() {
    listing.searched?.(keyword.value)
    fields.keywords = keyword.value
    return list.reset()
  }

  /** Searches while the text is typed: the rows stay until the newest answer has come. */
  function typed(text: string) {
    fields.keywords = keyword.value = text
    return list.refresh()
  }

  const sought = computed(() => {
    const groups = entries.value.flatMap(entry => entry.groups).filter(({ key }) => key !== 'order_by')
    return soughtIn(groups, chosen.value, fields.keywords)
  })

  function lift() {
    chosen.value = {}
    keyword.value = ''
    Object.assign(fields, inFields({}), UNFILTERED, listing.opening)
    return list.reset()
  }

  /** Puts filters in force that nobody chose in the menu. Where they were already, the list keeps its place, and this gives false. */
  function preset(filters: Filters) {
    const changed = Object.entries(filters).some(([key, value]) => !same(fields[key as keyof SearchFields], value))
    chosen.value = { ...chosen.value, ...filters }
    Object.assign(fields, filters)
    if (changed) void list.reset()
    return changed
  }

  return reactive({ keyword, chosen, entries, list, confirm, doSearch, typed, preset, pullDown, sought, lift })
}

export type CounsellorSearch = ReturnType<typeof useCounsellorSearch>
