import { main, type Numeric } from '@/core/endpoints'
import type { Tags } from '@/features/counsellors/api'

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
