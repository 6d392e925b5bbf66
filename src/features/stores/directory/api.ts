import { main, type Numeric } from '@/core/endpoints'
import type { Tags } from '@/features/kit/people/api'

export const StoreType = { hypnosisCentre: 1, listeningGroup: 2, offline: 3 } as const
/** `verif_status` */
export const ReviewState = { waiting: 1, passed: 2, refused: 3 } as const
/** `is_self` */
export const OpenState = { open: 1, closed: 2 } as const

/** Region names and the street, as every store record has them. */
export interface StorePlace {
  province_name?: string
  city_name?: string
  area_name?: string
  /** The street, within the region. */
  address?: string
}

export interface StoreRecord extends StorePlace {
  id: Numeric
  store_type?: Numeric
  name?: string
  thumb?: string
  store_code?: string
  t_content?: string
  help_count?: Numeric
  /** Of all its counsellors, with its unit. */
  sale_time?: string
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

/** `is_tuijian` 1: only what the platform recommends. */
export const storeList = main<
  { store_type: number; page: number; num: number; is_tuijian?: 1 } & Partial<StoreFilters>,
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

/** A store on its own page. */
export interface StoreDetail extends StorePlace {
  store_type?: Numeric
  name?: string
  thumb?: string
  store_pic?: string[]
  help_count?: Numeric
  sale_time?: string
  /** `OpenState` */
  is_self?: Numeric
  /** HH:MM */
  start_time?: string
  end_time?: string
  /** Joined by commas. */
  tag_ids?: string
  t_content?: string
  /** BD-09 */
  latitude?: Numeric
  longitude?: Numeric
  /** 1: the viewer follows it. */
  is_attention?: Numeric
  /** A listening group's level, 1 to 3. */
  weight?: Numeric
}
/** `type` 1: the viewer is signed in. */
export const storeDetail = main<{ store_id: Numeric; type: 0 | 1 }, { response_data: StoreDetail }>('/Store/store_info')

export interface StoreCounsellor {
  id: Numeric
  member_id: Numeric
  member?: { name?: string; head_img?: string; grade?: Numeric }
  tag_arr?: Tags
}
export const storePeople = main<
  { store_id: Numeric; status: 2 },
  { response_data: { storeleader: StoreCounsellor[]; list: StoreCounsellor[] } }
>('/Store/storeMemberList')
