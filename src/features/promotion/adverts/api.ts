import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { ChoosableCourse } from '@/features/kit/notices/CourseChooser.vue'

export const AdvertState = { running: 3, waiting: 2, draft: 4, ended: 5 } as const
/** The values of `type`: charged by time, by exposures or by clicks. */
export const Charged = { time: 1, exposures: 2, clicks: 3 } as const
/** The `area` whose adverts have no picture, and are bought by the piece where others count days. */
export const PIECES = 3

export interface AdvertForm {
  info: string
  project_id: Numeric
  /** In fen: as last quoted, later what was paid. */
  price: Numeric
  type: Numeric
  area: Numeric
  img: string
  num: Numeric
  traff_num?: ''
  pay_password?: ''
  /** The name of the kind. */
  typeLabel?: string
}

export interface AdvertOrderRow extends AdvertForm {
  id: Numeric
  /** 9: isn't shown. */
  status?: Numeric
  pay_time?: string
  order_status: Numeric
  /** 1 showing, 2 paused. */
  is_shelves?: Numeric
  area_title?: string
  unit?: string
  exposure?: Numeric
  hits?: Numeric
  sales?: Numeric
  /** If charged by time, when it ends in Unix seconds; else how many exposures or clicks are left. */
  over?: Numeric
  /** Why it failed its review. */
  rejection?: string
}

export interface AdvertKind {
  title: string
  type: Numeric
  placeholder?: string
}

export const advertKinds = main<{ area: Numeric }, { list: AdvertKind[] }>('/ProjectPromotion/typeList')
export const advertPrice = main<{ area: Numeric; type: Numeric; num: Numeric }, { price: Numeric }>('/ProjectPromotion/getPrice')
export const advertisableCourses = main<void, { list: ChoosableCourse[] }>('/ProjectPromotion/getProjectList')
export const buyAdvert = main<AdvertForm, { sn: string; price: Numeric }>('/ProjectPromotion/buy')
export const ADVERT_PAY = '/ProjectPromotion/pay'
/** `once`: a repeat would hear that it is under review already. */
export const editAdvert = main<AdvertOrderRow>('/ProjectPromotion/edit', { once: 'untilHeard' })

export const myAdverts = main<PageFields & { status: number }, { list: AdvertOrderRow[]; count: Numeric }>(
  '/ProjectPromotion/myList',
)
/** `is_shelves`: 1 shows it again, 2 pauses it. */
export const showAdvert = main<{ is_shelves: 1 | 2; id: Numeric }>('/ProjectPromotion/setShelves')
export const withdrawAdvert = main<{ id: Numeric }>('/ProjectPromotion/revoke')
