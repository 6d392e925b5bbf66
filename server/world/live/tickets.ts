/** Packs of live tickets. A ticket out of one takes the place of a single live's price, but not of its password. */
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { whyApart } from '../account/blocks'
import type { Member } from '../account/members'
import { tellParty } from '../chat/notices'
import { type Order, paidOrdersOf, seedOrders, settleWithoutMoney } from '../orders/orders'
import { holdsTicket, type LiveTicket, liveTicket, orderTicket, ticketHolders } from '../orders/seats'
import { daysAgo, SEEDS_FROM, state } from '../state'
import { isOpenTo, scheduledLive, upcoming } from './appointments'
import { type Appointment, type Room, roomOf, type Show } from './lives'
import { pastShow } from './recordings'

export interface TicketPack {
  id: number
  owner: number
  title: string
  /** The course with which it came. */
  course: string
  total: number
  /** Unix seconds. */
  expiresAt: number
}

const FIRST_PACK = SEEDS_FROM.live + 200
const SEEDS: [owner: number, title: string, course: string, total: number, daysLeft: number][] = [
  [3, '直播门票 · 学员回馈', '催眠技术三日工作坊', 20, 90],
  [3, '直播门票 · 晨会专用', '倾听师面授班', 6, 30],
  [3, '直播门票 · 体验装', '呼吸与放松一日课', 2, 60],
  [3, '直播门票 · 去年的', '自我催眠面授课', 5, -20],
  [1, '直播门票 · 好友同行', '催眠技术三日工作坊', 3, 60],
]
export const ticketPacks = state(() =>
  SEEDS.map(([owner, title, course, total, daysLeft], index): TicketPack => ({
    id: FIRST_PACK + index,
    owner,
    title,
    course,
    total,
    expiresAt: daysAgo(-daysLeft),
  })),
)
export const ticketPack = (id: unknown) => ticketPacks().find(pack => same(pack.id, id))
export const isLapsed = ({ expiresAt }: TicketPack) => expiresAt <= daysAgo(0)

export type ClaimedTicket = Order<LiveTicket>

const claimedTickets = () => paidOrdersOf(liveTicket).filter(({ detail }) => detail.pass)
/** The last one claimed comes first. */
export const givenFrom = (pack: TicketPack) => claimedTickets().filter(({ detail }) => detail.pass!.pack === pack.id)
export const ticketsOf = (member: Member) => claimedTickets().filter(ticket => ticket.member === member.id)

/** The member's ticket for a live that is due, where the anchor has begun a show without saying that it is that live. */
export const ticketOf = (member: Member, room: Room) =>
  ticketsOf(member).find(({ detail: { anchorId, live, pass } }) => {
    const isDue = 'kind' in live && !live.show && live.at <= daysAgo(0)
    return isDue && anchorId === room.anchorId && !isLapsed(ticketPack(pass!.pack)!)
  })
/** Makes a running show the live that the ticket is for, and lets in all who have tickets for it. */
export function redeem({ detail: { live } }: ClaimedTicket, show: Show) {
  if ('kind' in live) live.show = Object.assign(show, { isAnnounced: true })
  for (const holder of ticketHolders(live)) show.ticketHolders.add(holder)
}

export const numberOf = (pack: TicketPack, nth: number) => `ZB${pack.id}${String(nth).padStart(3, '0')}`
/** The numbers of the tickets that nobody has claimed yet. */
export function numbersIn(pack: TicketPack) {
  const given = new Set(givenFrom(pack).map(({ detail }) => detail.pass!.number))
  return Array.from({ length: pack.total }, (_, index) => numberOf(pack, index + 1)).filter(number => !given.has(number))
}

/** A pack admits to what its owner may know of, and never to what another anchor sells. */
export const admits = (owner: Member, room: Room, live: Appointment) =>
  !live.show &&
  live.at > daysAgo(0) &&
  !live.groups?.length &&
  isOpenTo(owner, room, live) &&
  (live.price === 0 || room.anchorId === owner.id)

/** Gives the refusal as a text. */
export function claim(pack: TicketPack, owner: Member, liveId: unknown, member: Member) {
  const { room, appointment } = scheduledLive(liveId) ?? {}
  if (!room || !appointment || !admits(owner, room, appointment)) return '该直播已不能领取门票'
  if (isLapsed(pack)) return '门票已过期'
  if (room.anchorId === member.id) return '这是您自己的直播，无需门票'
  if (holdsTicket(member, appointment)) return '您已有该直播的门票'
  const [number] = numbersIn(pack)
  if (!number) return '门票已领完'
  const detail = { live: appointment, anchorId: room.anchorId, pass: { pack: pack.id, number } }
  const order = whyApart(member.id, owner.id) ?? orderTicket(detail, member, 0)
  if (typeof order === 'string') return order
  const refusal = settleWithoutMoney(order)
  if (refusal) return refusal.text
  const text = `${member.nickname}领取了“${appointment.title}”的门票。`
  tellParty(owner.id, { title: '直播门票', text }, routeText('/pages/min/chenh/item', { vote_id: pack.id }))
}

/** The live of a ticket that was used, or of one that its holder let pass. */
const bygone = (showId: number): Appointment => {
  const show = pastShow(showId)!
  return {
    id: SEEDS_FROM.live + 250 + showId,
    kind: show.kind,
    title: show.title,
    at: show.begunAt,
    roomtype: 0,
    roomtypegroup: 0,
    show,
  }
}

/** An anchor's next announced live. */
const coming = (anchorId: number) => upcoming(roomOf(anchorId)!)[0]!

/** A live that is due, while its anchor is on air without having chosen it. */
const due = (anchorId: number): Appointment => ({
  id: SEEDS_FROM.live + 249,
  kind: 'pushed',
  title: roomOf(anchorId)!.title,
  at: daysAgo(0.01),
  roomtype: 0,
  roomtypegroup: 0,
})

type Given = [pack: number, nth: number, member: number, days: number, anchorId: number, live?: () => Appointment]
const GIVEN: Given[] = [
  [0, 1, 1, 4, 3, () => bygone(21)],
  [0, 2, 201, 4, 3, () => bygone(21)],
  [0, 3, 1, 11, 3, () => bygone(23)],
  [0, 4, 1, 1, 106],
  [0, 5, 2, 3, 104, () => due(104)],
  [2, 1, 202, 1, 3],
  [2, 2, 203, 1, 3],
]
seedOrders<LiveTicket>(() =>
  GIVEN.map(([pack, nth, member, days, anchorId, live = () => coming(anchorId)], index) => ({
    id: FIRST_PACK + 20 + index,
    kind: liveTicket,
    member,
    title: '领取直播门票',
    fen: 0,
    status: 'paid',
    days,
    detail: { live: live(), anchorId, pass: { pack: FIRST_PACK + pack, number: numberOf(ticketPacks()[pack]!, nth) } },
  })),
)
