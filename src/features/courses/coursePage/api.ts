import { main, type Numeric, rest } from '@/core/endpoints'
import type { RecordedDiscount } from '@/features/counselling/publishing/discount'
import type { CourseListItem } from '@/features/courses/cards/api'
import type { CourseOnSale } from '@/features/courses/purchase/api'

/** Prices are in fen, times in Unix seconds. */
export interface CourseDetail extends CourseOnSale, Omit<RecordedDiscount, 'is_coupon'> {
  id: Numeric
  project_type?: Numeric
  /** The introduction, as plain text, and the pictures above it. */
  content?: string
  info_thumb?: string[]
  cover_thumb?: string
  /** The trailer and its poster. */
  pilot_radio?: string
  pilot_thumb?: string
  /** The teacher; `is_live` is the address of a badge. */
  member?: { name?: string; head_img?: string; is_live?: string }
  /** 1: in the cart, and among the favourites. */
  is_cat?: Numeric
  is_coll?: Numeric
  /** For a course that the member owns. 1 offers its exam, or the next stage of a practical course; 2 offers its rights. */
  is_events?: Numeric
  advance_price?: Numeric
  /** The end of a time-limited offer. */
  endtime?: Numeric
  /** The number of lessons. */
  project_time?: Numeric
  /** The address of a document to download. */
  materials?: string
  /** 1: it can be earned by inviting. */
  open_detail_invite?: Numeric
  /** For its teacher's form: the category, the document's name, and 1 where only insiders may buy it. */
  project_tag_id?: Numeric
  tag_name?: string
  materialsname?: string
  is_inside_buy?: Numeric
  is_bargain?: Numeric
}

/** `type` 2: through a shared link. `istype` names the list of offers that led here. */
export const courseDetail = main<
  { project_id?: Numeric; type?: number; istype?: Numeric; tuiguang?: Numeric },
  { response_data: CourseDetail }
>('/project/project_info')

export const recommendedCourses = rest<
  { project_id?: Numeric; project_type?: Numeric },
  { response_data: { lists: CourseListItem[] } }
>('/project/project/project_recommend')

/** Code 2: the member has joined it before. */
export const BargainCode = { joined: 2 } as const
export const joinBargain = main<{ project_id: Numeric }>('/ProjectNew/bargain', { once: 'untilHeard' })
