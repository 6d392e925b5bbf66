/** What members hold to give away, and to whom it has gone: courses, years of a membership, coupons. */
import { routeText } from '@/platform/routes'
import { beforeAnswering } from '../../frame'
import { type Member, memberById, memberByMobile } from '../account/members'
import { tellMember } from '../chat/notices'
import { type Course, courseById, Sample } from '../courses/courses'
import { grantCourse } from '../courses/studies'
import { type Grade, gradeById } from '../memberships/memberships'
import type { HeldCoupon } from '../money/coupons'
import { daysAgo, nextId, SEEDS_FROM, state } from '../state'

export interface GiftStock {
  id: number
  owner: number
  /** One of the two. */
  course?: Course
  grade?: Grade
  copies: number
  /** Unix seconds: the platform gave it, and it must be handed on by then. */
  expires?: number
  /** Another member has passed it on to be given away. */
  passedOn?: boolean
}

export interface Handover {
  id: number
  /** What it was taken from: a stock, or a single coupon. */
  stock?: GiftStock
  coupon?: HeldCoupon
  giver: number
  /** Nobody until somebody registers with the number. */
  receiver?: number
  mobile: string
  /** The giver has typed that number. Of somebody whom they chose by name it is none of their business. */
  typed?: boolean
  copies: number
  /** Unix seconds. */
  at: number
  /** The receiver may give them away in turn. */
  passedOn?: boolean
  /** When the receiver has activated the membership. Unix seconds. */
  claimed?: number
}

const FIRST = SEEDS_FROM.promotion + 200
/** The anchor has handed on all of it. */
export const GIVEN_STOCK = FIRST + 3
const [STUDY, GOLD] = [5, 1].map(id => gradeById(id)!)

/** The newest first. */
export const giftStocks = state((): GiftStock[] => [
  { id: FIRST, owner: 3, grade: GOLD, copies: 2 },
  { id: FIRST + 1, owner: 3, grade: STUDY, copies: 3, expires: daysAgo(-60) },
  { id: FIRST + 2, owner: 3, course: courseById(Sample.plain), copies: 5 },
  { id: GIVEN_STOCK, owner: 3, course: courseById(Sample.invited), copies: 1 },
  { id: FIRST + 4, owner: 2, grade: GOLD, copies: 1 },
  { id: FIRST + 5, owner: 2, grade: STUDY, copies: 1 },
])

/** The newest first. */
export const handovers = state((): Handover[] => {
  const seed = (id: number, stock: number, receiver: number): Handover => ({
    id,
    stock: giftStocks().find(one => one.id === FIRST + stock),
    giver: stock > 3 ? 2 : 3,
    receiver,
    mobile: memberById(receiver)!.mobile,
    typed: true,
    copies: 1,
    at: daysAgo(2 + id),
  })
  return [seed(1, 4, 4), seed(2, 5, 208), seed(3, 3, 206)]
})

const handoversOf = (stock: GiftStock) => handovers().filter(one => one.stock === stock)
export const leftOf = (stock: GiftStock) => handoversOf(stock).reduce((left, { copies }) => left - copies, stock.copies)
export const receiversOf = (stock: GiftStock) => [
  ...new Set(handoversOf(stock).map(({ receiver, mobile }) => memberById(receiver)?.nickname ?? mobile)),
]
/** A gift, or this course, waits for whoever comes with the number. */
export const awaits = (mobile: string, course?: Course) =>
  handovers().some(one => !one.receiver && one.mobile === mobile && (!course || one.stock?.course === course))
export const isExpired = ({ expires }: GiftStock) => !!expires && expires <= daysAgo(0)

/** Gifts of memberships that wait to be activated. */
export const waitingGrades = (receiver: number) =>
  handovers().flatMap(one => {
    const grade = one.stock?.grade
    return grade && one.receiver === receiver && !one.passedOn && !one.claimed ? [{ ...one, grade, handover: one }] : []
  })

/** For a day the giver of a membership hears that it was claimed. */
export function newsOfGifts(giver: number) {
  const gift = handovers().find(one => one.giver === giver && one.claimed && one.claimed > daysAgo(1))
  return gift && `${memberById(gift.receiver)?.nickname ?? '好友'}已领取您赠送的${gift.stock?.grade?.title ?? '礼物'}`
}

export function addStock(stock: Omit<GiftStock, 'id'>) {
  const added = { ...stock, id: nextId() }
  giftStocks().unshift(added)
  return added
}

const GIFTS = '/pages/min/poster/courseGifts/courseGifts'

/** What the receiver reads, and where a tap leads. */
function newsOf({ id, stock, coupon, passedOn, copies }: Handover): [what: string, page: string] {
  if (coupon) return [`一张“${coupon.definition.title}”`, routeText(GIFTS, { istype: 3, liwe: 1 })]
  if (stock?.course) return [`课程《${stock.course.title}》`, routeText(GIFTS, { isliwu: 1 })]
  const { id: grade_id, title } = stock!.grade!
  if (passedOn) return [`${copies}份${title}，可继续赠送`, routeText(GIFTS, { istype: 2 })]
  return [`一年${title}`, routeText('/pages/min/zs-vip/zs-vip', { grade_id, title, record_id: id })]
}

function reach(handover: Handover, receiver: Member) {
  const { stock, coupon, giver, copies, passedOn } = handover
  handover.receiver = receiver.id
  if (coupon) Object.assign(coupon, { owner: receiver.id, given: false })
  if (stock?.course) grantCourse(receiver.id, stock.course)
  if (passedOn) addStock({ owner: receiver.id, grade: stock!.grade, copies, passedOn })
  const [what, page] = newsOf(handover)
  tellMember(receiver.id, { title: '收到礼物', text: `${memberById(giver)!.nickname}送给您${what}。` }, page)
}

type Gift = Pick<Handover, 'stock' | 'coupon' | 'giver'> & Partial<Pick<Handover, 'copies' | 'passedOn' | 'typed'>>

function tellGiver({ giver, stock, coupon }: Handover, text: string) {
  tellMember(giver, { title: '礼物已领取', text }, routeText(GIFTS, { istype: coupon ? 3 : stock?.grade ? 2 : 1 }))
}

/** A coupon that its receiver has fetched from a chat. */
export function fetchCoupon(coupon: HeldCoupon, giver: number, receiver: Member) {
  const { id, mobile } = receiver
  const handover = { id: nextId(), coupon, giver, receiver: id, mobile, copies: 1, at: daysAgo(0) }
  handovers().unshift(handover)
  Object.assign(coupon, { owner: id, given: false })
  tellGiver(handover, `${receiver.nickname}领取了您赠送的“${coupon.definition.title}”。`)
}

/** It leaves the giver at once. A number that nobody has registered keeps it until somebody does. */
export function handOver(gift: Gift, mobile: string, receiver?: Member) {
  const handover: Handover = { copies: 1, ...gift, id: nextId(), mobile, at: daysAgo(0) }
  handovers().unshift(handover)
  if (receiver) reach(handover, receiver)
  else if (gift.coupon) gift.coupon.owner = 0
}

beforeAnswering(() => {
  for (const handover of handovers()) {
    const newcomer = handover.receiver ? undefined : memberByMobile(handover.mobile)
    if (!newcomer) continue
    reach(handover, newcomer)
    tellGiver(handover, `${newcomer.nickname}已注册，收到了您赠送的${newsOf(handover)[0]}。`)
  }
})
