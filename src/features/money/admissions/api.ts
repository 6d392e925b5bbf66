import { main, type Numeric, type PageFields } from '@/core/endpoints'

/** A batch of tickets of one kind. */
export interface ElectronicTicket {
  /** The kind's id, and the batch's. */
  vote_id: Numeric
  evu_id: Numeric
  vote_title: string
  /** How many there were, and how many are left. */
  num: Numeric
  over: Numeric
  validity: string
  /** 1: usable */
  is_live: Numeric
}

export interface TicketUseRecord {
  classtitle: string
  nickname: string
  put_mobile: string
  taketime: string
  /** When the class is. */
  project_time: string
}

export interface TicketClass {
  id: Numeric
  title: string
  starttime: string
  address: string
  /** 0: it can't be chosen. */
  is_live: Numeric
}

export type TicketUse = Pick<ElectronicTicket, 'vote_id' | 'evu_id'> & { class_id: Numeric; mobile: string; name: string }
type Counted<Row> = { data: Row[]; count: Numeric }

export const myTickets = main<PageFields & { type?: number }, Counted<ElectronicTicket>>('/ElectronVote/getMyVoteV2')
export const myTicketUses = main<PageFields & { type?: number }, Counted<TicketUseRecord>>('/ElectronVote/getSignUpV2')
export const usesOfBatch = main<PageFields & { evu_id: Numeric }, Counted<TicketUseRecord>>('/ElectronVote/getMyVoteInfoV2')
export const ticketClasses = main<TicketUse, { data: TicketClass[]; tips: string }>('/ElectronVote/getClassListV2')
export const spendTicket = main<TicketUse>('/ElectronVote/useVoteV2', { once: 'untilHeard' })

export const CampStatus = { running: 1, ended: 2 } as const

export interface HealingCampDetail {
  status: Numeric
  /** Unix seconds. */
  endtime: Numeric
  thumbs: string[]
  /** The relatives whom the member has signed in, and how many they may be. */
  sign: { head_img?: string; name: string; mobile: string }[]
  sign_ids: Numeric[]
  num: Numeric
  share?: { title: string; desc: string; img: string }
}
export const healingCamp = main<{ id: Numeric; from_id: Numeric }, { data: HealingCampDetail }>('/HealingCamp/detail')
