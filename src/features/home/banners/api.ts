import { main, type Numeric, rest } from '@/core/endpoints'

export interface Banner {
  thumb: string
  /** The route that a tap opens. */
  url?: string
}

/**
 * `type` 1 Miravel tab, 2 popup adverts, 3 launch adverts, 4 home tab, 5 and 8 the popups of the course and consulting tabs;
 * `istttt` 1 asks for a popup's size too.
 */
export const banners = main<
  { type: number; istttt?: 1 },
  { response_data: { lists: Banner[]; count: Numeric; width?: Numeric; heigth?: Numeric } }
>('/Website/banner')

export interface TickerNotice {
  title?: string
  /** 2 and 3: about the counsellor `uid`. */
  type?: Numeric
  uid?: Numeric
}

export const tickerNotices = main<{ type: number }, { response_data: TickerNotice[] }>('/Notice/notice_list')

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
  { once: 'untilHeard' },
)
