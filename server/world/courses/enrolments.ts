/** Who has a seat in which offline course. Each enrolment is an order, also where no money was due. */
import { PayType } from '@/features/money/payment/payTypes'
import { PromotedKind } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { type Member, memberById, memberByMobile } from '../account/members'
import type { OnOrder } from '../money/coupons'
import {
  everPaidOrdersOf,
  type Order,
  type OrderKind,
  orders,
  paidOrdersOf,
  type Party,
  refund,
  seedOrders,
} from '../orders/orders'
import { liveTicket } from '../orders/seats'
import { SEEDS_FROM, state } from '../state'
import { courseById } from './courses'
import { hasBegun, hasEnded, type OfflineCourse, offlineCourseById, SampleClass } from './offlineCourses'
import { grantCourse, withdrawCourse } from './studies'

export const ENROLLING = '线下课程报名'

export interface Rating {
  /** The sponsor's, the lecturer's and the assistant's stars. */
  stars: [sponsor: number, lecturer: number, assistant: number]
  anonymous: boolean
  /** The oldest first. */
  comments: string[]
}

export interface Seat extends OnOrder {
  course: OfflineCourse
  /** Whom the buyer has enrolled in their own place. */
  student?: { name: string; mobile: string }
  /** The member through whose link the buyer came. */
  referrer?: number
  /** The place or the retrain right that pays for it. */
  placeId?: number
  rightId?: number
  /** The enrolment that this one replaces; and whether another one has replaced this. */
  movedFrom?: number
  moved?: boolean
  rating?: Rating
}
export type Enrolment = Order<Seat>

/** Seats in a sponsor's courses, and in camps, that a member may give away or take without paying. */
export const places = state(() => [
  {
    id: SEEDS_FROM.courses + 80,
    owner: 3,
    title: '初阶名额',
    courses: [SampleClass.forStudents, SampleClass.affordable],
    left: 2,
  },
  { id: SEEDS_FROM.courses + 81, owner: 3, title: '项目名额', courses: [SampleClass.project], left: 1 },
  { id: SEEDS_FROM.courses + 82, owner: 1, title: '初阶名额', courses: [SampleClass.camp], left: 1 },
])
const placeById = (id?: number) => places().find(place => place.id === id)

export const placesFor = (member: Member | undefined, { id }: OfflineCourse) =>
  places().filter(place => place.owner === member?.id && place.left > 0 && place.courses.some(one => one === id))

/** The purchases of live classes that let a member enrol once without paying. */
const rightsOf = (member: Member) =>
  paidOrdersOf(liveTicket).filter(
    order =>
      order.member === member.id &&
      'retrains' in order.detail.live &&
      order.detail.live.retrains &&
      !enrolmentsOf(member).some(({ status, detail }) => status === 'paid' && detail.rightId === order.id),
  )
export const rightOf = (member: Member, id: unknown) => rightsOf(member).find(order => same(order.id, id))

const enrolments = () => everPaidOrdersOf(enrolment)
export const enrolmentsOf = (member: Member) => enrolments().filter(one => one.member === member.id)
export const enrolmentOf = (member: Member, id: unknown) => enrolmentsOf(member).find(one => same(one.id, id))

const stands = ({ status, detail }: Enrolment) => status === 'paid' && !detail.moved
/** Those who come. */
export const enrolledIn = (course: OfflineCourse) => enrolments().filter(one => one.detail.course === course && stands(one))

/** Whoever comes: the buyer, or whom they have enrolled, and who may be no member yet. */
export const attendeeOf = ({ member, detail: { student } }: Enrolment) =>
  student ? memberByMobile(student.mobile) : memberById(member)
export const mobileOf = (one: Enrolment) => one.detail.student?.mobile ?? memberById(one.member)!.mobile
/** All that the member has bought, and what others have got them, as long as it stands. */
export const seatsOf = (member: Member) =>
  enrolments().filter(one => one.member === member.id || (stands(one) && attendeeOf(one) === member))
/** Also when somebody else has got them their seat. */
export const seatIn = (course: OfflineCourse, member: Member | undefined) =>
  member && enrolledIn(course).find(one => attendeeOf(one) === member)
export const isEnrolled = (member: Member | undefined, course: OfflineCourse) => !!seatIn(course, member)
export const isFull = (course: OfflineCourse) => course.seats > 0 && enrolledIn(course).length >= course.seats

/** Those that the member attends, whoever has got them their seat: the next one first. */
export const classesToCome = (member: Member) =>
  enrolments()
    .filter(one => stands(one) && attendeeOf(one) === member)
    .filter(({ detail: { course } }) => course.kind !== 'project' && !course.cancelled && !hasEnded(course))
    .sort((a, b) => a.detail.course.starts - b.detail.course.starts)

const mayLeave = (one: Enrolment) => stands(one) && one.detail.course.kind !== 'project' && !hasBegun(one.detail.course)
/** Only classes can be exchanged, and only for other classes. */
export const mayRebook = (one: Enrolment) => mayLeave(one) && one.detail.course.kind === 'class'
/** The member's own seat in it, if it can be moved. */
export const movableSeat = (member: Member, course: OfflineCourse | undefined) =>
  enrolmentsOf(member).find(one => one.detail.course === course && attendeeOf(one) === member && mayRebook(one))
/**
 * Whether the seat can be given back for whatever has paid for it: money, a coupon, a place or a right. It can until the course
 * begins, except for a seat that was moved there, and at any time once the sponsor has called the course off.
 */
export const mayCancel = (one: Enrolment) => {
  const { course, movedFrom } = one.detail
  return stands(one) && (course.price > 0 || !!movedFrom) && (course.cancelled || (!movedFrom && mayLeave(one)))
}

