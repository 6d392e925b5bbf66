/** Offline courses: their lists and pages, and every way into a seat. */
import { inCny } from '@/core/money'
import { formatTime, initDate } from '@/core/time'
import { myOfflineCourses, type OfflineCourse as ClassCard } from '@/features/courses/cards/api'
import * as api from '@/features/courses/enrolment/api'
import type { SignUpRow } from '@/features/courses/records/rows'
import { Kind } from '@/features/money/coupons/kinds'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, reachedAt, Refusal, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { flyer, icon, signboard } from '@server/samples/addresses'
import { goneFor, isShown } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { courseById } from '@server/world/courses/courses'
import {
  classesToCome,
  type Enrolment,
  enrolment,
  enrolmentOf,
  enrolmentsOf,
  ENROLLING,
  feeToMove,
  isEnrolled,
  isFull,
  mayCancel,
  mayRebook,
  movableSeat,
  placesFor,
  rightOf,
  seatIn,
  type Seat,
  seatsOf,
  whyNotEnrol,
} from '@server/world/courses/enrolments'
import {
  coursesOnSale,
  endOf,
  hasBegun,
  isOffered,
  type OfflineCourse,
  offlineCourseById,
  offlineCourses,
  progressOf,
  wasHeld,
} from '@server/world/courses/offlineCourses'
import { regionsIn } from '@server/world/kit/regions'
import { mentions } from '@server/world/keywords'
import { couponOf, withCoupon } from '@server/world/money/coupons'
import { createOrder, settleWithoutMoney } from '@server/world/orders/orders'
import { DAY } from '@server/world/state'
import { NO_COURSE } from './courses'

const COURSE = '/pages/min/Organizer/item'
examples({
  '/pages/GroundCourse/GroundCourse': { visitors: true },
  '/pages/GroundCourse/seach/seach': { visitors: true },
  '/pages/min/Organizer/index/index': { query: { type: 1 }, visitors: true },
  [COURSE]: { query: { id: 302, from_member_id: 2 }, visitors: true },
})

const SCHEDULED = 1
const PROJECT = 2
/** The quota with which members may enrol themselves and others. */
const FOR_ANYONE = 7
/** The list type that asks for projects, which have no place and no date. */
const PROJECTS_ONLY = '7'

/** The class to which somebody moves decides the fee: before it is chosen, only the highest can be named. */
const highestFee = () => Math.max(...offlineCourses().map(({ changeFee }) => changeFee))
/** The rules for moving from this course to another. */
const rebookingNote = ({ cancelled }: OfflineCourse) =>
  cancelled
    ? '原课程已取消，可以免费改签到同价或更低价格的课程，差价不退，改签后不支持退课。'
    : `改签后，原课程的席位会让给其他学员。可改签到同价或更低价格的课程，差价不退，每次改签收取手续费，最高 ${inCny(highestFee())}，改签后不支持退课。`

/** What every list and the page say of a course. */
function courseRow(course: OfflineCourse, viewer?: Member): api.OfflineCourseRow {
  const { id, kind, title, picture, price, formerPrice, starts, address, takesStudents, special } = course
  const places = placesFor(viewer, course).map(place => ({ label: `${place.title}（剩${place.left}个）`, value: place.id }))
  return {
    id,
    pid: id,
    title,
    thumb: picture,
    ybjz: 2,
    price,
    price_old: formerPrice,
    tt: kind === 'project' ? PROJECT : SCHEDULED,
    ...(kind !== 'project' && { start_time: formatTime(starts), quarni_time: formatTime(starts, 'HH:MM') }),
    quarni_address: address,
    is_belv: Number(takesStudents || kind === 'project'),
    quato_id: takesStudents ? FOR_ANYONE : 0,
    is_quota_id: special ?? 0,
    pstatus: course.cancelled ? 2 : 1,
    is_me: Number(isEnrolled(viewer, course)),
    is_full: Number(isFull(course)),
    is_minge: Number(places.length > 0),
    quato_info: places,
    iscoupons: Number(price > 0),
    is_coupon: 0,
  }
}

