import { main, type Numeric, rest } from '@/core/endpoints'
import type { DiscountMode, RecordedDiscount } from './discount'

/** A form sends `coupon_scale` in CNY. */
type SentDiscount = Omit<RecordedDiscount, 'activitytype'> & { istime?: Numeric }

export interface ServiceFields extends SentDiscount {
  /** Of the service that is changed. */
  id?: Numeric
  /** 1 online, 2 in person */
  type?: Numeric
  title?: string
  class_id?: Numeric
  /** The chosen classes' ids, joined by commas. */
  c_class_id?: Numeric
  /** In fen. */
  price?: Numeric
  /** The `value` of a duration. */
  hover_type?: Numeric
  /** 1 at once, 2 by appointment */
  advisory_type?: Numeric
  thumb?: string
  store_id?: Numeric
  description?: string
  mobile?: string
  address?: string
  time_range?: string
}

export type OwnService = ServiceFields & RecordedDiscount & { hover_txt?: string }

export const ownService = main<{ id: Numeric }, { response_data: OwnService }>('/Subscribe/subscribe_info')
export const serviceChoices = main<void, { list: DiscountMode[]; num: { value: Numeric; text: string }[] }>(
  '/Subscribe/ActivityType',
)
/** `intdata.code` 1: points were earned, and its `title` says so. */
export const publishService = main<ServiceFields, { intdata: { code: Numeric; title?: string } }>('/Subscribe/add_subscribe', {
  once: 'untilHeard',
})

export interface PackageFields extends SentDiscount {
  id?: Numeric
  title?: string
  /** In fen. */
  price?: Numeric
  class_id?: Numeric
  class_name?: string
  /** The length of all its consultations, each of an hour. */
  ready_second?: Numeric
  /** The number of consultations, in words. */
  ready_ci?: string
  info?: string
  hover_type?: Numeric
}

export const packageChoices = main<void, { list: DiscountMode[] }>('/Package/ActivityType')
export const publishPackage = main<PackageFields, { integral: Numeric }>('/Package/package_add', { once: 'untilHeard' })

export interface ReadingFields {
  id?: Numeric
  title?: string
  /** The price of a minute: sent in CNY, recorded in fen. */
  price?: Numeric
  class_id?: Numeric
  class_name?: string
  ready_second?: Numeric
}

export const publishReading = main<ReadingFields, { integral: Numeric }>('/Tarot/addDisabuse', { once: 'untilHeard' })

/** Each label is a paid place for one class of a service; `time` tells its term. */
export const ownLabels = main<void, { data: { title?: string; time?: string }[] }>('/Label/getLabelList')
export const labelProduct = main<void, { data: { title: string; price: Numeric; iscoupons?: Numeric } }>('/Label/getLabelInfo')
export const orderLabels = main<
  { month?: number; nums?: number; coupons_id: Numeric },
  { order: { pay_sn: string; pay_price: Numeric } }
>('/Label/createAnLabelOrder')

export interface ReleaseFields extends ServiceFields {
  project_type?: string
  a_province_id?: Numeric
  a_city_id?: Numeric
  a_area_id?: Numeric
}

/** The older form's way to publish. */
export const releaseService = rest<ReleaseFields>('/subscribe/subscribe/add_subscribe', { once: 'untilHeard' })
/** The codes with which `releaseService` refuses because a deposit is missing. */
export const DepositRefusal = { online: 113017, inPerson: 113014 } as const
