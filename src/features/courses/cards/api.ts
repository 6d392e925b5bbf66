import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { SignUpRow } from '@/features/courses/records/rows'

export interface CourseListItem {
  id: Numeric
  /** In the cart, where `id` is the row's own. */
  project_id?: Numeric
  project_type?: Numeric
  type_name?: string
  title?: string
  cover_thumb?: string
  txt?: { name: string }[]
  /** Fen; for an offline course a text in CNY. */
  price?: Numeric
  sale_num?: Numeric
  browse?: Numeric
  /** The teacher. */
  head_img?: string
  name?: string
  /** Above 0: the promotion through which it is reached. */
  tuiguang?: Numeric
  is_buy?: Numeric
  /** 1: it can be put into the cart. */
  is_vip?: Numeric
  /** 1: it is in the cart. */
  is_cat?: Numeric
  /** Ticked in the cart. */
  selected?: boolean
}

export interface SpecialTopic {
  id: Numeric
  title?: string
  thumb?: string
  sale_num?: Numeric
  /** The number of its courses. */
  num?: Numeric
}

export interface Promotion {
  project_id: Numeric
  project_type?: Numeric
  member_id?: Numeric
  head_img?: string
  nickname?: string
  advert_info?: string
  /** Until the video plays. */
  advert_img?: string
  advert_video?: string
  tuiguang?: Numeric
  /** Judged as it comes: the text "0" mutes too. */
  muted?: Numeric | boolean
}

export interface OfflineCourse {
  pid: Numeric
  thumb?: string
  /** The card's decoration; `day` counts the whole days until the start. */
  tx?: { thumb?: string; icon1?: string; icon2?: string; icon3?: string; icon4?: string; day?: Numeric; color?: string }
  quarni_address?: string
  /** The organiser and the lecturer. */
  name?: string
  lname?: string
  /** An online course that comes with it; `id` 0 for none. */
  gift?: { id: Numeric; txt?: string; name?: string }
}

export type EnrolmentRecord = OfflineCourse & SignUpRow

/** `status` 1: those still to attend. */
export const myOfflineCourses = main<
  PageFields & { status?: number; keywords?: '' },
  { data: EnrolmentRecord[]; count: Numeric }
>('/BelvProject/my_course_list')

export const addToCart = main<{ project_id: Numeric }>('/ProjectCart/add')
/** `id` is the course's. */
export const removeFromCart = main<{ id?: Numeric }>('/ProjectCart/remove')

/** `price` is the sum of all entries, in fen. */
export const viewCart = main<
  Partial<PageFields & { keywords: string }>,
  { data: CourseListItem[]; count: Numeric; price: Numeric }
>('/ProjectCart/viewCart')

export interface CourseCategory {
  /** The `project_type` of its courses. */
  id: Numeric
  name: string
}

/** `tuijian` 1: the selected ones. */
export const classCourses = main<
  Partial<PageFields & { tuijian: 1; project_type: Numeric; keywords: string }>,
  { data: CourseListItem[]; count: Numeric; class: CourseCategory[] }
>('/ProjectNew/getClassProject')
