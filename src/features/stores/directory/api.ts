import { main, type Numeric } from '@/core/endpoints'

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
