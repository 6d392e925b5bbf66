import { main, type Numeric, rest } from '@/core/endpoints'
import type { OfferCard } from '@/features/counselling/ordering/api'
import type { StoredDetail } from '@/features/counselling/slots/storedDetails'
import type { Tags } from '@/features/kit/people/api'
import type { Affiliation } from '@/features/money/checkout/purchase'

export const ServicePlace = { online: 1, offline: 2 } as const

export interface ServiceListFields {
  type: number
  class_id: Numeric
  c_class_id: Numeric
  upper_limit: Numeric
  lower_limit: Numeric
  a_city_id?: Numeric
  count?: 0
}

export interface ServiceItem {
  id: Numeric
  nickname?: string
  head_img?: string
  title?: string
  /** In fen. */
  price?: Numeric
  /** 1 at once, 2 by appointment */
  type?: Numeric
  tag_arr?: Tags
}

export const serviceList = rest<
  ServiceListFields & { page: number; num: number },
  { response_data: { lists: ServiceItem[]; count: Numeric } }
>('/subscribe/subscribe/subscribe_search')

/** What both kinds of detail tell of the counsellor. */
interface Offered extends StoredDetail {
  id: Numeric
  member_id: Numeric
  member_head_img?: string
  member_t_content?: string | null
  /** 1: the viewer follows the counsellor. */
  is_attention?: Numeric
  title?: string
}

export interface OnlineServiceDetail extends Offered, Omit<OfferCard, keyof Offered> {
  member?: {
    name?: string
    /** A badge's picture, while the counsellor is on air. */
    is_live?: string
    yellow?: Numeric
    help_count?: Numeric
    sale_time?: Numeric
    grade_name?: string
    goodgroupinfo?: string[]
    course?: string | null
  }
  member_verify_types?: Numeric[]
  /** The relatives' or the discounted price, in fen. */
  price_news?: Numeric
  /** The unit that the price is for. */
  hover_txt?: string
  c_class_title?: string[]
  is_collection?: Numeric
  /** The viewer's order on the service; its `medical` is 0 unless it was a free one. */
  order_info?: { medical?: Numeric } | ''
  affiliation_list?: Affiliation[]
}

/** `login_type` 1 with a login, else 2. `type` 2: from a share link. `caper_id` 2: for relatives. */
export const onlineService = main<
  { id: string; login_type?: 1 | 2; type?: 2; caper_id?: 2; is_share?: string },
  { response_data: OnlineServiceDetail }
>('/Subscribe/subscribe_member_subscribe_info')

/** A package: it has the fields of a service, and some of its own. */
export interface PackageDetail extends OnlineServiceDetail {
  class_title?: string
  /** Its banner and its introduction. */
  tupian?: string
  info?: string
}
export const packageInfo = main<{ id: Numeric; zone: Numeric }, { response_data: PackageDetail }>('/Package/package_info')

/** What else to offer beside a service (`type` 1) or a package (2). */
export const otherOffers = main<{ type: 1 | 2; id: Numeric; is_coupon?: Numeric; zone?: Numeric }, { data: OfferCard[] }>(
  '/Subscribe/getOther',
)

export const serviceBanners = main<void, { data: { img: string; url?: string }[] }>('/Subscribe/ad')

export interface OfflineServiceDetail extends Offered {
  thumb?: string
  mobile?: string
  a_province_name?: string
  a_city_name?: string
  a_area_name?: string
  address?: string
  /** Markup. */
  description?: string
  order_info?: { order_status?: Numeric } | ''
  /** 1 collected, 2 not */
  is_coll?: Numeric
  member_name?: string
  member_sex?: Numeric
  member_age?: Numeric
  member_level_name?: string
  member_help_count?: Numeric
  /** In seconds. */
  member_sale_level_time?: Numeric
  member_tag_arr?: Tags
}

export const offlineService = rest<{ id: string }, { response_data: OfflineServiceDetail }>('/subscribe/subscribe/subscribe_info')
export const orderedService = rest<{ sn: string }, { response_data: OfflineServiceDetail }>('/suborder/suborder/suborder_detail')
