import { live, main, type Numeric, type PageFields } from '@/core/endpoints'

export interface LiveEntry {
  /** The cover. */
  backcloth?: string
  nickname?: string
  head_img?: string
  title?: string
  /** 1 a live product, 2 a pushed stream, 3 an interactive room, 4 and 5 a live by appointment */
  jumptype?: Numeric
  /** 1 on air, 2 not */
  islive?: Numeric
  project_id?: Numeric
  /** The anchor. */
  member_id?: Numeric
  groupid?: string
  roomnumber?: string
}

/** `type` 1: those that are running. */
export const liveList = live<
  PageFields & {
    type: number
    keywords: string
    load: boolean
    PageSize: number
    PageNum: number
    dataList: ''
    dataCount: number
  },
  { data: LiveEntry[]; count: Numeric }
>('/Lives/TrtcChamber/getLivelist')

/** A room's stream bears the room's number; it is "active" while on air. */
export const streamState = live<{ StreamName?: string }, { StreamState: string }>('/Lives/Live/DescribeLiveStreamState')

export const runningLiveProducts = main<void, { data: { id: Numeric; thumb?: string }[] }>('/AppMember/getLiveOnV1')
