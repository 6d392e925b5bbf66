/** The three kinds of gift: one page gives them all. */
import type { Answer, Endpoint, Numeric } from '@/core/endpoints'
import * as api from './api'

export type Gift = api.GiftRow | api.GiftCoupon

export interface GiftKind {
  title: string
  /** What somebody who has yet to register will get. */
  thing: string
  toGive: Endpoint<Parameters<typeof api.coursesToGive>[0], { data: Gift[]; count: Numeric }>
  received: GiftKind['toGive']
  records: typeof api.courseGiftRecords
  give: (giving: api.Giving) => Promise<Answer<object>>
  isCoupon?: boolean
}

const COURSES: GiftKind = {
  title: '课程赠送',
  thing: '课程',
  toGive: api.coursesToGive,
  received: api.coursesReceived,
  records: api.courseGiftRecords,
  give: api.giveCourse,
}
const MEMBERSHIPS: GiftKind = {
  title: '权益赠送',
  thing: '权益',
  toGive: api.gradesToGive,
  received: api.gradesReceived,
  records: api.gradeGiftRecords,
  give: api.giveGrade,
}
const COUPONS: GiftKind = {
  title: '代金券赠送',
  thing: '优惠劵',
  toGive: api.couponsToGive,
  received: api.couponsReceived,
  records: api.couponGiftRecords,
  give: api.giveCoupon,
  isCoupon: true,
}

/** By a page's `istype` or `isfalgt`; without one it is about courses. */
export const giftKind = (number?: string) => ({ 2: MEMBERSHIPS, 3: COUPONS })[Number(number)] ?? COURSES