const listed = (courses: OfflineCourse[], fields: Sent<api.OfflineCourseListQuery>, viewer?: Member) => {
  const province = Number(fields.quarni_province)
  const found = courses.filter(
    course =>
      mentions(fields.keywords, course.title, course.organiser, memberById(course.teacherId)!.nickname) &&
      (!province || course.provinceId === province),
  )
  const { count, data } = paged(found, fields)
  return { count, data: data.map(course => courseRow(course, viewer)) }
}

answer(api.offlineCourseList, (fields, viewer) => {
  const left = offlineCourseById(fields.change_id)
  const category = Number(fields.class_t)
  const projects = () =>
    coursesOnSale().filter(({ kind, categoryId }) => kind === 'project' && (!category || categoryId === category))
  return listed(
    left
      ? coursesOnSale().filter(course => isOpenTo(left, course) && !isFull(course))
      : fields.type === PROJECTS_ONLY
        ? projects()
        : coursesOnSale(),
    fields as Sent<api.OfflineCourseListQuery>,
    viewer,
  )
})
/** To rebook, only what costs no more than the course that is left. */
const isOpenTo = (left: OfflineCourse, course: OfflineCourse) =>
  course !== left && course.kind === 'class' && course.price <= left.price

/** Classes that can be attended once more. Those under way are included, as the student knows their beginning. */
const retraining = () =>
  offlineCourses().filter(course => course.kind === 'class' && course.takesStudents && !course.special && isOffered(course))
forMembers(api.retrainCourses, (fields, member) =>
  rightOf(member, fields.rid)
    ? listed(
        retraining().filter(course => !whyNotEnrol(course, member)),
        fields as Sent<api.OfflineCourseListQuery>,
        member,
      )
    : refuse('该复训权益已使用或不存在'),
)

forMembers(api.sponsoredCourses, (fields, member) =>
  listed(
    offlineCourses().filter(course => course.sponsorId === member.id),
    fields as Sent<api.OfflineCourseListQuery>,
    member,
  ),
)

answer(api.courseProvinces, () => {
  const taught = new Set(offlineCourses().map(course => course.provinceId))
  return { response_data: { lists: regionsIn(0).filter(({ id }) => taught.has(id)) } }
})

function referrerOf(seat: Enrolment | undefined): api.Referrer {
  const referrer = memberById(seat?.detail.referrer)
  if (!referrer || !isShown(referrer.id)) return {}
  const { id, nickname, mobile, head_img, xcx_qrcode } = referrer
  return { id, name: nickname, mobile, head_img, xcx_qrcode }
}

/** The enrolment that is to be moved: found by its number, or as the member's seat in the old course. */
const enrolmentToLeave = (member: Member, { order_id, old_project_id }: { order_id: string; old_project_id?: string }) =>
  Number(order_id) ? enrolmentOf(member, order_id) : movableSeat(member, offlineCourseById(old_project_id))

// Who isn't enrolled gets no phone number and no way in.
answer(api.offlineCourseDetail, ({ id, ...left }, viewer) => {
  const course = offlineCourseById(id)
  const seat = course && seatIn(course, viewer)
  if (!course || !(seat || isOffered(course))) return goneFor(viewer, NO_COURSE, course?.sponsorId, course?.teacherId)
  const [sponsor, teacher] = [memberById(course.sponsorId)!, memberById(course.teacherId)!]
  const { start_time, quarni_time, ...row } = courseRow(course, viewer)
  return {
    quarni_id: sponsor.id,
    data: {
      ...row,
      ...(start_time && { start_time: `${start_time} ${quarni_time}` }),
      end_time: formatTime(endOf(course), 'YYYY-MM-DD HH:MM'),
      status: Number(!!viewer && !!movableSeat(viewer, course)),
      rebook: 0,
      change_txt: rebookingNote(course),
      change_price: feeToMove(viewer && enrolmentToLeave(viewer, left), course),
      old_num: course.seats,
      tui: Number(course.price > 0 && course.kind !== 'project'),
      lhead_img: teacher.head_img,
      lname: teacher.nickname,
      jindunow: progressOf(course),
      address: course.address,
      quarni_info: course.introduction,
      head_img: sponsor.head_img,
      name: course.organiser,
      is_order: 1,
      ...(seat && {
        mobile: sponsor.mobile,
        tjrinfo: referrerOf(viewer && enrolmentsOf(viewer).find(one => one.detail.course === course)),
        ...(!course.cancelled && {
          // Whoever stands at the door scans it, and reads whose seat it is.
          erurl: `${reachedAt.origin}/index.html#${routeText('/pages/min/Organizer/student', { id: course.id, guest: seat.id })}`,
          img1: flyer(course.id, '入场凭证', '到场时请出示'),
        }),
      }),
    },
  }
})

