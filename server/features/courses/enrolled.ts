/** What a member has signed up for and studied, and how they rate it. */
import { inCny } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/courses/enrolled/api'
import type { DetailLine, SalonRow, SignUpRow } from '@/features/courses/records/rows'
import type { Route } from '@/platform/pageTable'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { icon } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { courseById } from '@server/world/courses/courses'
import { cancel, enrolmentOf, enrolmentsOf, mayCancel, rightOf, seatsOf } from '@server/world/courses/enrolments'
import { hasBegun, wasHeld } from '@server/world/courses/offlineCourses'
import { scheduleOf, studiesOf } from '@server/world/courses/studies'
import { cities } from '@server/world/kit/regions'
import { momentText } from '@server/world/orders/rows'
import { type Order, paidOrdersOf, seedOrders } from '@server/world/orders/orders'
import { type LiveTicket, liveTicket } from '@server/world/orders/seats'
import { liveProducts, roomOf } from '@server/world/live/lives'
import { anchorOf, kindOf, type PastShow, recordingsBoughtBy } from '@server/world/live/recordings'
import { SEEDS_FROM } from '@server/world/state'
import { enrolmentRow } from './enrolment'

const RETRAINING = SEEDS_FROM.courses + 95
seedOrders(() => {
  const live = liveProducts().find(product => product.retrains)!
  return [
    {
      id: RETRAINING,
      kind: liveTicket,
      member: 1,
      title: '购买直播课',
      fen: live.price,
      status: 'paid',
      days: 48,
      detail: { live, anchorId: live.anchorId },
    },
  ]
})

const RATED = SEEDS_FROM.courses + 107
examples({
  '/pages/GroundCourse/wo-k': {},
  '/pages/min/wo-ke/wo-ke': {},
  '/pages/min/Organizer/order_m/order_m': {},
  '/pages/min/Organizer/order_m/order_m2': {},
  '/pages/min/Organizer/order_m/o_item': { query: { id: RATED, type: 1 } },
})

const entry = (name: string, picture: string, route: Route, query?: object) => ({
  name,
  icon: icon(picture),
  url: routeText(route, query),
})
forMembers(api.myCoursesMenu, () => ({
  list: [
    entry('线下课程', 'location', '/pages/min/Organizer/order_m/order_m'),
    entry('网络直播课程', 'live', '/pages/min/Organizer/order_m/order_m', { istype: 5 }),
    entry('录播课程', 'book-2', '/pages/min/Organizer/order_m/order_m2', { istype: 2 }),
    entry('沙龙课程', 'sofa', '/pages/min/Organizer/order_m/order_m2'),
    entry('视频示范课', 'video', '/pages/min/audio/index'),
  ],
}))
forMembers(api.mayWatchDemonstrations, (_, { verify_types }) =>
  verify_types.length ? {} : refuse('视频示范课仅对通过认证的咨询师开放'),
)

forMembers(api.boughtProjects, (_, member) => ({
  list: enrolmentsOf(member)
    .filter(one => one.detail.course.kind === 'project')
    .map(one => ({ ...enrolmentRow(one, member), sn: one.sn })),
}))

forMembers(api.cancelEnrolment, ({ order_id }, member) => {
  const one = enrolmentOf(member, order_id)
  if (!one || !mayCancel(one)) return refuse('该报课已不能取消')
  cancel(one)
})

function boughtRow({ id, sn, fen, paidAt }: Order, title: string, anchorId: number, more: DetailLine[] = []): SignUpRow {
  const txt = [
    { name: '订单编号', value: sn },
    { name: '课程名称', value: title },
    { name: '讲师', value: memberById(anchorId)!.nickname },
    { name: '支付金额', value: inCny(fen) },
    { name: '支付时间', value: momentText(paidAt) },
  ]
  return { id, title, pay_time: momentText(paidAt), total_price: fen, rid: id, order_status: 2, txt: [...txt, ...more] }
}

function ticketRow(order: Order<LiveTicket>, member: Member): SignUpRow {
  const { live, anchorId } = order.detail
  const right = rightOf(member, order.id)
  const retraining = 'retrains' in live ? (right ? '可免费参加一次' : '已使用') : '不含'
  return {
    ...boughtRow(order, live.title, anchorId, [{ name: '线下复训', value: retraining }]),
    live_id: live.id,
    thumb: 'thumb' in live ? live.thumb : (live.cover ?? roomOf(anchorId)?.cover),
    id_buy: Number(!!right),
    tyep: 'thumb' in live ? 1 : 2,
  }
}

