/** The ways into a seat differ in these values, and in nothing else. */
import { listOf } from '@/core/answers'
import type { Answer, Numeric } from '@/core/endpoints'
import { type Affiliation, type CheckoutChoice, type CheckoutItem, CheckoutKind } from '@/features/money/checkout/purchase'
import { BALANCE_ONLY } from '@/features/money/payment/hosting'
import { same } from '@/platform/basics'
import {
  buyProject,
  type EnrolmentRequest,
  enrolInClass,
  type OfflineCourseDetail,
  type OfflineCourseRow,
  type PlacedEnrolment,
  rebook,
} from './api'

export const CLASS_PAY = '/FloorClass/payClassDataV1'
export const ENROLLED = '恭喜你，报课成功！'
const FOR_STUDENT = 2

type Placed = Answer<PlacedEnrolment & { sn: string; price: Numeric }>

export interface Sale {
  kind: CheckoutKind
  item: CheckoutItem
  /** The places with which the buyer may pay. */
  places?: Affiliation[]
  /** 2: a Belvane project. */
  tt_tt?: Numeric
  order(choice: CheckoutChoice, coupon: Numeric): Promise<Placed>
  toPay?(answer: Placed): { sn: Numeric | undefined; fen: Numeric | undefined; mode?: number }
  payapi(choice: CheckoutChoice): string
  /** The reply's code for "done, nothing to pay". Without one, it is a refusal like any other. */
  settled?: number
  /** An order of 0 is done too; otherwise it goes through the payment box. */
  freeIsSettled?: boolean
  /** What is said once it is paid, and where nothing was to pay. Without words the page gives way to the enrolments. */
  paid?: string
  free?: string
}

function requestFor(id: Numeric | undefined, choice: CheckoutChoice, voucher_id: Numeric): EnrolmentRequest {
  const byPlace = Number(choice.store_id) > 0 ? 1 : 0
  const forStudent = same(choice.zixun_333, FOR_STUDENT)
  return {
    id,
    voucher_id,
    type: byPlace,
    minge_222: byPlace,
    mobile2: forStudent ? choice.tj_phone : '',
    name2: forStudent ? choice.tj_name : '',
    zixun_222: choice.zixun_333,
  }
}

/** What the enrolments of classes and camps answer where nothing is to pay. */
export const SETTLED = { settled: 3, free: ENROLLED } as const
const enrolling = { ...SETTLED, kind: CheckoutKind.enrolment, paid: ENROLLED } as const

export const fromCatalogue = (row: OfflineCourseRow): Sale => ({
  ...enrolling,
  item: row,
  places: listOf(row.quato_info),
  order: (choice, coupon) => enrolInClass(requestFor(row.pid, choice, coupon)),
  payapi: () => CLASS_PAY,
})

/** From a course's own page, which knows who has shared it. */
export const fromCourse = (course: OfflineCourseDetail, from_id: Numeric): Sale => ({
  ...fromCatalogue(course),
  order: (choice, coupon) => enrolInClass({ ...requestFor(course.id, choice, coupon), from_id }),
  freeIsSettled: true,
})

export const ofProject = (course: OfflineCourseDetail, from_id: Numeric): Sale => ({
  ...fromCourse(course, from_id),
  tt_tt: 2,
  order: (choice, coupon) => buyProject({ ...requestFor(course.id, choice, coupon), from_id }),
  payapi: choice => (Number(choice.store_id) > 0 ? '/BelvProject/BelvProjectPayMing' : '/BelvProject/BelvProjectPay'),
  paid: '恭喜你，购买成功！',
})

/** An enrolment moves to this course. */
export const ofRebooking = (course: OfflineCourseDetail, order_id: Numeric, old_project_id: Numeric): Sale => ({
  kind: CheckoutKind.rebooking,
  item: course,
  order: (_, coupons_id) => rebook({ project_id: course.id ?? 0, coupons_id, order_id, old_project_id }),
  toPay: ({ sn, price, quarni_price }) => ({ sn, fen: price, mode: same(quarni_price, 0) ? BALANCE_ONLY : undefined }),
  payapi: () => '/BelvProject/pay_change',
  settled: 2,
  paid: '恭喜你，改签成功！',
  free: '恭喜你，改签成功！',
})
