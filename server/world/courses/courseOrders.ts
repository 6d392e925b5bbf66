/** What is sold of a course: the course itself, alone, from the cart or in a group, and copies to give away. */
import { PayType } from '@/features/money/payment/payTypes'
import { PromotedKind } from '@/features/promotion/referrals/api'
import { beforeAnswering } from '../../frame'
import { tellParty } from '../chat/notices'
import type { OnOrder } from '../money/coupons'
import { type Course, courseById, priceOf, Sample } from './courses'
import { whyApart } from '../account/blocks'
import { type Member, memberById } from '../account/members'
import type { ThroughShop } from '../stores/shops'
import { addStock, handOver } from '../promotion/gifts'
import {
  createOrder,
  nobody,
  type Order,
  type OrderKind,
  paidOrdersOf,
  paySeller,
  refund,
  SALES,
  seedOrders,
  settleWithoutMoney,
  WALLET,
} from '../orders/orders'
import { daysAgo, nextId, SEEDS_FROM, state } from '../state'
import { grantCourse, owns, scheduleOf, withdrawCourse } from './studies'

const TEACHERS_PERCENT = 70
const FIRST_GROUP_ORDER = SEEDS_FROM.courses + 400
export const OWNED = '已拥有该课程'

/** The members and records through which the buyer came; 0 or empty for none. */
export interface Through extends ThroughShop {
  sharer?: number
  article?: number
  promotion?: number
  referrerMobile?: string
  invitation?: boolean
}

export interface Sale extends Through, OnOrder {
  course: Course
  /** Where it is more than one. */
  copies?: number
}

function payTeacher(order: Order<Sale>) {
  const { course } = order.detail
  const description = { member_name: memberById(order.member)!.nickname, project_title: course.title, project_price: order.fen }
  paySeller(order, memberById(course.teacherId)!, { title: '课程收益', kind: 5, description })
}

const sellerOf = ({ detail: { course, copies } }: Order<Sale>, page = SALES) => [
  { member: course.teacherId, page, did: `购买了您的课程《${course.title}》${copies ? '，用于赠送' : ''}` },
]

/** What an order for these courses says on the buyer's bill. */
export function billed(...courses: Course[]) {
  const to_member_name = [...new Set(courses.map(course => memberById(course.teacherId)!.nickname))].join('、')
  return {
    title: '购买课程',
    bill: { kind: 2, description: { to_member_name, project_title: courses.map(one => one.title).join('、') } },
  }
}

const seller = ({ detail }: Order<Sale>) => detail.course.teacherId
const promoted = ({ detail: { sharer } }: Order<Sale>) => ({ type: PromotedKind.course, sharer })

export const courseOrder: OrderKind<Sale> = {
  obstacle: ({ detail }, buyer) => (owns(buyer.id, detail.course.id) ? OWNED : undefined),
  paid(order) {
    grantCourse(order.member, order.detail.course, 'bought')
    payTeacher(order)
  },
  refunded: ({ detail }, buyer) => withdrawCourse(buyer.id, detail.course.id, 'bought'),
  concerns: order => sellerOf(order),
  seller,
  promoted,
  sellersPercent: TEACHERS_PERCENT,
  listing: {
    as: 'course',
    row({ member, detail: { course, invitation } }) {
      const schedule = scheduleOf(member, course)
      return {
        title: course.title,
        head_img: course.picture,
        project_id: course.id,
        project_type: course.kind,
        txt: course.tags.map(name => ({ name })),
        is_project_invite: Number(!!invitation),
        status: schedule === 100 ? 3 : schedule ? 2 : 1,
        look: `已学${schedule}%`,
        endtime: '',
      }
    },
  },
}

/** A course that another order has paid for gets an order of its own: that stands in the lists, and pays its teacher. */
function deliver({ member, payType }: Order, sale: Sale, fen: number) {
  const buyer = memberById(member)!
  const order = createOrder(courseOrder, buyer, { ...billed(sale.course), fen, listFen: priceOf(sale.course), detail: sale })
  return settleWithoutMoney(order, payType)
}

export const cartOrder: OrderKind<OnOrder & { courses: Course[] }> = {
  obstacle: ({ detail }, buyer) =>
    detail.courses.flatMap(({ id, teacherId }) => (owns(buyer.id, id) ? OWNED : (whyApart(buyer.id, teacherId) ?? [])))[0],
  paid(order) {
    // Each course bears its share of the savings, and the shares add up.
    let [paid, listed] = [order.fen, order.detail.courses.reduce((sum, course) => sum + priceOf(course), 0)]
    for (const course of order.detail.courses) {
      const share = listed && Math.round((paid * priceOf(course)) / listed)
      deliver(order, { course }, share)
      paid -= share
      listed -= priceOf(course)
    }
  },
  // Each of its courses has an order of its own.
  concerns: nobody,
}

/** For copies to give away. A birthday gift goes to its friend at once. */
export const giftOrder: OrderKind<Sale & { friend?: number }> = {
  obstacle: ({ detail }, buyer) =>
    owns(detail.friend, detail.course.id) ? '好友已拥有该课程' : whyApart(buyer.id, detail.friend),
  paid(order) {
    const { course, copies = 1, friend } = order.detail
    const stock = addStock({ owner: order.member, course, copies })
    const receiver = memberById(friend)
    if (receiver) handOver({ stock, giver: order.member }, receiver.mobile, receiver)
    payTeacher(order)
  },
  // It stands in no list of orders: its teacher sees what they have earned.
  concerns: order => sellerOf(order, WALLET),
  seller,
  promoted,
  sellersPercent: TEACHERS_PERCENT,
}

export interface CourseGroup {
  id: number
  course: Course
  size: number
  /** Unix seconds. */
  expires: number
  state: 'open' | 'full' | 'expired'
  /** Their ids. Most of the seeded ones have no order. */
  members: number[]
}

