/** The counselling orders that came through a store, for its owner. */
import * as api from '@/features/orders/storeOrders/api'
import { same } from '@/platform/basics'
import { forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { cover } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { ServicePlace, startOf } from '@server/world/counselling/calendar'
import {
  type Consultation,
  consultations,
  paymentOf,
  seedConsultations,
  Status,
  Use,
} from '@server/world/counselling/consultations'
import { allServices, concernTitle, packageById, serviceById } from '@server/world/counselling/counsellors'
import { changed, NO_ORDER, whyUnpayable } from '@server/world/orders/orders'
import { momentText } from '@server/world/orders/rows'
import { slot } from '@server/world/orders/seeds'
import { daysAgo, SEEDS_FROM, state } from '@server/world/state'
import { storeById, storeOwnedBy } from '@server/world/stores/stores'

const CENTRE = 1
const OFFLINE = 2
const GROUP = SEEDS_FROM.stores
const [AT_ONCE, BOOKED, IN_PERSON] = [0, 1, 2]
const OVER = { status: Status.finished, use: Use.finished, secondsLeft: 0 }

/** Store, counsellor, which of their services, days ago, and what is particular. */
const SEEDS: () => [number, number, number, number, Partial<Consultation>][] = () => [
  [CENTRE, 111, AT_ONCE, 0.1, { status: Status.unpaid }],
  [CENTRE, 112, BOOKED, 0.7, slot(2, '10:00-11:00')],
  [CENTRE, 111, BOOKED, 4, { ...slot(-3, '14:00-15:00'), ...OVER, usedAt: daysAgo(3) }],
  [CENTRE, 113, AT_ONCE, 9, { status: Status.refunded }],
  [CENTRE, 112, IN_PERSON, 0.3, { ...slot(3, '16:00-17:00'), status: Status.unpaid }],
  [CENTRE, 113, IN_PERSON, 6, { ...slot(-4, '10:00-11:00'), ...OVER, usedAt: daysAgo(4) }],
  [CENTRE, 111, IN_PERSON, 12, { ...slot(-10, '15:00-16:00'), status: Status.refunded }],
  [OFFLINE, 102, IN_PERSON, 1, slot(1, '10:00-11:00')],
  [OFFLINE, 102, IN_PERSON, 8, { ...slot(-7, '10:00-11:00'), ...OVER, usedAt: daysAgo(7) }],
  [GROUP, 115, AT_ONCE, 2, { ...OVER, usedAt: daysAgo(1.9) }],
  [GROUP, 116, BOOKED, 5, { ...slot(-4, '14:00-15:00'), ...OVER, usedAt: daysAgo(4) }],
  [GROUP, 117, AT_ONCE, 0.2, {}],
  [GROUP, 118, BOOKED, 0.5, slot(2, '14:00-15:00')],
]
const FIRST_CLIENT = 205
seedConsultations(() =>
  SEEDS().map(([storeId, counsellorId, which, days, own], index) => ({
    id: SEEDS_FROM.orders + index,
    storeId,
    clientId: FIRST_CLIENT + index,
    serviceId: allServices().filter(one => one.counsellorId === counsellorId)[which]!.id,
    place: which === IN_PERSON ? ServicePlace.offline : ServicePlace.online,
    paidAt: daysAgo(days),
    ...own,
  })),
)

/** Ids of the orders whose buyer the store's owner has reminded to pay. */
const reminded = state(() => new Set<number>())
/** Orders that the owner has taken off the list, with their status: one that changes later is listed again. */
const removed = state(() => new Map<number, number>())

/** A store knows four states: an order that its counsellor has yet to accept is paid. */
const STATES: Record<number, number> = {
  [Status.unpaid]: Status.unpaid,
  [Status.paid]: Status.paid,
  [Status.waiting]: Status.paid,
  [Status.finished]: Status.finished,
  [Status.refunded]: Status.refunded,
}

const NO_STORE = refuse('门店不存在')

const ordersOf = (member: Member) =>
  consultations().filter(
    order =>
      order.status in STATES &&
      removed().get(order.id) !== order.status &&
      order.storeId &&
      storeOwnedBy(member, order.storeId) &&
      // Nobody is to be reminded of what can't be paid any more.
      (order.status !== Status.unpaid || !whyUnpayable(paymentOf(order))),
  )

function rowOf(order: Consultation): api.StoreOrder {
  const offer = packageById(order.packageId) ?? serviceById(order.serviceId)
  const counsellor = memberById(order.counsellorId)!
  const consulted = order.usedAt ? { ready_second: order.seconds - order.secondsLeft } : {}
  return {
    ...consulted,
    id: order.id,
    sn: order.sn,
    order_status: STATES[order.status],
    created_time: momentText(order.createdAt),
    pay_time: momentText(paymentOf(order).paidAt),
    member_id: order.clientId,
    mai_member_name: memberById(order.clientId)!.nickname,
    member_name: counsellor.nickname,
    is_notice: Number(reminded().has(order.id)),
    subscribe_title: order.title,
    subscribe_description: offer?.summary ?? '',
    subscribe_thumb: offer?.picture ?? '',
    subscribe_sale_num: offer?.sold ?? 0,
    class_name: concernTitle(offer?.classId ?? 0),
    advisory_type: order.advisory,
    subscribe_type: order.advisory,
    total_price: order.fen,
    store_name: storeById(order.storeId)!.name,
    s_starttime: momentText(order.booking ? startOf(order.booking) : order.usedAt),
    time_num: order.seconds / 60,
  }
}

forMembers(api.storeOrders, ({ type, store_id, ...paging }, member) => {
  if (store_id && !storeOwnedBy(member, store_id)) return NO_STORE
  const place = same(type, api.StoreOrderType.inStore) ? ServicePlace.offline : ServicePlace.online
  const found = ordersOf(member).filter(order => order.place === place && (!store_id || same(order.storeId, store_id)))
  const { count, data } = paged(found, paging)
  return { response_data: { count, lists: data.map(rowOf) } }
})

function groupRowOf(order: Consultation) {
  const { ready_second: hour, ...row } = rowOf(order)
  const detail = momentText(order.usedAt && (order.booking ? startOf(order.booking) : order.usedAt))
  return { ...row, hour, detail, member_head_img: memberById(order.counsellorId)!.head_img }
}

forMembers(api.groupOrders, ({ store_id, order_status, ...paging }, member) => {
  if (!storeOwnedBy(member, store_id)) return NO_STORE
  const found = ordersOf(member).filter(order => same(order.storeId, store_id) && same(STATES[order.status], order_status))
  const { count, data } = paged(found, paging)
  return { response_data: { count, lists: data.map(groupRowOf) } }
})

const ownOrder = (member: Member, id: string) => ordersOf(member).find(order => same(order.id, id))

forMembers(api.remindBuyer, ({ order_id }, member) => {
  const order = ownOrder(member, order_id)
  if (!order) return NO_ORDER
  if (order.status !== Status.unpaid) return refuse('该订单无需提醒')
  if (reminded().has(order.id)) return refuse('已提醒')
  reminded().add(order.id)
  changed(paymentOf(order), { buyer: `${storeById(order.storeId)!.name}提醒您：订单“${order.title}”尚未支付。` })
})

forMembers(api.removeFromStore, ({ ids }, member) => {
  const order = ownOrder(member, ids)
  if (!order) return NO_ORDER
  if (STATES[order.status] === Status.paid) return refuse('订单未完成，不可删除')
  removed().set(order.id, order.status)
})

const as = '13800000003'
const counsellor = '13800000002'
/** A seeded order as a list hands it over; no list leads to the pages of a course's and a live's. */
const example = (index: number, who: string, own: Partial<api.StoreOrder> = {}, row = rowOf) => ({
  as: who,
  get query() {
    const seed = consultations().find(({ id }) => id === SEEDS_FROM.orders + index)!
    return { item: { ...row(seed), ...own } }
  },
})
const COURSE = {
  project_title: '21 天情绪自愈课',
  project_content: '每天十分钟，慢慢读懂自己。',
  project_type: 2,
  y_total_price: 19_900,
}
const LIVE = {
  updated_time: momentText(daysAgo(0.6)),
  live_start_time: '1小时20分钟',
  live_title: '周三催眠夜',
  live_sn: '88012',
  live_price: 9900,
  member_t_content: '催眠讲师，每周三晚直播。',
}
examples({
  '/pages/min/order-management/store': { query: { type: 1 }, as },
  '/pages/min/order-management/index': { query: { store_id: CENTRE }, as },
  '/pages/min/order-management/item/xszx-item': example(2, as),
  '/pages/min/order-management/item/ddzx-item': example(5, as),
  '/pages/min/order-management/item/kc-item': example(2, as, { ...COURSE, cover_thumb: cover(1, 'course') }),
  '/pages/min/order-management/item/zbdd-item': example(1, as, { ...LIVE, live_thumb: cover(8, 'live') }),
  '/pages/min/Store-management/attached': { query: { id: CENTRE }, as },
  '/pages/min/studio/listengroupmerging': { as },
  '/pages/min/studio/component/hypnosiscenter': { as },
  '/pages/min/studio/component/offlinestores': { as: '13800000102' },
  '/pages/min/studio/component/listeninggroup': { as: counsellor },
  '/pages/min/studio/wo/index': { as: counsellor },
  '/pages/min/studio/wo/xiugai': { query: { id: GROUP }, as: counsellor },
  '/pages/min/studio/wo/content': { query: { txt: '小组简介过于简单，请补充服务方向与成员资质后重新提交。' }, as: counsellor },
  '/pages/min/studio/order/index': { as: counsellor },
  '/pages/min/studio/order/order': { query: { id: GROUP }, as: counsellor },
  '/pages/min/studio/order/item': example(9, counsellor, {}, groupRowOf),
  '/pages/min/studio/guakao/index': { as: counsellor },
  '/pages/min/studio/guakao/guakao': { query: { id: GROUP }, as: counsellor },
})
