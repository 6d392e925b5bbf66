import { main, type Numeric, rest } from '@/core/endpoints'
import type { Tags } from '@/features/kit/people/api'

export const StoreType = { hypnosisCentre: 1, listeningGroup: 2, offline: 3 } as const

export interface StoreRecord {
  id: Numeric
  store_type?: Numeric
  name?: string
  thumb?: string
  help_count?: Numeric
  /** The leader's name. */
  zuzhuang?: string
  memberArray?: { id: Numeric; head_img?: string }[]
}

export const StoreOrder = { overall: 0, sales: 1, hours: 2, distance: 3 } as const

/** A filter that is 0 or empty lets everything through. */
export interface StoreFilters {
  keywords: string
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  order: Numeric
  /** GCJ-02, for the order by distance. */
  latitude: Numeric
  longitude: Numeric
}

export const storeList = main<
  { store_type: number; page: number; num: number } & Partial<StoreFilters>,
  { response_data: { list: StoreRecord[] } }
>('/store/store_list')

/** The stores under which a counsellor works. */
export const affiliatedStores = main<
  { status: 2; member_id: Numeric },
  {
    status: Numeric
    response_data: { list: { store_id: Numeric; store_info?: { id: Numeric; name: string; thumb?: string; address?: string } }[] }
  }
>('/Store/affiliation_store_list')

export const AffiliationState = { none: 0, waiting: 1, affiliated: 2 } as const
/** The `status` that asks for the stores without an affiliation. */
export const NOT_JOINED = 3

/** A store as a counsellor sees it; `status` is an `AffiliationState`. */
export interface AffiliableStore {
  id: Numeric
  store_id: Numeric
  status?: Numeric
  thumb?: string
  name?: string
  help_count?: Numeric
  sale_time?: string
  /** Of its counsellors. */
  count?: Numeric
}

export const affiliableStores = rest<
  { type: number; status: number; page: number; num: number },
  { response_data: { count: Numeric; list: AffiliableStore[] } }
>('/store/store/affiliation_store_list')

/** In fen. The order's reply doesn't name it. */
export const AFFILIATION_FEE = 50_000
/** `status` 1 applies, and gives the order of the fee; 99 ends the affiliation. */
export const changeAffiliation = main<{ store_id: Numeric; id: Numeric; status: 1 | 99 }, { response_data: { sn: string } }>(
  '/Store/store_affiliation',
)
export const AFFILIATION_PAY_PATH = '/Store/store_affiliation_pay'

/** For the store's owner. */
export const storeCounsellors = rest<
  { store_id: Numeric; status: number; page: number; num?: number },
  { response_data: { count: Numeric; list: AffiliationRow[] } }
>('/store/store/store_laffiliation_list')

/** `amount` is in fen. */
export const commissionOrder = main<
  { store_id: Numeric; to_member_id: Numeric; amount: number; remarks: string },
  { response_data: { sn: string } }
>('/Store/store_send_commission')
export const COMMISSION_PAY_PATH = '/Store/store_send_commission_pay'

/** A counsellor's application to join a store. */
export interface AffiliationRow {
  id: Numeric
  member_id: Numeric
  status?: Numeric
  start_time?: string
  expire_time?: string
  created_time?: string
  head_img?: string
  nickname?: string
  level_id?: Numeric
  help_count?: Numeric
  sale_time?: Numeric
  tag_arr?: Tags
}

export const APPROVED = 2

export const REFUSED = 3

export const decideAffiliation = main<{ aff_id: Numeric; status: number }>('/Store/store_affiliation_status')
