/** Tickets that admit to one scheduled live each. Packs of them are passed on by a link. */
import { live, main, type Numeric, type PageFields } from '@/core/endpoints'

export const TicketStatus = { unused: 2, used: 3, expired: 4 } as const

export interface LiveTicketRecord {
  id: Numeric
  title?: string
  number?: string
  info?: string
  /** When the live is. */
  tjtime?: string
  expiration?: string
  status?: Numeric
  /** Who has claimed it, in a pack's log. */
  name?: string
  /** The live's anchor, and their room. */
  lecturer_id?: Numeric
  roomnumber?: string
  /** The live that the member has bought it for, and its kind: 1 a live class, 2 a scheduled live. */
  live_id?: Numeric
  live_type?: Numeric
}

export interface LiveTicketPack extends Pick<LiveTicketRecord, 'id' | 'title' | 'expiration' | 'status'> {
  /** How many there were, and how many are left. */
  num?: Numeric
  over?: Numeric
  /** The course with which it came. */
  classtitle?: string
  share?: { title?: string; desc?: string }
}

export type LiveTicketRow = LiveTicketRecord & LiveTicketPack

type Rows<Row> = { data: Row[]; count: Numeric }
type Tab = PageFields & { type?: number }
export const myLiveTickets = main<Tab, Rows<LiveTicketRecord>>('/LiveTicket/myLiveTicket')
export const liveTicketPacks = main<Tab, Rows<LiveTicketPack>>('/LiveTicket/getLiveTicketList')

/** A scheduled live for which a pack's tickets can be given out. */
export interface BookingOption {
  appointment_id: Numeric
  /** Its anchor. */
  name?: string
  appointment_title?: string
  tjtime?: string
  /** 0: it can't be chosen. */
  is_live?: Numeric
}
/** `evu_id` is the pack. */
export const bookingOptions = main<
  { evu_id: Numeric; class_id: 0; mobile: ''; name: string; keywords: string },
  { data: BookingOption[] }
>('/LiveTicket/getLiveTicketOrderList')

export const ticketLog = live<PageFields & { tid: Numeric }, Rows<LiveTicketRecord>>('/api/LiveTicket/liveTicketLog')

type Offered = { tid: Numeric; appointment_id: Numeric }
export const ticketsToClaim = main<PageFields<'num'> & Offered, Rows<LiveTicketRecord> & { title: string; thumb: string }>(
  '/LiveTicket/waitReceiveLiveTicket',
)
export const claimTicket = main<{ from_member_id: Numeric } & Offered>('/LiveTicket/receiveLiveTicket', { once: 'untilHeard' })
