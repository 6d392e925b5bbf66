import { main, type Numeric } from '@/core/endpoints'
import type { CounsellorServiceRow } from '@/features/counselling/counsellors/api'

export interface ZoneFields {
  istype: Numeric
  page: number
  num: number
  keywords: string
}

/** The values of `huodong`. */
export const ZoneStyle = { withoutPrices: 1, promotion: 2 } as const

export interface Zone {
  title: string
  /** The banner; empty for none. */
  thumb: string
  huodong: Numeric
  count: Numeric
  data: CounsellorServiceRow[]
}

export const discountedServices = main<ZoneFields, Zone>('/Subscribe/getDiscountZoneSubscribe')
export const discountedPackages = main<ZoneFields, Zone>('/Package/getDiscountZoneSubscribe')
export const listeningOffers = main<ZoneFields, Zone>('/Listen/getListenList')
export const saleOffers = main<ZoneFields, Zone>('/Subscribe/getSaleLists')
