import { main, type Numeric } from '@/core/endpoints'

export interface Banner {
  thumb: string
  /** The route that a tap opens. */
  url?: string
}

/** `type` 1 Miravel tab, 2 popup adverts, 3 launch adverts, 4 home tab; `istttt` 1 asks for a popup's size too. */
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