/** Refunds a seat, and those from which it was moved. */
export function cancel(one: Enrolment) {
  refund(one)
  const left = enrolmentOf(memberById(one.member)!, one.detail.movedFrom)
  if (left) cancel(left)
}

export function whyNotEnrol(course: OfflineCourse, buyer: Member, student?: Seat['student']) {
  if (course.cancelled) return '该课程已取消'
  if (hasEnded(course)) return '该课程已结课'
  if (student && enrolledIn(course).some(one => mobileOf(one) === student.mobile)) return '该学员已报名该课程'
  if (!student && isEnrolled(buyer, course)) return '您已报名该课程'
  if (isFull(course)) return '该课程名额已满'
}

function obstacle({ detail }: Enrolment, buyer: Member) {
  const { course, student, placeId, rightId, movedFrom } = detail
  const left = enrolmentOf(buyer, movedFrom)
  if (movedFrom && !(left && mayRebook(left))) return '该报课不可改签'
  if (placeId && !placesFor(buyer, course).some(({ id }) => id === placeId)) return '暂无可用名额'
  if (rightId && !rightOf(buyer, rightId)) return '该复训权益已使用'
  return whyNotEnrol(course, buyer, student)
}

/** Its sponsor sees who comes; its teacher only hears of it. */
const runBy = ({ id, sponsorId, teacherId }: OfflineCourse, did: string): Party[] => [
  { member: sponsorId, page: routeText('/pages/min/Organizer/student', { id }), did },
  { member: teacherId, page: routeText('/pages/min/Organizer/item', { id }), did },
]

/** For those who run the course that somebody moves away from: after that they hear only of the money. */
const leftBehind = (party: Party): Party => ({ ...party, moneyOnly: true })

/** What a seat costs whoever moves to it. Nobody pays for leaving what was called off. */
export const feeToMove = (left: Enrolment | undefined, { changeFee }: OfflineCourse) =>
  left?.detail.course.cancelled ? 0 : changeFee

export const enrolment: OrderKind<Seat> = {
  isOwed: ({ detail: { moved, course } }) => !moved && !course.cancelled && course.kind !== 'project' && !hasEnded(course),
  isRevocable: mayCancel,
  obstacle,
  paid(order, buyer) {
    const { detail } = order
    const gift = courseById(detail.course.giftCourseId)
    const place = placeById(detail.placeId)
    if (place) place.left--
    const left = enrolmentOf(buyer, detail.movedFrom)
    if (left) left.detail.moved = true
    if (gift) grantCourse(buyer.id, gift, order.id)
  },
  refunded({ id, detail }, buyer) {
    const place = placeById(detail.placeId)
    if (place) place.left++
    withdrawCourse(buyer.id, detail.course.giftCourseId, id)
  },
  concerns({ detail }) {
    const { course, student, movedFrom } = detail
    const left = [...orders().values()].find(({ id }) => id === movedFrom) as Enrolment | undefined
    const whom = student ? `为${student.name}` : ''
    const did = `${whom}${left ? '改签到了' : '报名了'}《${course.title}》`
    return [
      ...runBy(course, did),
      ...(left ? runBy(left.detail.course, `${whom}从《${left.detail.course.title}》改签到了其他课程`).map(leftBehind) : []),
      {
        member: (student && memberByMobile(student.mobile)?.id) ?? 0,
        page: routeText('/pages/min/Organizer/item', { id: course.id }),
        did: `为您${left ? '改签到了' : '报名了'}《${course.title}》`,
      },
    ]
  },
  page: () => '/pages/min/Organizer/order_m/order_m',
  seller: ({ detail }) => detail.course.sponsorId,
  promoted: ({ detail: { referrer } }) => ({ type: PromotedKind.course, sharer: referrer }),
}

type Own = Partial<Pick<Enrolment, 'member' | 'status' | 'payType' | 'fen'>> & { seat?: Partial<Seat> }

const FIRST_ID = SEEDS_FROM.courses + 100
const RATING: Rating = { stars: [5, 4, 5], anonymous: false, comments: ['练习的时间很充足，讲师一直在旁边看着。'] }

/** The client's show every state that there is. Each with the days since its payment. */
const SEEDS: [course: number, days: number, own?: Own][] = [
  [301, 3, { payType: PayType.wechat, seat: { referrer: 2 } }],
  [SampleClass.passedOn, 6],
  [SampleClass.calledOff, 8],
  [SampleClass.project, 15],
  [SampleClass.attended, 30, { fen: 5000, seat: { movedFrom: FIRST_ID + 6 } }],
  [SampleClass.refunded, 36, { status: 'refunded' }],
  [SampleClass.left, 44, { seat: { moved: true } }],
  [SampleClass.rated, 55, { seat: { rating: RATING } }],
  [SampleClass.held, 70],
  ...[301, 302, 303, 304, SampleClass.full, SampleClass.attended].flatMap((course, index): [number, number, Own][] => [
    [course, 9 + index, { member: 2 }],
    [course, 7 + index, { member: 201 + index }],
  ]),
  ...[0, 1, 2].map((place): [number, number] => [SampleClass.salon + place, 74 + place * 6]),
]

seedOrders<Seat>(() =>
  SEEDS.map(([id, days, { seat, ...own } = {}], index) => {
    const course = offlineCourseById(id)!
    const order = {
      id: FIRST_ID + index,
      kind: enrolment,
      member: 1,
      title: ENROLLING,
      fen: course.price,
      status: 'paid',
    } as const
    return { ...order, ...own, days, detail: { course, ...seat } }
  }),
)
