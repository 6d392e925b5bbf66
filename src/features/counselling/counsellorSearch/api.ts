import { main, type Numeric, rest } from '@/core/endpoints'
import type { CounsellorServiceRow } from '@/features/counselling/counsellors/api'

/** The values of `is_type`. A counsellor is listed with one of their services. */
export const Listed = { counsellors: 1, services: 2 } as const

/** A filter that is 0, empty or absent lets everything through. */
export interface SearchFields {
  is_type?: number
  type?: number
  page?: number
  num?: number
  keywords?: string
  title?: string
  /** 1 overall, 2 price, 3 sales, 4 people helped, 5 hours served */
  order_by?: Numeric
  province_id?: Numeric
  city_id?: Numeric
  area_id?: Numeric
  class_id?: Numeric | Numeric[]
  c_class_id?: Numeric | Numeric[]
  /** A qualification's code. */
  verif_type?: Numeric
  level_id?: Numeric
  /** A price range's id. */
  price_qj?: Numeric
  /** In CNY. */
  min_price?: Numeric
  /** 1 men, 2 women, 3 big V, 4 public benefit */
  more_where?: Numeric
  /** 1 online at once, 2 online by appointment, 3 in person */
  subscribe_type?: Numeric
  /** 2: only what can begin at once. */
  hover_type?: number
  yellowVip?: number
  online?: number
  /** What the page before brought, handed back unchanged. */
  memberids?: string
  subscribe_ids?: string
  /** Only the holders of a certificate, or with 1 the council's members. */
  certificate_id?: number
  is_councilor?: number
}

export const searchServices = main<
  SearchFields,
  { response_data: { lists: CounsellorServiceRow[]; count: Numeric }; memberids: string; subscribe_ids: string }
>('/Subscribe/get_subscribe_list', { uncoded: true })

export const searchPackages = main<
  SearchFields & { limit?: number },
  { data: CounsellorServiceRow[]; count: Numeric; memberids: string }
>('/Package/packageSearch')

export interface Category {
  id: Numeric
  title: string
}

export interface ClassGroup {
  title: string
  /** The colours of its entries: of their background, and of their text. */
  color?: string
  font?: string
  lists?: Category[]
}

/** The classes below `pid`; below 0 lies the top level. `ddd` begins the publishing form's price hint. */
export const serviceClasses = main<
  { pid: Numeric; type: number; is_home?: number; num?: number },
  { response_data: { lists: Category[] }; ddd: string }
>('/Subscribe/subscribe_class_list')
export const classGroups = main<void, { response_data: { lists: ClassGroup[] } }>('/Subscribe/subscribe_class_list_all')
export const packageClasses = main<void, { response_data: { lists: Category[] } }>('/Package/package_class')
export const priceRanges = main<void, { data: Category[] }>('/Subscribe/getpriceqj')

/** The classes below `pid` as the older lists and forms ask for them. */
export const subclasses = main<{ pid: Numeric; type?: number }, { response_data: { lists: Category[] } }>(
  '/Subscribe/subclass_list',
)

export interface StartingPrice {
  id: Numeric
  range_name: string
  upper_limit: Numeric
  lower_limit: Numeric
}

/** `type`: 1 of courses, 2 of counselling */
export const startingPrices = rest<{ type: number }, { response_data: { lists: StartingPrice[] } }>(
  '/pricerange/pricerange/pricerange_list',
)
