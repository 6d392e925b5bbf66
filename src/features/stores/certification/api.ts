import { type Numeric, rest } from '@/core/endpoints'

/** What a kind of store doesn't ask stays out. Pictures are addresses. */
export interface StoreQualification {
  /** `StoreType` */
  store_type: number
  name: string
  /** The mobile number that the SMS code went to. */
  v_mobile: string
  code: string
  thumb: string
  t_content: string
  province_id?: Numeric
  city_id?: Numeric
  area_id?: Numeric
  address?: string
  /** HH:MM */
  start_time?: string
  end_time?: string
  phone?: string
  room_number?: string
  franchise_code?: string
  license?: string
  /** Joined by ",". */
  store_pic?: string
  /** The texts as typed. */
  tag_ids?: string[]
}

export const applyForStore = rest<StoreQualification, { response_data: unknown }>('/quality/quality/store_quality', {
  once: 'untilHeard',
})