answer(api.refundNotes, ({ is_quota_id }) => {
  const cancelling = [
    '1. 开课前可以取消，款项原路退回。',
    '2. 取消后，随课赠送的课程会收回。',
    '3. 课程由主办方取消的，全额退款。',
  ]
  const rebooking = [
    '4. 开课前可以改签到同价或更低价格的课程，差价不退。',
    `5. 每次改签收取手续费，最高 ${inCny(highestFee())}；使用改签券，或原课程已被主办方取消时免收。`,
    '6. 改签后的课程不支持取消。',
  ]
  return { data: is_quota_id ? [...cancelling, ...rebooking] : cancelling }
})

const DONE = '恭喜你，报课成功！'

function studentIn({ zixun_222, name2, mobile2 }: Sent<api.EnrolmentRequest>) {
  if (zixun_222 !== '2') return
  const student = { name: name2.trim(), mobile: mobile2 }
  return student.name && /^\d{11}$/.test(mobile2) ? student : refuse('请填写正确的学员姓名和手机号')
}

/** The order for a seat, with the price that holds. What costs nothing is settled at once. */
function enrolIn(course: OfflineCourse | undefined, fields: Sent<api.EnrolmentRequest>, buyer: Member) {
  if (!course) return NO_COURSE
  const student = studentIn(fields)
  if (student instanceof Refusal) return student
  const [place] = fields.minge_222 === '1' ? placesFor(buyer, course) : []
  const obstacle = fields.minge_222 === '1' && !place ? '暂无可用名额' : whyNotEnrol(course, buyer, student)
  if (obstacle) return refuse(obstacle)

  const due = { kind: Kind.course, isClass: true, fen: course.price }
  const priced = place ? { fen: 0, coupon: undefined } : withCoupon(buyer, fields.voucher_id, due)
  if (priced instanceof Refusal) return priced
  const { fen, coupon } = priced
  const referrer = memberById(fields.from_id)?.id
  const detail: Seat = {
    course,
    student,
    placeId: place?.id,
    couponId: coupon?.id,
    referrer: referrer === buyer.id ? 0 : referrer,
  }
  const order = createOrder(enrolment, buyer, { title: ENROLLING, fen, listFen: course.price, detail })
  return fen ? { orderno: order.sn, quarni_price: fen } : (settleWithoutMoney(order) ?? { code: 3, msg: DONE })
}

const sold = (id: unknown, project: boolean) => {
  const course = offlineCourseById(id)
  return course && (course.kind === 'project') === project ? course : undefined
}
forMembers(api.enrolInClass, (fields, buyer) => enrolIn(sold(fields.id, false), fields, buyer))
forMembers(api.buyProject, (fields, buyer) => enrolIn(sold(fields.id, true), fields, buyer))

forMembers(api.retrain, ({ pid, rid }, member) => {
  const [course, right] = [offlineCourseById(pid), rightOf(member, rid)]
  if (!course || !retraining().includes(course)) return refuse('该课程不支持复训')
  if (!right) return refuse('该复训权益已使用或不存在')
  const detail = { course, rightId: right.id }
  const order = createOrder(enrolment, member, { title: ENROLLING, fen: 0, listFen: course.price, detail })
  return settleWithoutMoney(order) ?? { msg: DONE }
})

