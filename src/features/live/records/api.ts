import { live, type Numeric, type PageFields } from '@/core/endpoints'

export interface ShowStatistics {
  title: string
  /** How long it took, as text. */
  timelength: string
  visitors: Numeric
  /** The most who were online together. */
  look: Numeric
  /** Likes. */
  praise: Numeric
  /** The key of its recording and of its visitors. */
  item_id: Numeric
  type: Numeric
}

export const showStatistics = live<{ log_id?: Numeric; type?: Numeric }, { data: ShowStatistics }>(
  '/Lives/TrtcChamber/getHistoryRecordInfo',
)

interface Rows<Row> {
  data: Row[]
  count: Numeric
}

export interface LiveVisitorRecord {
  nickname: string
  /** 1 and 3: the live; 2 and 4: its recording. */
  type: Numeric
  /** When they came and left, and how long they watched: all as text. */
  addtime: string
  leavetime: string
  shi: string
}
export const showVisitors = live<PageFields & { item_id?: Numeric; type?: Numeric }, Rows<LiveVisitorRecord>>(
  '/Lives/LiveRecord/getQnliveVisitorList',
  { errorCoded: true },
)

export const EntryWay = { free: 1, paid: 2, ticket: 3 } as const

export interface LiveSignInRecord {
  nickname: string
  name?: string
  /** An `EntryWay`. */
  is_have: Numeric
  /** In CNY, as text. */
  price?: string
  addtime: string
}
/** Whoever isn't the anchor gets the count alone. */
export const showSignIns = live<PageFields & { record_id?: Numeric }, Rows<LiveSignInRecord>>(
  '/Lives/LiveRecord/userSignInList',
  { errorCoded: true },
)

/** The same list as a file, for its anchor: asked for with `http.download`. */
export const SIGN_IN_EXPORT = '/Lives/LiveRecord/exportRecordSign'

export interface LuckyBagWinRecord {
  nickname: string
  win_time: string
  /** In coins. */
  win_price: Numeric
}
export const showWinners = live<PageFields & { record_id?: Numeric; type?: Numeric }, Rows<LuckyBagWinRecord>>(
  '/lives/LiveLuckybag/getRecordWinList',
)

/** An anchor's report of what went wrong during a show. */
export const sendShowFeedback = live<{ GroupId?: string; record_id?: Numeric; feedback: string }>(
  '/Lives/LiveRecord/show_feedback',
  {
    errorCoded: true,
  },
)
