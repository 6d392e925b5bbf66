import { main, type Numeric } from '@/core/endpoints'

/** Servers send an empty text for no tags. */
export type Tags = { tag_name: string }[] | ''

/** A service or a package, with its counsellor. */
export interface CounsellorServiceRow {
  id: Numeric
  member_id?: Numeric
  member?: {
    member_id?: Numeric
    name?: string
    head_img?: string
    grade?: Numeric
    iscoupons?: Numeric
    avgscore?: string
    /** The experience, as text; "-" or 0 when there is none. */
    sale_time?: Numeric
    belvaneimg?: string
  }
  title?: string
  /** In fen, but in the discount zone in CNY. */
  price?: Numeric
  /** In fen. */
  price_new?: Numeric
  /** The discount zone's price, in CNY. */
  price_now?: Numeric
  typech?: string
  is_order?: Numeric
  /** 1 a service, 2 a package */
  is_type?: Numeric
  tag_arr?: Tags
  help_count?: Numeric
  yellowVip?: Numeric
  /** The latest review. */
  ping?: { head_img?: string; nickname?: string; addtime?: string; evaluate?: string } | ''
}

export interface TeacherRow {
  id: Numeric
  name?: string
  head_img?: string
  grade?: Numeric
  is_attention?: Numeric
  verify_types_list?: { name: string }[]
  project_list?: string
}

export const facultyList = main<void, { data: TeacherRow[] }>('/ProjectNew/facultyList')

export interface MemberStripRow {
  id?: Numeric
  member_id?: Numeric
  head_img?: string
  nickname?: string
  shop_name?: string
  name?: string
  is_attention?: Numeric
  is_att?: Numeric
  tag_arr?: Tags
}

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

export interface RankedStore {
  id: Numeric
  thumb?: string
  name?: string
  store_code?: string
  /** People served. */
  count?: Numeric
}

export interface RankedCounsellor {
  /** The member's. */
  id: Numeric
  name?: string
  head_img?: string
  grade?: Numeric
  tag_arr?: Tags
}

interface RankingFields {
  type: number
  num: number
  page?: number
}

export const StoreRanking = { busiest: 1, bestLiked: 2 } as const
export const storeRanking = main<RankingFields, { response_data: RankedStore[] }>('/Ranking/store_ranking')

export const Period = { week: 5, month: 6, quarter: 7 } as const
export const memberRanking = main<RankingFields, { response_data: RankedCounsellor[] }>('/Ranking/member_ranking')