function recordingRow(order: Order<PastShow>): SignUpRow {
  const { detail: show } = order
  const anchorId = anchorOf(show)
  return {
    ...boughtRow(order, show.title, anchorId),
    live_id: show.recording.id,
    thumb: roomOf(anchorId)?.cover,
    type: kindOf(show),
    tyep: 3,
    roomtype: show.roomtype,
  }
}

forMembers(api.boughtLiveCourses, (fields, member) => {
  const tickets = paidOrdersOf(liveTicket).filter(order => order.member === member.id && !order.detail.pass)
  const bought = [
    ...tickets.map(order => ({ order, row: ticketRow(order, member) })),
    ...recordingsBoughtBy(member).map(order => ({ order, row: recordingRow(order) })),
  ]
  const rows = bought.sort((a, b) => b.order.paidAt! - a.order.paidAt!).map(({ row }) => row)
  return paged(rows, fields)
})

forMembers(api.mySalons, (fields, member) => {
  const own = enrolmentsOf(member).filter(({ status, detail }) => detail.course.salon && status === 'paid' && !detail.moved)
  const { count, data } = paged(own, fields)
  return {
    response_data: {
      count,
      list: data.map(({ paidAt, detail: { course } }): SalonRow => {
        const { latitude, longitude } = cities.find(({ name }) => course.address.startsWith(name)) ?? {}
        return {
          title: course.title,
          thumb: [course.picture],
          lecturer: memberById(course.teacherId)!.nickname,
          status: course.cancelled ? 3 : hasBegun(course) ? 2 : 1,
          start_time: momentText(course.starts),
          address: course.address,
          created_time: formatTime(paidAt),
          latitude,
          longitude,
        }
      }),
    },
  }
})

forMembers(api.myRecordedCourses, (fields, member) => {
  const { count, data } = paged(studiesOf(member.id), fields)
  const list = data.map(study => {
    const course = courseById(study.course)!
    const schedule = scheduleOf(member.id, course)
    return {
      id: course.id,
      cover_thumb: course.picture,
      title: course.title,
      name: memberById(course.teacherId)!.nickname,
      status: schedule === 100 ? 3 : schedule ? 2 : 1,
      look: `已学${schedule}%`,
      endtime: 0,
    }
  })
  return { response_data: { count, list } }
})

const NO_ENROLMENT = refuse('报课记录不存在')
const seatOf = (member: Member, id: unknown) => seatsOf(member).find(one => same(one.id, id))

forMembers(api.ratingOf, ({ id }, member) => {
  const one = seatOf(member, id)
  if (!one) return NO_ENROLMENT
  const { rating } = one.detail
  const [zbf_score = 0, js_score = 0, zj_score = 0] = rating?.stars ?? []
  const data = { zbf_score, js_score, zj_score, is_have: Number(!!rating?.anonymous), comment: rating?.comments ?? [] }
  return { code: rating ? 1 : 0, data }
})

forMembers(api.rate, ({ id, zbf_score, js_score, zj_score, comment, is_have }, member) => {
  const one = seatOf(member, id)
  if (one?.status !== 'paid') return NO_ENROLMENT
  if (one.detail.moved) return refuse('该报课已改签，请评价改签后的课程')
  if (!wasHeld(one.detail.course)) return refuse('课程结束后才能评价')
  const said = comment.trim()
  const { rating } = one.detail
  if (rating && !said) return refuse('请输入内容')
  const stars = [zbf_score, js_score, zj_score].map(Number)
  if (!rating && stars.some(count => !(Number.isInteger(count) && count >= 1 && count <= 5))) return refuse('请完成星级评价')
  const [sponsor = 0, lecturer = 0, assistant = 0] = stars
  one.detail.rating = rating ?? { stars: [sponsor, lecturer, assistant], anonymous: false, comments: [] }
  one.detail.rating.anonymous = is_have === '1'
  if (said) one.detail.rating.comments.push(said)
})
