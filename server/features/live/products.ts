/** Live classes and scheduled lives as they are sold, and the way to watching one. */
import type { Endpoint } from '@/core/endpoints'
import { toFen } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/live/products/api'
import { Kind } from '@/features/money/coupons/kinds'
import { same } from '@/platform/basics'
import { answer, forMembers, Refusal, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { livePlayer } from '@server/samples/addresses'
import { goneFor, isHidden } from '@server/world/account/blocks'
import { type Member, memberById } from '@server/world/account/members'
import { recordViewing } from '@server/world/account/visits'
import * as appointments from '@server/world/live/appointments'
import { type Appointment, type LiveProduct, liveProducts, type Room } from '@server/world/live/lives'
import { withCoupon } from '@server/world/money/coupons'
import { settleWithoutMoney } from '@server/world/orders/orders'
import { holdsTicket, type LiveTicket, orderTicket } from '@server/world/orders/seats'
import { daysAgo, state } from '@server/world/state'

examples({
  '/pages/live/liveDetail/index': { query: { open_id: 2 }, visitors: true },
  '/pages/live/liveDetail/livePlay': { query: { live_url: livePlayer(102), title: '失眠答疑专场', id: 2 }, visitors: true },
  '/pages/live/liveDetail/openfile': { query: { href: '/sample/document/1.pdf' }, visitors: true },
})

const GONE = refuse('直播不存在或已下架')
const productById = (id: unknown) => liveProducts().find(product => same(product.id, id))

/** A live's start: as the page counts down to it, and as it is shown. */
const startOf = (at = 0) => ({
  times: at > daysAgo(0) ? at : 0,
  live_date: formatTime(at),
  live_time: formatTime(at, 'HH:MM'),
})

const isFree = ({ price, freeUntil = 0 }: LiveProduct) => !price || freeUntil > daysAgo(0)
const isGuest = ({ guests = [] }: LiveProduct, member: Member | undefined) => !!member && guests.includes(member.id)
const isPaidFor = (product: LiveProduct, member: Member) => product.anchorId === member.id || holdsTicket(member, product)
const mayWatch = (product: LiveProduct, member: Member | undefined) =>
  !!member && product.running && (isFree(product) || isGuest(product, member) || isPaidFor(product, member))

/** The player takes a nickname into its own address. */
const breaksPlayer = (nickname: string) => /[&?？!！+]/.test(nickname)

answer(api.liveClassDetail, ({ id }, member) => {
  const product = productById(id)
  if (!product || (isHidden(product.anchorId) && !isPaidFor(product, member!))) return goneFor(member, GONE, product?.anchorId)
  const { anchorId, title, price, thumb, introduction, at, freeUntil = 0, offer } = product
  const live_info: api.LiveInfo = {
    id: product.id,
    title,
    content: introduction,
    contents: `${memberById(anchorId)!.nickname}邀请你一起看直播`,
    thumb,
    price,
    free_type: price ? 2 : 1,
    is_buy: member && isPaidFor(product, member) ? 1 : 2,
    free_end_time: freeUntil,
    hdv_id: product.id,
    play_url: mayWatch(product, member) ? livePlayer(product.id) : '',
    member_id: anchorId,
    ...startOf(at),
    tanc: Number(!!offer),
    tszf: Number(!!member && breaksPlayer(member.nickname)),
    appointment_id: product.id,
    iscoupons: 1,
    mobile_back: 1,
  }
  return { response_data: { live_info, live_kejian: [] } }
})

answer(api.guestState, ({ live_id }, member) => {
  const product = productById(live_id)
  return product ? { response_data: { hasWhite: Number(isGuest(product, member)) } } : GONE
})

/** A phone sets the price of a pushed live as it begins: until then nobody knows whether it is free. */
const priceNow = (room: Room, { show, price }: Appointment) => (show && show === room.show ? toFen(room.access.coins) : price)

answer(api.scheduledLiveDetail, ({ appointment_id }, member) => {
  const { room, appointment } = appointments.scheduledLive(appointment_id) ?? {}
  if (!room || !appointment) return GONE
  if (!holdsTicket(member, appointment) && !appointments.isOpenTo(member, room, appointment))
    return goneFor(member, refuse('该直播仅对指定群体开放'), room.anchorId)
  const { id, title, introduction, cover = room.cover, roomtypegroup, at, show } = appointment
  const price = priceNow(room, appointment)
  const anchor = memberById(room.anchorId)!
  // Everybody but its anchor has a free live without buying it.
  const hasIt = member && member !== anchor && (!price || holdsTicket(member, appointment))
  return {
    data: {
      appointment_id: id,
      appointment_title: title,
      content: introduction,
      contents: `${anchor.nickname}邀请你一起看直播`,
      thumb: cover,
      price: price ?? 0,
      free_type: show?.endedAt ? 0 : price === 0 ? 1 : 2,
      is_buy: hasIt ? 1 : member === anchor || show?.endedAt ? 0 : 2,
      is_appointment: appointments.bookingOf(appointment, member)?.id ?? 0,
      roomnumber: appointment.roomNumber ?? room.number,
      roomtypegroup,
      member_id: anchor.id,
      userID: anchor.id,
      ...startOf(show?.begunAt ?? at),
      tanc: 0,
      iscoupons: 1,
      mobile_back: 0,
    },
  }
})

const forProduct = <Fields extends { live_id: unknown }, Payload extends object>(
  to: Endpoint<Fields, Payload>,
  run: (product: LiveProduct, member: Member) => (Partial<Payload> & { msg?: string }) | Refusal | void,
) =>
  forMembers(to, (fields, member) => {
    const product = productById((fields as Record<keyof Fields, string>).live_id)
    return product ? run(product, member) : GONE
  })

answer(api.reservationState, ({ live_id }, member) => {
  const product = productById(live_id)
  if (!product) return GONE
  return { data: { is_anniu: Number(!product.running), is_yy: Number(!!appointments.bookingOf(product, member)) } }
})
forProduct(api.reserveClass, (product, member) =>
  product.running ? refuse('直播已开始，无需预约') : void appointments.book(product, member),
)
forProduct(api.cancelClassReservation, (product, member) => appointments.unbook(product, member))

forMembers(api.setConsent, ({ status }) => (status === '1' || status === '2' ? {} : refuse('参数错误')))

/** What each member was last offered. */
const offers = state(() => new Map<number, LiveProduct>())

forMembers(api.receivingOffer, ({ appointment_id }, member) => {
  const product = productById(appointment_id)
  if (!product?.offer || mayWatch(product, member)) return refuse('暂无可领取的名额')
  offers().set(member.id, product)
  return { msg: product.offer }
})

forMembers(api.acceptOffer, (_, member) => {
  const product = offers().get(member.id)
  if (!product) return refuse('名额已失效，请重新进入')
  offers().delete(member.id)
  const order = orderTicket({ live: product, anchorId: product.anchorId }, member, 0)
  return typeof order === 'string' ? refuse(order) : settleWithoutMoney(order)
})

function place(
  live: LiveTicket['live'] | undefined,
  anchorId: number,
  sent: { bargain_id: string; mobile: string },
  buyer: Member,
  price = live?.price,
) {
  if (!live) return GONE
  if (!price) return refuse('该直播无需购买')
  const due = withCoupon(buyer, sent.bargain_id, { kind: Kind.personal, fen: price })
  if (due instanceof Refusal) return due
  const detail = { live, anchorId, couponId: due.coupon?.id, referrer: sent.mobile }
  const order = orderTicket(detail, buyer, due.fen)
  return order instanceof Object ? { response_data: { sn: order.sn, price: order.fen } } : refuse(order)
}

forMembers(api.orderClass, ({ live_id, ...sent }, buyer) => {
  const product = productById(live_id)
  return place(product, product?.anchorId ?? 0, sent, buyer)
})
forMembers(api.orderScheduledLive, ({ live_id, ...sent }, buyer) => {
  const { room, appointment } = appointments.scheduledLive(live_id) ?? {}
  const isOpen = room && appointments.isOpenTo(buyer, room, appointment!)
  return place(isOpen ? appointment : undefined, room?.anchorId ?? 0, sent, buyer, room && priceNow(room, appointment!))
})

answer(api.recordViewing, ({ hdv_id, member_id }) => {
  const product = productById(hdv_id)
  if (product) recordViewing(memberById(member_id), product.id)
})