export const courseGroups = state(() =>
  [
    { course: Sample.grouped, members: [201], hoursLeft: 19.6 },
    { course: Sample.timedGroup, members: [202, 203], hoursLeft: 5.3 },
    { course: Sample.timedGroup, members: [205], hoursLeft: 41.2 },
    { course: 39, members: [1, 203], hoursLeft: 39.6 },
    { course: 40, members: [206, 1], hoursLeft: -50 },
  ].map(({ members, hoursLeft, ...seed }, index): CourseGroup => {
    const course = courseById(seed.course)!
    const expires = daysAgo(-hoursLeft / 24)
    return { id: index + 1, course, size: course.group!.size, expires, state: hoursLeft > 0 ? 'open' : 'expired', members }
  }),
)

const orderIn = (group: CourseGroup, memberId: number) =>
  paidOrdersOf(groupOrder).find(({ member, detail }) => member === memberId && detail.group === group)

function payBack(group: CourseGroup, memberId: number) {
  const order = orderIn(group, memberId)
  if (order) refund(order)
}

const OWN_GROUPS = '/pages/min/poster/DiscountZone/it-hd'
/** Tells a group's members, except `besides`, the news; their open pages follow. */
function tellGroup({ course, members }: CourseGroup, news: string, besides?: number) {
  for (const id of members.filter(one => one !== besides))
    tellParty(id, { title: '拼团进度', text: `《${course.title}》${news}` }, OWN_GROUPS)
}
const missing = ({ size, members }: CourseGroup) => `还差${size - members.length}人拼成。`

// A group that has run out pays its members back, and at once whoever has got the course in another way.
beforeAnswering(() => {
  for (const group of courseGroups().filter(({ state }) => state === 'open')) {
    for (const id of group.members.filter(id => owns(id, group.course.id))) {
      leaveGroup(group, memberById(id)!)
      tellParty(id, { title: '拼团进度', text: `您已拥有《${group.course.title}》，拼团款项已退回。` }, WALLET)
    }
    if (group.expires > daysAgo(0)) continue
    group.state = 'expired'
    for (const id of group.members) payBack(group, id)
    tellGroup(group, '拼团未成功，款项已退回。')
  }
})

export const openGroupsOf = (course: Course) => courseGroups().filter(group => group.course === course && group.state === 'open')
export const standsInGroup = (member: Member | undefined, course: Course) =>
  openGroupsOf(course).some(group => !!member && group.members.includes(member.id))

export function whyNotInGroup(group: CourseGroup, member: Member) {
  if (owns(member.id, group.course.id)) return OWNED
  if (standsInGroup(member, group.course)) return '您已参与该课程的拼团'
  if (group.state !== 'open') return '该拼团已结束'
  return [group.course.teacherId, ...group.members].flatMap(id => whyApart(member.id, id) ?? [])[0]
}

export const groupOrder: OrderKind<Sale & { group: CourseGroup }> = {
  isOwed: ({ detail }) => detail.group.state === 'open',
  obstacle: ({ detail }, buyer) => whyNotInGroup(detail.group, buyer),
  paid(order) {
    const { group } = order.detail
    if (group.members.push(order.member) < group.size) return tellGroup(group, `有新成员加入，${missing(group)}`, order.member)
    group.state = 'full'
    for (const id of group.members) {
      const order = orderIn(group, id)
      if (!order) grantCourse(id, group.course)
      else if (deliver(order, order.detail, order.fen)) refund(order)
    }
    // A block since their payment keeps the course from them: in their list the group has failed.
    const without = group.members.filter(id => !owns(id, group.course.id))
    group.members = group.members.filter(id => !without.includes(id))
    if (without.length) {
      const failed: CourseGroup = { ...group, id: nextId(), state: 'expired', members: without }
      courseGroups().push(failed)
      tellGroup(failed, '拼团未成功，款项已退回。')
    }
    tellGroup(group, '拼团成功，可以开始学习了。', order.member)
  },
  // Its members hear from `tellGroup`, and the teacher once it is full: then each has an order of their own.
  concerns: nobody,
  page: () => OWN_GROUPS,
}

export function leaveGroup(group: CourseGroup, member: Member) {
  payBack(group, member.id)
  group.members = group.members.filter(id => id !== member.id)
  tellGroup(group, `有成员退出，${missing(group)}`)
}

seedOrders(() =>
  courseGroups()
    .filter(group => group.members.includes(1))
    .map((group, index) => {
      const { course, state } = group
      const [fen, status] = [course.group!.price, state === 'open' ? 'paid' : 'refunded'] as const
      const detail = { course, group }
      return {
        ...billed(course),
        id: FIRST_GROUP_ORDER + index,
        kind: groupOrder,
        member: 1,
        fen,
        status,
        days: 0.4 + index * 3,
        detail,
      }
    }),
)

seedOrders<Sale>(() =>
  (
    [
      { id: Sample.ownedAudio, fen: 0, status: 'paid', days: 4.2 },
      { id: Sample.practical, fen: 56_900, status: 'paid', days: 9.5, payType: PayType.wechat },
      { id: Sample.owned, fen: 9900, status: 'paid', days: 16.3, payType: PayType.alipay, sn: 'Q2026000104' },
      { id: 10, fen: 8900, status: 'unpaid', days: 0.4 },
      { id: 11, fen: 2990, status: 'cancelled', days: 21 },
    ] as const
  ).map(({ id, ...seed }) => {
    const course = courseById(id)!
    const detail = { course, article: id === Sample.owned ? 33 : 0 }
    return { ...seed, ...billed(course), kind: courseOrder, member: 1, listFen: course.price, detail }
  }),
)
