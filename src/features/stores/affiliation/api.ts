import { main, type Numeric, rest } from '@/core/endpoints'
import type { Tags } from '@/features/kit/people/api'
import type { StorePlace } from '@/features/stores/directory/api'

/** `ended` stands only in requests: with it the counsellor or the store's owner ends an affiliation. */
export const AffiliationState = { none: 0, waiting: 1, affiliated: 2, refused: 3, ended: 99 } as const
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
  /** A listening group's level, 1 to 3. */
  weight?: Numeric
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
  { once: 'untilHeard' },
)
export const AFFILIATION_PAY_PATH = '/Store/store_affiliation_pay'
/** As `changeAffiliation`, without an order: a listening group costs nothing, and for other stores the fee is paid already. */
export const askAffiliation = rest<{ store_id?: Numeric; status: 1 | 99 }>('/store/store/store_affiliation', {
  once: 'untilHeard',
})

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
  /** 1: certified with a V. */
  vip?: Numeric
  /** 1: pays for answering late. */
  is_slow?: Numeric
  help_count?: Numeric
  sale_time?: Numeric
  tag_arr?: Tags
}

interface Decision {
  aff_id: Numeric
  /** `affiliated`, `refused` or `ended` */
  status: number
}
export const decideAffiliation = main<Decision>('/Store/store_affiliation_status', { once: 'untilHeard' })
/** `decideAffiliation`, as the pages of the listening groups ask for it. */
export const decideInGroup = rest<Decision>('/store/store/store_affiliation_status', { once: 'untilHeard' })

/** A hypnosis centre, with the state of the caller's affiliation to it. */
export interface AffiliableCentre extends StorePlace {
  id: Numeric
  name?: string
  thumb?: string
  /** The term of the affiliation. */
  start_time?: string
  expire_time?: string
  /** `AffiliationState` */
  is_affiliation?: Numeric
}
/** `area_id` takes several, joined by commas. */
export const affiliableCentres = main<
  { type?: number; page?: number; num?: number; province_id?: Numeric; city_id?: Numeric; area_id?: Numeric },
  { response_data: { list: AffiliableCentre[] } }
>('/Store/getStore')
