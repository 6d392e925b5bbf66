/** Who gets into a show, and the order by which a viewer pays for one. */
import { toFen } from '@/core/money'
import { PayType } from '@/features/money/payment/payTypes'
import { beforeAnswering, Refusal, refuse } from '../../frame'
import { areApart, whyApart } from '../account/blocks'
import { isFollowing } from '../account/follows'
import {
  type Access,
  announcementOf,
  endedShows,
  hasBrokenOff,
  isToBeContinued,
  letIn,
  type Room,
  roomOfRecord,
  type Show,
  type ShowKind,
} from './lives'
import { type Member, memberById } from '../account/members'
import {
  changed,
  createOrder,
  nobody,
  type Order,
  type OrderKind,
  orders,
  paidOrdersOf,
  paySeller,
  refund,
  settle,
  shareIn,
  WALLET,
} from '../orders/orders'
import { type LiveTicket, liveTicket, newTicket } from '../orders/seats'
import { daysAgo, state } from '../state'

/** The groups to which an anchor can restrict a show, by code. */
export const FANS = '1'
export const ENTRY_GROUPS: Record<
  string,
  { name: string; /** To others than its anchor. */ called?: string; holds(member: Member, room: Room): boolean }
> = {
  0: { name: '所有人', holds: () => true },
  [FANS]: { name: '我的粉丝', called: '主播的粉丝', holds: (member, room) => isFollowing(member.id, room.anchorId) },
  2: { name: '咨询师', holds: member => member.verify_types.length > 0 },
}

export type Verdict = { is: 'granted' | 'password' | 'pay' | 'over' } | { is: 'refused'; reason: string }

/** Whether the member's ticket was given to them: it replaces the price, but not the password or the groups. */
const isGiven = (show: Show, memberId: number) =>
  paidOrdersOf(liveTicket).some(
    ({ member, detail: { live, pass } }) => member === memberId && pass && 'show' in live && live.show === show,
  )

/** Whoever was let into a running show on other terms must pass the entry again, unless they have paid for it. */
export function setAccess(room: Room, access: Access) {
  const { show } = room
  if (show && JSON.stringify(access) !== JSON.stringify(room.access))
    for (const [memberId, visit] of show.visits) visit.letIn &&= !!visit.paid && !(access.password && isGiven(show, memberId))
  room.access = access
}

/** For whom the anchor holds the live: without groups, for everybody. */
const isAmongThose = (room: Room, member: Member) =>
  !room.access.groups.length || room.access.groups.some(code => ENTRY_GROUPS[code]?.holds(member, room))

/** `cipher` is the password as typed. */
export function verdictOn(room: Room, kind: ShowKind, member: Member, cipher = ''): Verdict {
  const { show, barred, access } = room
  if (show?.kind !== kind) return { is: 'over' }
  const visit = show.visits.get(member.id)
  if (member.id === room.anchorId) return { is: 'granted' }
  if (barred) return { is: 'refused', reason: barred }
  const holdsTicket = visit?.paid || show.ticketHolders.has(member.id)
  // Whoever has paid gets in, whatever the anchor has set since.
  if (holdsTicket && !isGiven(show, member.id)) return { is: 'granted' }
  if (!holdsTicket && areApart(member.id, room.anchorId)) return { is: 'refused', reason: whyApart(member.id, room.anchorId)! }
  if (!isAmongThose(room, member))
    return { is: 'refused', reason: access.groups.includes(FANS) ? '关注主播后即可观看' : '该直播仅对指定群体开放' }
  if (access.password && !visit?.letIn && cipher !== access.password) return { is: 'password' }
  return { is: access.coins && !holdsTicket ? 'pay' : 'granted' }
}

/** The anchor's share of what a viewer has paid in the room. */
export function payAnchor(order: Order, room: Room, title: string) {
  const description = { order_sn: order.sn, roomnumber: room.number, rex: '收入', money: 0 }
  paySeller(order, memberById(room.anchorId)!, { title, kind: 53, description })
  description.money = shareIn(order, 'seller')!.fen
}

