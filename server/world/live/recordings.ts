/** The recordings of past shows: who may watch one, and the order by which it is bought. */
import { same } from '@/platform/basics'
import { areApart } from '../account/blocks'
import { whenGone } from '../account/departures'
import { type Member, memberById, members } from '../account/members'
import { createOrder, type OrderKind, paidOrdersOf, paySeller, WALLET } from '../orders/orders'
import { ENTRY_GROUPS } from './admission'
import { endedShows, type Recording, roomByNumber, type Show } from './lives'

export type PastShow = Show & { recording: Recording }

/** On the wire: 1 an interactive room, 2 a pushed stream. */
export const kindOf = ({ kind }: PastShow) => (kind === 'interactive' ? 1 : 2)

/** The newest first. */
export const pastShows = () => endedShows() as PastShow[]
const roomOfPast = (show: PastShow) => roomByNumber(show.roomNumber)!
export const anchorOf = (show: PastShow) => roomOfPast(show).anchorId
export const isHostOf = (show: PastShow, member: Member | undefined) => anchorOf(show) === member?.id

/** By the show's id, or by that of its recording. */
export const pastShow = (id: unknown) => pastShows().find(show => same(show.id, id) || same(show.recording.id, id))

/** Whether the member may open the recording at all, on whatever terms: some shows are only for certain groups. */
export function isOpenTo(show: PastShow, member: Member | undefined) {
  const { groups, hidden } = show.recording
  if (isOwnedBy(show, member)) return true
  if (hidden || areApart(member?.id, anchorOf(show))) return false
  return !groups.length || (!!member && groups.some(code => ENTRY_GROUPS[code]?.holds(member, roomOfPast(show))))
}

const purchase: OrderKind<PastShow> = {
  obstacle: ({ detail, fen }, buyer) =>
    whyUnbuyable(detail, buyer) ?? (fen === detail.recording.fen ? undefined : '价格已变动，请重新购买'),
  paid: order => paySeller(order, memberById(anchorOf(order.detail))!, { title: '直播回放收益' }),
  concerns: ({ detail }) => [{ member: anchorOf(detail), page: WALLET, did: `购买了直播回放“${detail.title}”` }],
  page: () => '/pages/min/Organizer/order_m/order_m?istype=5',
}

export const recordingsBoughtBy = ({ id }: Member) => paidOrdersOf(purchase).filter(({ member }) => member === id)

/** Whoever paid for the show needn't pay for its recording, also where they missed it. */
export const hasBought = (show: PastShow, { id }: Member) =>
  !!show.visits.get(id)?.paid ||
  show.ticketHolders.has(id) ||
  paidOrdersOf(purchase).some(({ member, detail }) => member === id && detail === show)

/** Its anchor, and whoever has paid: nothing that the anchor sets later keeps them out. */
export const isOwnedBy = (show: PastShow, member: Member | undefined) =>
  !!member && (isHostOf(show, member) || hasBought(show, member))

whenGone(({ id }) => {
  for (const show of pastShows())
    if (anchorOf(show) === id && !members().some(one => hasBought(show, one))) show.recording.hidden = true
})

function whyUnbuyable(show: PastShow, buyer: Member) {
  if (!isOpenTo(show, buyer)) return '您没有权限观看回放'
  return !show.recording.fen || isOwnedBy(show, buyer) ? '该回放无需购买' : undefined
}

/** Gives the refusal as a text. */
export const orderRecording = (show: PastShow, buyer: Member) =>
  whyUnbuyable(show, buyer) ?? createOrder(purchase, buyer, { title: '购买直播回放', fen: show.recording.fen, detail: show })

/** Why the member doesn't get the recording's videos, if so. `password` is as typed. */
export function whyUnwatchable(show: PastShow, member: Member | undefined, password: string) {
  const { recording } = show
  if (isOwnedBy(show, member)) return undefined
  if (!isOpenTo(show, member)) return '您没有权限观看回放'
  if (recording.password) return password === recording.password ? undefined : '观看密码错误'
  return recording.fen ? '请先购买该回放' : undefined
}
