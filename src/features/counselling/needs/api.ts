import { live, type Numeric } from '@/core/endpoints'
import type { OrderRecord } from '@/features/orders/records/api'

export const DemandState = { waiting: 1, inService: 2, completed: 3, refunded: 7, afterSale: 8 } as const

/** A client's paid call for help. */
export interface DemandRecord {
  id: Numeric
  sn: string
  /** A `DemandState`. */
  status: Numeric
  /** The client, and the counsellor who claimed it. */
  member_id: Numeric
  seek_id: Numeric
  /** The client's moods. */
  title: string
  content: string
  classnames: string[]
  /** Both in CNY. */
  price: Numeric
  thank_price: Numeric
  /** Its length in minutes and in seconds, and the seconds left. */
  fenzhong: Numeric
  duration: Numeric
  hour_second: Numeric
  /** The grade of counsellor that it was published for. */
  gradetype: Numeric
  /** As shown. Of a refunded need, `created_time` is that of the refund. */
  pay_time: string
  created_time: string
  seektime?: string
  /** 1: the matching has run past `overtime`, which is in Unix seconds. */
  overtype: Numeric
  overtime: Numeric
  /** What is being done about it, while it waits. */
  txt?: string
  /** 0: the counsellor has written none yet. */
  case_record: Numeric
  /** "fabu" is the client, "qingting" the counsellor. */
  head_img_fabu: string
  nickname_fabu: string
  head_img_qingting: string
  nickname_qingting: string
  evaluate?: OrderRecord['evaluate']
}

export const DemandListType = { open: 1, published: 2, claimed: 3 } as const
/** `status` 0 lists all. The size of a page is `num` or `limit`. */
export const needList = live<
  { type: number; status: number; page: number; num?: number; limit?: number; keyword?: string },
  { data: DemandRecord[]; count: Numeric }
>('/Demand/DemandManagement/getDemandList')

export interface OverdueNeed {
  id: Numeric
  /** The kind of trouble. */
  title?: string
  /** When it was published. */
  pay_time?: string
}

/** Code 1: nobody has taken this need in time; `msg` asks what to do. */
export const overdueNeed = live<void, { data: OverdueNeed }>('/Demand/DemandManagement/OvertimeDemand')

/** The two `ask…` actions change nothing: their `msg` is a question. That of `keepWaiting` offers to raise the thank money. */
export const DemandAction = {
  endMatching: 1,
  finish: 3,
  askToFinish: 4,
  askToEndMatching: 5,
  keepWaiting: 6,
  peerOffline: 9,
} as const
export const actOnNeed = live<{ id: Numeric; status: number }>('/Demand/DemandManagement/srtDrawback', { once: 'untilHeard' })

/** `raised` adds `price` CNY to the thank money, and gives an order whose `price` is in fen. */
export const Rematch = { asBefore: 1, raised: 2 } as const
export const rematch = live<{ type: number; id: Numeric; price?: string }, { price: Numeric; order_id: Numeric }>(
  '/Demand/DemandManagement/reorder',
)
