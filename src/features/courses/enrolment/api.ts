/** Offline courses: their lists, their page, and the ways into a seat. */
import { main, type Numeric, type PageFields } from '@/core/endpoints'
import type { SignUpRow } from '@/features/courses/records/rows'
import type { Region } from '@/features/kit/regions/api'
import type { Affiliation, CheckoutItem } from '@/features/money/checkout/purchase'

/** A row in a list of offline courses. The course's id is `pid`, in a sponsor's list `id`. */
export interface OfflineCourseRow extends Omit<SignUpRow, 'type'>, Pick<CheckoutItem, 'iscoupons' | 'is_coupon'> {
  quato_id?: Numeric
  is_minge?: Numeric
  /** The places with which its viewer may pay. */
  quato_info?: Affiliation[]
}

/** 0 or empty: any. */
export interface OfflineCourseListQuery extends PageFields {
  keywords: string
  type?: Numeric
  quarni_province?: Numeric
  quarni_city?: Numeric
  /** The course that an enrolment leaves. */
  change_id?: Numeric
  class_t?: Numeric
  /** The retrain right. */
  rid?: Numeric
}

interface CourseList {
  data: OfflineCourseRow[]
  count: Numeric
}

export const offlineCourseList = main<Partial<OfflineCourseListQuery>, CourseList>('/BelvProject/get_course_list')
/** The courses in which a retrain right pays for the seat. */
export const retrainCourses = main<Partial<OfflineCourseListQuery>, CourseList>('/Jlive/retrain_list')
/** The courses that the member runs as their sponsor. */
export const sponsoredCourses = main<Partial<OfflineCourseListQuery>, CourseList>('/FloorClass/getSponsorListDataV1')

export const courseProvinces = main<{ pid: 0 }, { response_data: { lists: Region[] } }>('/BelvProject/get_area')

export interface Referrer {
  id?: Numeric
  name?: string
  mobile?: string
  head_img?: string
  /** A picture. */
  xcx_qrcode?: string
}

export interface OfflineCourseDetail extends OfflineCourseRow {
  /** The fee for moving an enrolment here. */
  change_price?: Numeric
  /** The most who can come; 0 for no limit. */
  old_num?: Numeric
  lhead_img?: string
  lname?: string
  /** 0 to come, 1 under way, 2 over */
  jindunow?: Numeric
  end_time?: string
  address?: string
  quarni_info?: string
  /** The sponsor. */
  head_img?: string
  name?: string
  mobile?: string
  tjrinfo?: Referrer
  /** 1: it asks to be shared. */
  is_order?: Numeric
  /** The text of the viewer's QR code, and the picture behind it. */
  erurl?: string
  img1?: string
}

/**
 * `type` 2: a Belvane project. `order_id` or `old_project_id` names an enrolment that is to move here, which decides the fee.
 * `quarni_id` is the member to whom the sponsor's chat leads.
 */
export const offlineCourseDetail = main<
  { id?: Numeric; order_id: Numeric; type: Numeric; old_project_id?: Numeric },
  { data: OfflineCourseDetail; quarni_id: Numeric }
>('/FloorClass/getClassInfoV1')

/** A course's rules of cancelling and rebooking; without an id, only those of cancelling. */
export const refundNotes = main<{ is_quota_id?: Numeric }, { data: string[] }>('/FloorClass/getDrawBackDataV1')

export interface EnrolmentRequest {
  id?: Numeric
  /** The coupon. */
  voucher_id?: Numeric
  /** Who has shared the course. */
  from_id?: Numeric
  /** Both 1: one of the member's places pays for it. */
  type: 0 | 1
  minge_222: 0 | 1
  /** The student, where `zixun_222` is 2. */
  mobile2?: string
  name2?: string
  zixun_222?: Numeric
}

/** The amount is in fen. */
export interface PlacedEnrolment {
  orderno: string
  quarni_price: Numeric
}

/** `code` 3: enrolled, with nothing to pay. */
export const enrolInClass = main<EnrolmentRequest, PlacedEnrolment>('/FloorClass/addOrderDataV1', { once: 'untilHeard' })
export const buyProject = main<EnrolmentRequest, PlacedEnrolment>('/BelvProject/BelvProjectOrder', { once: 'untilHeard' })

/** With the retrain right `rid`. */
export const retrain = main<{ pid: Numeric; rid: Numeric }>('/Jlive/retrain_add', { once: 'untilHeard' })

/** `code` 2: rebooked, with nothing to pay. Without an order, the enrolment in `old_project_id` is meant. */
export const rebook = main<
  { project_id: Numeric; coupons_id: Numeric; order_id: Numeric; old_project_id: Numeric },
  { sn: string; price: Numeric; quarni_price: Numeric }
>('/BelvProject/course_change', { once: 'untilHeard' })
