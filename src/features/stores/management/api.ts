/** What only a store's owner asks for. */
import { main, type Numeric, type PageFields, rest } from '@/core/endpoints'
import type { StorePlace } from '@/features/stores/directory/api'

export interface OwnStore extends StorePlace {
  id: Numeric
  store_type?: Numeric
  name?: string
  thumb?: string
  /** `ReviewState` */
  verif_status?: Numeric
  /** Why it was refused. */
  refuse_desc?: string
  /** `OpenState` */
  is_self?: Numeric
  help_count?: Numeric
  sale_time?: string
  /** Of its counsellors. */
  count?: Numeric
  weight?: Numeric
  /** 1 to 3: the best of all stores of its kind carry a medal. */
  ranking?: Numeric
}

/** The owner's stores; without a type or a state, those of all types and states. */
export const ownStores = rest<
  PageFields<'num'> & { store_type?: Numeric; verif_status?: Numeric },
  { response_data: OwnStore[] }
>('/quality/quality/getMyStore')

/** How many hypnosis centres, listening groups and offline stores the owner has. */
export const storeCounts = main<void, { data: Record<'count1' | 'count2' | 'count3', Numeric> }>('/Store/getMyStoreListCount')

export interface StoreData extends StorePlace {
  name: string
  thumb: string
  store_pic: string[]
  province_id: Numeric
  city_id: Numeric
  area_id: Numeric
  address: string
  phone: string
  /** HH:MM */
  start_time: string
  end_time: string
  t_content: string
}
export const storeData = rest<{ store_id: Numeric }, { response_data: StoreData }>('/store/store/store_info')

/** What isn't sent keeps its value. */
export const reviseStore = rest<{ id: Numeric; is_self?: Numeric } & Partial<StoreData>, { response_data: object }>(
  '/quality/quality/revise_store_quality',
)

/** Whether the member may found a listening group; `msg` says why not. */
export const mayFoundGroup = main('/MemberAchievement/isThreeMonths')
