import { main, type Numeric } from '@/core/endpoints'
import type { DiscountMode } from '@/features/counselling/publishing/discount'

export const courseDiscountModes = main<void, { list: DiscountMode[] }>('/Project/ActivityType')

/** `type` is the kind of course. */
export const courseTags = main<{ type: Numeric }, { response_data: { lists: { id: Numeric; tag_name: string }[] } }>(
  '/Project/project_tag_lists',
)

export const Insiders = { yes: 1, no: 2 } as const

/** What the form sends. An edit sends the whole record that it loaded, with these fields replaced. */
export interface CourseReleaseRecord {
  id?: Numeric
  project_type?: Numeric
  project_tag_id: Numeric
  title: string
  content: string
  /** Fen. */
  price: number
  cover_thumb?: string
  /** The cover again, where it was uploaded just now. */
  head_img?: string
  /** Addresses joined by commas. */
  info_thumb: string
  /** A new course's chapters as JSON text; "null" for none. */
  project_class: string
  is_inside_buy?: Numeric
  is_bargain: Numeric
  materials?: string
  materialsName?: string
  is_coupon: Numeric
  /** CNY for a price, per cent for a rate. */
  coupon_scale: Numeric
  coupon_stime?: string
  coupon_etime?: string
}

export const publishCourse = main<CourseReleaseRecord, { integral: Numeric }>('/project/add_project', { once: 'untilHeard' })

export const PayType = { paid: 1, free: 2 } as const

export interface ReleaseChapter {
  /** Empty while it exists only on the phone. */
  id?: Numeric
  title: string
  class_thumb?: string
  class_video: string
  /** Its number, as typed. */
  sort: Numeric
  /** Only the server's chapters have these. `status` is the review state. */
  project_id?: Numeric
  status?: Numeric
  pay_type?: Numeric
}

export const ownChapters = main<
  { project_id?: Numeric; page: number; num: number },
  { response_data: { list: ReleaseChapter[]; count: Numeric } }
>('/Mysend/my_project_class')

export const saveChapter = main<Omit<ReleaseChapter, 'status' | 'pay_type'>>('/Mysend/my_project_class_add', {
  once: 'untilHeard',
})
export const setPayType = main<{ id?: Numeric; pay_type: number }>('/Mysend/project_class_pay_type')
export const deleteChapter = main<{ id?: Numeric; project_id?: Numeric }>('/Mysend/my_project_class_del', { once: 'untilHeard' })
