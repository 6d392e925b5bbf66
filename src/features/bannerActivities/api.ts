import { type Numeric, rest } from '@/core/endpoints'

export interface Activity {
  /** The poster. */
  thumb_lists?: string
  /** In fen. */
  bm_price: Numeric
  title: string
}

export const activityInfo = rest<{ id: Numeric }, { response_data: { active_info: Activity } }>('/active/active/active_info')

export interface Registration {
  /** Empty for the beginners' class. */
  active_id: Numeric
  my_name: string
  my_mobile: string
  province_id?: Numeric
  city_id?: Numeric
  area_id?: Numeric
  referrer_name?: string
  referrer_number?: string
}

/** `status` 1: `lists` is the order's number. */
export const createActivityOrder = rest<Registration, { status: Numeric; response_data: { lists: string } }>(
  '/active/active/create_order',
)