const endedShow = ({ detail }: Order<number>) => endedShows().find(({ id }) => id === detail)
/** The show is yet to take place, or runs. */
function isAwaited(order: Order<number>) {
  const show = endedShow(order)
  return !show || hasBrokenOff(show)
}

/** An order's detail is the show's id. */
const viewing: OrderKind<number> = {
  isOwed: isAwaited,
  obstacle({ detail, fen }, buyer) {
    const room = roomOfRecord(detail)
    if (!room) return '直播已结束'
    if (room.show!.deserted) return '主播暂时离开，请稍后再试'
    const isDue = verdictOn(room, room.show!.kind, buyer).is === 'pay' && fen === toFen(room.access.coins)
    return isDue ? undefined : '订单已失效，请重新进入直播间'
  },
  paid(order, buyer) {
    const room = roomOfRecord(order.detail)!
    room.show!.ticketHolders.add(buyer.id)
    payAnchor(order, room, '直播观看收益')
  },
  // The room itself tells its anchor.
  concerns: nobody,
  page: () => WALLET,
}

/** Whoever has paid for a show that broke off gets into the one that follows, unless that is held for others. An announced live has its tickets. */
export function readmit(room: Room) {
  const last = endedShows().find(one => one.roomNumber === room.number && !one.isAnnounced && one.ticketHolders.size)
  // A free one needs no ticket, and one with a password is held for others: what was paid comes back.
  if (!last || room.access.password || !room.access.coins) return
  const { id, ticketHolders } = room.show!
  const isWelcome = (memberId: number) => isAmongThose(room, memberById(memberId)!)
  for (const order of paidOrdersOf(viewing)) {
    if (endedShow(order)?.roomNumber !== room.number || !isAwaited(order) || !isWelcome(order.member)) continue
    order.detail = id
    ticketHolders.add(order.member)
  }
  if (isToBeContinued(last)) for (const holder of last.ticketHolders) if (isWelcome(holder)) ticketHolders.add(holder)
}

/** Who has read what becomes of their money. */
const told = state(() => new Set<Order>())

beforeAnswering(() => {
  for (const order of paidOrdersOf(viewing)) {
    const { title, endedAt = Infinity } = endedShow(order) ?? {}
    if (endedAt > daysAgo(0) || !isAwaited(order)) continue
    if (endedAt <= daysAgo(1)) {
      refund(order)
      changed(order, { buyer: `直播“${title}”中断，费用已退回。` })
    } else if (!told().has(order)) {
      told().add(order)
      changed(order, { buyer: `直播“${title}”中断。主播在一天内继续时，您无需再付费；否则费用会自动退回。` })
    }
  }
})

export const isViewingOrder = ({ kind }: Order) => kind === viewing || kind === liveTicket

/** At the door of an announced live its ticket is sold. Asking again for a show gives the same order. */
export function orderViewing(room: Room, buyer: Member): Order {
  const [detail, fen] = [room.show!.id, toFen(room.access.coins)]
  const live = announcementOf(room.show!)
  if (live) return newTicket({ live, anchorId: room.anchorId }, buyer, fen)
  const open = [...orders().values()]
    .filter(order => isViewingOrder(order) && order.member === buyer.id && order.status === 'unpaid')
    .find(order => order.detail === detail && order.fen === fen)
  return open ?? createOrder(viewing, buyer, { title: '观看付费直播', fen, detail })
}

/** A payment whose answer was lost may be sent again: it succeeds, and takes nothing more. */
export function payViewing(order: Order) {
  if (order.status === 'paid') return
  const live = order.kind === liveTicket && (order as Order<LiveTicket>).detail.live
  const room = roomOfRecord(live ? 'show' in live && live.show?.id : order.detail)
  const outcome = room ? settle(order, PayType.coins) : refuse('直播已结束')
  if (outcome instanceof Refusal) return outcome
  letIn(room!, order.member).fen = order.fen
}