forMembers(api.rebook, ({ project_id, coupons_id, order_id, old_project_id }, member) => {
  const course = offlineCourseById(project_id)
  const left = enrolmentToLeave(member, { order_id, old_project_id })
  if (!left || !mayRebook(left)) return refuse('该报课不可改签')
  if (!course || !isOpenTo(left.detail.course, course)) return refuse('只能改签到同价或更低价格的课程')
  const { student } = left.detail
  const obstacle = whyNotEnrol(course, member, student)
  if (obstacle) return refuse(obstacle)
  const coupon = Number(coupons_id) ? couponOf(member, coupons_id) : undefined
  if (Number(coupons_id) && coupon?.definition.kind !== Kind.rebooking) return refuse('该优惠券不可用')

  const fee = feeToMove(left, course)
  const fen = coupon ? 0 : fee
  const detail: Seat = { course, student, movedFrom: left.id, couponId: fee ? coupon?.id : undefined }
  const order = createOrder(enrolment, member, { title: '线下课程改签', fen, listFen: fee, detail })
  return fen
    ? { sn: order.sn, price: fen, quarni_price: fen }
    : (settleWithoutMoney(order) ?? { code: 2, msg: '恭喜你，改签成功！' })
})

/** The status in a list: 0 for a seat that was exchanged for another, so that the page doesn't ask for a rating. */
const stateOf = ({ status, detail }: Enrolment) => {
  if (status === 'refunded') return 9
  if (detail.moved) return 0
  return wasHeld(detail.course) ? 2 : 1
}

/** Calendar days, but at least 1 until the course begins: 0 would read as under way. */
const daysLeft = (course: OfflineCourse) =>
  hasBegun(course) ? 0 : Math.max(1, Math.floor((course.starts - initDate() / 1000) / DAY))

function classCard(course: OfflineCourse): ClassCard {
  const { id, title, address, organiser, teacherId, giftCourseId, picture } = course
  return {
    pid: id,
    thumb: picture,
    tx: {
      thumb: signboard(id, title),
      icon1: icon('time-fill'),
      icon2: icon('location-fill'),
      icon3: icon('user-3-fill'),
      icon4: icon('gift-fill'),
      day: daysLeft(course),
      color: '#FF770F',
    },
    quarni_address: address,
    name: organiser,
    lname: memberById(teacherId)?.nickname,
    gift: { id: giftCourseId, txt: '随课赠送：', name: courseById(giftCourseId)?.title ?? '' },
  }
}

/** The value of `rebook` for a seat that hasn't been moved, and can't be. */
const NEITHER = 2

/** What the seat has cost. A rebooking pays only its fee, and the seat keeps its price. */
const costOf = ({ fen, detail: { course, movedFrom } }: Enrolment) =>
  movedFrom || fen === course.price ? {} : { price: fen, price_old: course.price }

/** Only who has paid for a seat can give it back. */
export const enrolmentRow = (one: Enrolment, viewer: Member): SignUpRow => ({
  ...courseRow(one.detail.course),
  ...costOf(one),
  id: one.id,
  order_id: one.id,
  type: 1,
  created_time: formatTime(one.paidAt, 'YYYY-MM-DD HH:MM'),
  status: stateOf(one),
  rebook: one.detail.moved ? 1 : one.member === viewer.id && mayRebook(one) ? 0 : NEITHER,
  // Who has moved isn't concerned by what becomes of the course.
  ...(one.detail.moved && { pstatus: 1 }),
  name2: one.detail.student?.name,
  tui: Number(one.member === viewer.id && mayCancel(one)),
  change_txt: rebookingNote(one.detail.course),
  order_status: one.status === 'refunded' ? 3 : 2,
})

forMembers(myOfflineCourses, (fields, member) => {
  const own = fields.status === '1' ? classesToCome(member) : seatsOf(member).filter(one => one.detail.course.kind !== 'project')
  const { count, data } = paged(own, fields)
  return {
    count,
    data: data.map(one => ({ ...classCard(one.detail.course), ...enrolmentRow(one, member), pid: one.detail.course.id })),
  }
})
