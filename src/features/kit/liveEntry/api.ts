import { live, main, type Numeric, type PageFields } from '@/core/endpoints'

export interface LiveEntry {
  /** The cover. */
  backcloth?: string
  nickname?: string
  head_img?: string
  title?: string
  /** 1 a live product, 2 a pushed stream, 3 an interactive room, 4 and 5 a live by appointment */
  jumptype?: Numeric
  /** 1 on air, 2 not yet, 3 over */
  islive?: Numeric
  project_id?: Numeric
  /** The anchor. */
  member_id?: Numeric
  groupid?: string
  roomnumber?: string
  /** The id by which the member pins a card; several cards may share it. */
  user_id?: Numeric
  /** Above 0: the member has pinned it. */
  istopsort_user?: Numeric
  /** In coins. */
  roomprice?: Numeric
  /** Only a mark: anything but "" says that there is a password. */
  password?: string
  /** A word on the cover. */
  pattern?: string
  /** How many viewers are online, and how popular the live is. */
  looknum?: Numeric
  onlinenum?: Numeric
  /** Two texts in the price's row. */
  people?: Numeric
  money?: Numeric
  /** Its time, as text. */
  utimech?: string
}

/** `type` 1: only the rooms that are on air. */
export const liveList = live<
  PageFields & {
    type?: number
    keywords: string
    load: boolean
    PageSize: number
    PageNum: number
    dataList: ''
    dataCount: number
  },
  { data: LiveEntry[]; count: Numeric }
>('/Lives/TrtcChamber/getLivelist')

/** A room's stream bears the room's number; it is "active" while on air, and `txtx` says so where it isn't. */
export const streamState = live<{ StreamName?: string }, { StreamState: string; txtx: string }>(
  '/Lives/Live/DescribeLiveStreamState',
)

export const runningLiveProducts = main<void, { data: { id: Numeric; thumb?: string }[] }>('/AppMember/getLiveOnV1')

/** A past live that the member may watch again. */
export interface LiveRecordingRow {
  item_id?: Numeric
  type?: Numeric
  /** The anchor. */
  member_id?: Numeric
  roomtype?: Numeric
  /** A word on the cover. */
  roomtypetxt?: string
  head_img?: string
  title?: string
  dates?: string
  name?: string
  /** 0: it can't be played. */
  is_playback?: Numeric
}

/** `type` "5": those of the practical courses; 0: all. */
export const myLives = live<
  Partial<PageFields & PageFields<'num'>> & { type: Numeric },
  { data: LiveRecordingRow[]; count: Numeric }
>('/Lives/TrtcChamber/MyLiveList')
