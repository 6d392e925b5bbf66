import { live, type Numeric, type PageFields } from '@/core/endpoints'

/** How a recording opens. */
export const PlaybackAccess = { free: 1, password: 2, paid: 3 } as const

export interface LiveHistoryRecord {
  log_id: Numeric
  /** 1 an interactive room, 2 a pushed stream */
  type: Numeric
  /** The key of its videos. */
  item_id: Numeric
  member_id: Numeric
  dates: string
  roomname?: string
  title: string
  /** From when to when. */
  times: string
  /** 1: there is a recording. */
  is_playback: Numeric
  /** 1 shown to others, 2 hidden */
  status: Numeric
  /** A `PlaybackAccess`. */
  playback_type: Numeric
  /** In fen. */
  playback_price: Numeric
  is_buy: Numeric
  /** 1: the member may open the recording at all. */
  is_look: Numeric
  /** Rooms of kind 7 put a watermark on the picture. */
  roomtype: Numeric
}

export const pastLives = live<
  PageFields & { roomnumber?: string; member_id?: Numeric },
  { data: LiveHistoryRecord[]; count: Numeric }
>('/Lives/TrtcChamber/getHistoryRecord')

type Named = Pick<LiveHistoryRecord, 'log_id' | 'type'>

export const setPlaybackStatus = live<Named & { status: 1 | 2 }>('/Lives/TrtcChamber/getHistoryRecordStatus')

/** `price` is in CNY, as typed. `mode` is the record's `type`, `type` a `PlaybackAccess`. */
export const setPlaybackAccess = live<{ type: number; mode: Numeric; log_id: Numeric; price: string; password: string }>(
  '/Lives/User/editPlayback',
)

export const orderPlayback = live<Named, { response_data: { sn: string; price: Numeric } }>('/Lives/LivePlayBack/addOrder')

/** Where the anchor broadcasts from, as a `type` of `runningLive`. */
export const LiveSource = { interactive: 1, pushed: 2, browser: 3 } as const

export interface MemberLiveStatus {
  title?: string
  type: Numeric
  /** 2: on air. */
  is_live: Numeric
  groupid: string
  roomnumber: string
  appointment_id?: Numeric
  user_id?: Numeric
  member_id?: Numeric
  record_id?: Numeric
  /** For its anchor, while nobody sends it: after so many seconds the server ends it. */
  waits?: Numeric
}

export const runningLive = live<{ member_id?: Numeric }, { data: MemberLiveStatus }>('/Lives/TrtcChamber/getMemberLiveStatus')

export interface PlaybackVideo {
  video_url: string
  item_id: Numeric
  type: Numeric
}

export const playbackVideos = live<
  PageFields & { item_id?: Numeric; type?: Numeric; roomtype?: Numeric; password?: string; keywords: '' },
  { data: PlaybackVideo[]; count: Numeric }
>('/Lives/TrtcChamber/getQnliveRecordPlayback')

/** Begins a viewing of a recording, and gives its id. */
export const beginViewing = live<{ item_id?: Numeric; type?: Numeric }, { data: { id: Numeric } }>(
  '/Lives/LiveRecord/addQnliveVplayback',
  { errorCoded: true },
)
/** Ends it. `id` is the recording's where the begin gave none. */
export const endViewing = live<{ id?: Numeric; type?: Numeric }>('/Lives/LiveRecord/editQnliveVplayback', {
  errorCoded: true,
})
