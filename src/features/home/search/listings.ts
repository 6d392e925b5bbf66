/** What sets the catalogue, the qualification list and the free list apart. */
import { SILENT } from '@/core/answers'
import { Listed, type SearchFields } from '@/features/counselling/counsellorSearch/api'
import { useCounsellorSearch } from '@/features/counselling/counsellorSearch/counsellorSearch'
import {
  FURTHER,
  numbered,
  panelOf,
  qualificationGroup,
  SORT_MENU,
  useClassMenu,
  usePriceGroup,
} from '@/features/counselling/counsellorSearch/menus'
import { saveRealKeyword } from './history'
import { usePage } from '@/platform/pages'
import type { Query } from '@/platform/routes'

const TO_SERVICE = 2
const TO_PROFILE = 71

/** The catalogue's special listings, by the route's `istype`. */
function specialListing({ istype, verif_type }: Query): { fields?: SearchFields; cardMode?: number } {
  if (istype === '9') return { fields: { online: 1 } }
  if (istype === '8') return { fields: { hover_type: 2 } }
  if (istype === '7') return { fields: { yellowVip: 1 }, cardMode: TO_PROFILE }
  if (istype === '14' && verif_type) return { fields: { verif_type }, cardMode: TO_PROFILE }
  return {}
}

export function useServiceCatalogue() {
  const page = usePage<'/pages/home/zixun/index'>()
  const { query } = page
  const { fields, cardMode = TO_SERVICE } = specialListing(query)
  const ownClass = query.open_type || 0
  const min_price = query.min_price || undefined
  const classes = useClassMenu(query.open_name || undefined)
  const prices = usePriceGroup()

  const search = useCounsellorSearch({
    opening: { is_type: Listed.services, type: 1, c_class_id: ownClass, hover_type: 0, yellowVip: 0, min_price, ...fields },
    menus: () => [classes.entry(), SORT_MENU, panelOf(prices.group(), qualificationGroup(), FURTHER)],
    loadMenus: () => Promise.all([classes.load(), prices.load()]),
    fieldsOf: chosen => ({ ...chosen, c_class_id: Number(chosen.class_id) ? 0 : ownClass }),
    followsBar: true,
    searched: saveRealKeyword,
  })
  const isThereNow = !!(fields?.online || fields?.hover_type)
  const { list } = search
  // Counsellors come and go, so the list is read again and again: whoever waits sees at once who is there.
  if (isThereNow) page.every(10_000, () => page.isOnTop() && list.page && list.state !== 'loading' && list.again())
  return { search, isThereNow, cardMode: query.type_type || cardMode }
}

const MODES = ['线上即刻', '线上预约', '线下预约']
const PRICE_BANDS = ['3000以上', '2000-3000', '1000-2000', '500-1000', '500以下']
const MODE_OR_PRICE = {
  key: 'offer',
  title: '方式与价格',
  options: [...MODES, ...PRICE_BANDS].map(name => ({ name, value: name })),
}
/** Here the servers expect 12 for "any", not 0. */
const QUALIFICATION = qualificationGroup(['1', '2', '3', '4'], { name: '不限', value: 12 })

export function useQualificationList(qualification: number) {
  const classes = useClassMenu()
  return useCounsellorSearch({
    opening: { is_type: Listed.counsellors, type: 0, verif_type: qualification },
    menus: () => [classes.entry(), SORT_MENU, panelOf(MODE_OR_PRICE, QUALIFICATION, FURTHER)],
    loadMenus: classes.load,
    menusOnShow: true,
    fieldsOf: ({ offer, verif_type, ...chosen }) => ({
      ...chosen,
      subscribe_type: MODES.indexOf(String(offer)) + 1,
      price_qj: PRICE_BANDS.indexOf(String(offer)) + 1,
      verif_type: verif_type || qualification,
    }),
    searched: saveRealKeyword,
  })
}

export const useFreeList = () =>
  useCounsellorSearch({
    opening: { is_type: Listed.counsellors, type: 1, verif_type: 6, c_class_id: 66 },
    menus: () => [SORT_MENU, panelOf({ key: 'subscribe_type', title: '咨询方式', options: numbered(MODES) }, FURTHER)],
    menusOnShow: true,
    searched: saveRealKeyword,
    ...SILENT,
  })
